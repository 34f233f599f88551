/*
 * Compares the game's own updater with a plain HTTP client that fetches the same files from a
 * local server. Run makes the file list and times both clients four times in turn. Update sets up
 * new manager instances and drives them by hand until the download reports its end; FetchPlainly
 * does the same job with four parallel requests. Either one throws if its files don't arrive as
 * they should, so a failed run prints no figure.
 */
using System.Diagnostics;
using System.Security.Cryptography;
using Kelmo.Server;

namespace Kelmo.Benchmarks;

/// <summary>
/// An update of 500 files of 1 MB over loopback, without its throttles: at least 90 % of the throughput of a plain
/// client that fetches, hashes and writes the same files over as many connections.
/// </summary>
public static class ResourceDownloads
{
    const int Files = 500;
    const int Connections = 4;

    /// <summary>
    /// A property and not a stored reference, because Update releases the instance in each run and
    /// an old one would be used otherwise.
    /// </summary>
    static DownloadManager Downloads => DownloadManager.Current;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-downloads-");
        // 1 << 20 is 1,048,576 bytes. The server answers each request with this one body, so a
        // single hash does for the whole list.
        var body = new byte[1 << 20];
        new Random(1).NextBytes(body);
        var md5 = Convert.ToHexStringLower(MD5.HashData(body));
        using var server = new WebServer(0, _ => body);
        var list = new FileList();
        for (var i = 0; i < Files; i++)
            list.Add($"/res/{i}.ab", new FileListEntry { md5 = md5, size = body.Length, version = 1 });

        // New folders in each run, so no client finds files that are already there. By the end
        // about 4 GB lie on the disk.
        for (var run = 0; run < 4; run++)
        {
            var plain = Time(() => FetchPlainly(server.Url, list, folder.FullName + $"/plain{run}"));
            var own = Time(() => Update(server.Url, list, folder.FullName + $"/own{run}"));
            // At 1 MB a file, files per second are MB per second. With 5 s for the plain client
            // and 4 s for ours, the last figure is 125 %.
            Console.WriteLine($"{Files / own:f0} MB/s, plainly {Files / plain:f0} MB/s: {plain / own:p0}");
        }

        folder.Delete(recursive: true);
    }

    static double Time(Action work)
    {
        var watch = Stopwatch.StartNew();
        work();
        return watch.Elapsed.TotalSeconds;
    }

    static void FetchPlainly(string url, FileList list, string folder)
    {
        // The keys in the list begin with /res/, and writing a file doesn't create its folder.
        Directory.CreateDirectory(folder + "/res");
        using var client = new HttpClient();
        var options = new ParallelOptions { MaxDegreeOfParallelism = Connections };
        Parallel.ForEachAsync(list.list, options, async (file, stop) =>
        {
            var bytes = await client.GetByteArrayAsync(url + file.Key, stop);
            if (Convert.ToHexStringLower(MD5.HashData(bytes)) != file.Value.md5)
                throw new InvalidDataException(file.Key);
            await File.WriteAllBytesAsync(folder + file.Key, bytes, stop);
        }).Wait();
    }

    static void Update(string url, FileList list, string folder)
    {
        (ClientPaths.PersistentRoot, ServerAnswer.Current.DownloadUrl) = (folder, url);
        // Released after the paths are set and before Current is read again, so that the new
        // instances start without anything from the run before.
        ResourceIndexManager.ReleaseInstance();
        DownloadManager.ReleaseInstance();
        ServerFileList.ReleaseInstance();
        UpdateDownloadManager.ReleaseInstance();
        var (index, updates) = (ResourceIndexManager.Current, UpdateDownloadManager.Current);
        index.Init();
        Downloads.SetMaxDownloads(Connections);
        Downloads.StartWorkers();
        updates.SetPerSecondLimit(0);
        var result = DownloadResult.UNHANDLE;
        updates.StartDownload(list, end => result = end);
        // Nothing moves on unless both managers are updated here. The callback replaces UNHANDLE
        // once the download has ended, and Sleep(0) lets other threads run without a fixed wait.
        while (result == DownloadResult.UNHANDLE)
        {
            updates.Update();
            Downloads.Update();
            Thread.Sleep(0);
        }

        // Comes before the check, so that the index is shut down after an unsuccessful download as
        // well.
        index.Shutdown();
        if (result != DownloadResult.SUCCESS)
            throw new InvalidDataException(result.ToString());
    }
}
