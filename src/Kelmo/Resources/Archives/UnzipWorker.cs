using System.Collections.Concurrent;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Threading.Channels;

namespace Kelmo;

/// <summary>
/// Unpacks downloaded archives into persistent storage, one after another in the background. Of their files it takes
/// those that the server's manifest lists and that are not there yet.
/// </summary>
public sealed class UnzipWorker : Singleton<UnzipWorker>
{
    const int BlockLength = 1 << 20;

    readonly Channel<UnzipJob> waiting = Channel.CreateUnbounded<UnzipJob>();
    readonly ConcurrentQueue<UnzipJob> finished = new();
    bool isStarted;
    int nextJobId;
    int archivesQueued;
    long unzippedBytes;
    volatile int archivesDone;

    /// <summary>All jobs below this number.</summary>
    volatile int cancelled;

    /// <summary>Archives done and queued since the start.</summary>
    public string ProgressText => $"{archivesDone}/{archivesQueued}";

    /// <summary>
    /// Queues archives by their paths in persistent storage and answers the number of the job. They are deleted when
    /// all went well. The callback comes on the main thread.
    /// </summary>
    public int Enqueue(string[] archivePaths, Action<UnzipResult> callback)
    {
        archivesQueued += archivePaths.Length;
        waiting.Writer.TryWrite(new UnzipJob(nextJobId, archivePaths, callback));
        if (!isStarted)
            Task.Run(Work);
        isStarted = true;
        return nextJobId++;
    }

    /// <summary>Once a frame; tells of one finished job.</summary>
    public void Update()
    {
        if (finished.TryDequeue(out var job))
            job.Callback(job.Result);
    }

    /// <summary>Written by the job that runs or ran last.</summary>
    public int GetUnzippedBytes() => (int)Math.Min(Interlocked.Read(ref unzippedBytes), int.MaxValue);

    /// <summary>Ends the running job after the file that it writes, and those that wait. Later ones run as usual.</summary>
    public void SetCancel(bool value) => cancelled = value ? nextJobId : 0;

    /// <summary>
    /// Unpacks an archive at once, unchecked and unrecorded: each file to its own place in persistent storage, or all
    /// to the one that is named.
    /// </summary>
    public static UnzipResult ExtractFile(string archivePath, string? targetName)
    {
        ClientLog.Info("Unpacking {0}", archivePath);
        try
        {
            using var archive = ZipFile.OpenRead(archivePath);
            var block = new byte[BlockLength];
            foreach (var entry in archive.Entries.Where(IsFile))
            {
                var target = ClientPaths.PersistentPath(string.IsNullOrEmpty(targetName) ? entry.FullName : targetName);
                using var content = entry.Open();
                if (!FileHelper.WriteStream(content, target, block))
                    return UnzipResult.ResWriteError;
            }

            return UnzipResult.Success;
        }
        catch (Exception exception) when (IsArchiveTrouble(exception))
        {
            ClientLog.Info("{0} cannot be unpacked: {1}", archivePath, exception.Message);
            return UnzipResult.UnzipError;
        }
    }

    bool IsCancelled(UnzipJob job) => job.Id < cancelled;

    static bool IsFile(ZipArchiveEntry entry) => entry.Name.Length > 0;

    static bool IsArchiveTrouble(Exception exception) =>
        exception is IOException or InvalidDataException or UnauthorizedAccessException or NotSupportedException;

    async Task Work()
    {
        await foreach (var job in waiting.Reader.ReadAllAsync())
        {
            job.Result = Extract(job);
            ClientLog.Info("{0} archives unpacked: {1}", job.Archives.Length, job.Result);
            finished.Enqueue(job);
        }
    }

    UnzipResult Extract(UnzipJob job)
    {
        Interlocked.Exchange(ref unzippedBytes, 0);
        var block = new byte[BlockLength];
        var result = UnzipResult.Success;
        foreach (var path in job.Archives)
        {
            try
            {
                result = ExtractNeeded(job, path, block, result);
            }
            catch (Exception exception) when (IsArchiveTrouble(exception))
            {
                ClientLog.Info("{0} cannot be unpacked: {1}", path, exception.Message);

                // Else the next update would take it for the archive that it needs.
                ResourceIndexManager.Current.ForgetDownloaded(path);
                return UnzipResult.UnzipError;
            }

            archivesDone++;
            if (IsCancelled(job))
                return UnzipResult.UserCancel;
        }

        if (result == UnzipResult.Success)
            Array.ForEach(job.Archives, Delete);
        return result;
    }

    /// <summary>
    /// Answers what is known by now: a wrong file leaves the others alone, trouble with the disk ends the archive.
    /// </summary>
    UnzipResult ExtractNeeded(UnzipJob job, string archivePath, byte[] block, UnzipResult result)
    {
        using var archive = ZipFile.OpenRead(ClientPaths.PersistentPath(archivePath));
        foreach (var entry in archive.Entries.Where(IsFile))
        {
            if (IsCancelled(job))
                break;
            var path = ClientPaths.NormalizePath(entry.FullName);
            if (!ResourceIndexManager.Current.LacksFile(path))
            {
                ClientLog.Info("{0} is there already", path);
                continue;
            }

            try
            {
                if (!Extract(entry, path, block))
                    result = UnzipResult.ResMd5Error;
            }
            catch (Exception exception)
                when (exception is UnauthorizedAccessException or IOException and not EndOfStreamException)
            {
                ClientLog.Info("{0} cannot be written: {1}", path, exception.Message);
                return UnzipResult.ResWriteError;
            }
        }

        return result;
    }

    /// <summary>False when it is not the file that the server lists.</summary>
    bool Extract(ZipArchiveEntry entry, string path, byte[] block)
    {
        var index = ResourceIndexManager.Current;
        using var content = entry.Open();
        using var file = new StagedFile(ClientPaths.PersistentPath(path));
        using var digest = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        for (int length; (length = content.Read(block)) > 0;)
        {
            digest.AppendData(block, 0, length);
            file.Stream.Write(block, 0, length);
        }

        var md5 = Convert.ToHexStringLower(digest.GetHashAndReset());
        var listed = ServerFileList.Current.GetServerFileMd5(path);
        if (ResourceIndexManager.VerifyMd5.Value && !md5.Equals(listed, StringComparison.OrdinalIgnoreCase))
        {
            ClientLog.Info("{0} has the MD5 {1}, not {2}.", path, md5, listed);
            return false;
        }

        index.Take(file, path, ServerFileList.Current.GetServerFileVersion(path), md5);
        Interlocked.Add(ref unzippedBytes, entry.Length);
        return true;
    }

    static void Delete(string archive)
    {
        ResourceIndexManager.Current.ForgetDownloaded(archive);
        FileHelper.Delete(ClientPaths.PersistentPath(archive));
    }
}
