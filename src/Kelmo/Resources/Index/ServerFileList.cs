using System.Text.Json;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>What the resource server has, by its manifest. Any thread may ask.</summary>
public sealed class ServerFileList : Singleton<ServerFileList>
{
    const string Archive = PackageLayout.ServerManifestArchive;

    // Replaced as a whole, never changed.
    volatile Dictionary<string, FileListEntry>? serverFiles;

    /// <summary>The files of the server by path, in the order of its manifest; null before one was loaded.</summary>
    internal IReadOnlyDictionary<string, FileListEntry>? Files => serverFiles;

    static string StoredManifest => ClientPaths.PersistentPath(PackageLayout.ServerManifest);

    static StoredVersions Versions => StoredVersions.Current;

    /// <summary>
    /// Takes a newly fetched manifest out of its archive and reads it, else the last one, else the package's. False when the
    /// one that should be in force cannot be used: then the last one stays there.
    /// </summary>
    public bool LoadServerManifest()
    {
        var isFetched = File.Exists(ClientPaths.PersistentPath(Archive));
        return (isFetched && TakeFetchedManifest()) || (TakeLastManifest() && !isFetched);
    }

    /// <summary>True when the stored manifest came out of an archive with this MD5.</summary>
    internal bool IsFrom(string archiveMd5) => Versions.IsUnpacked(Archive, archiveMd5, StoredManifest);

    /// <summary>For a new package: it has one of its own.</summary>
    internal void ForgetStoredManifest()
    {
        Versions.ForgetUnpacked(Archive);
        FileHelper.Delete(StoredManifest);
        DeleteArchive();
    }

    /// <summary>0 for a file that the server does not list.</summary>
    public int GetServerFileSize(string path) => FindServerFile(path)?.size ?? 0;

    /// <summary>Empty for a file that the server does not list.</summary>
    public string GetServerFileMd5(string path) => FindServerFile(path)?.md5 ?? "";

    /// <summary>0 for a file that the server does not list, -1 before its manifest was loaded.</summary>
    public int GetServerFileVersion(string path) => serverFiles == null ? -1 : FindServerFile(path)?.version ?? 0;

    /// <summary>Adds the server's files above one level and up to another.</summary>
    public void CollectFilesInLevelRange(int above, int upTo, Dictionary<string, FileListEntry> files)
    {
        if (above >= upTo)
            return;
        if (serverFiles == null)
            LoadServerManifest();
        foreach (var (path, file) in serverFiles ?? [])
        {
            if (file.priority > above && file.priority <= upTo)
                files[path] = file;
        }
    }

    FileListEntry? FindServerFile(string path) => serverFiles?.GetValueOrDefault(ClientPaths.NormalizePath(path));

    /// <summary>
    /// The package's counts only as long as no update has come: a stored one may be damaged or gone. A package may have none, and
    /// so may its server.
    /// </summary>
    bool TakeLastManifest()
    {
        var isPackaged = !File.Exists(StoredManifest) && !Versions.HasUnpacked(Archive);
        if (TakeServerManifest(isPackaged ? ReadPackagedManifest : static () => StoredFile.Read(StoredManifest)))
            return true;
        Versions.DistrustStorage();
        return isPackaged;
    }

    bool TakeFetchedManifest()
    {
        const string Fetched = PackageLayout.ServerManifest + ".new";
        var archive = ClientPaths.PersistentPath(Archive);
        if (UnzipWorker.ExtractFile(archive, Fetched) != UnzipResult.Success)
        {
            // It stays: when the disk was full, the next start has better luck.
            ClientLog.Error("The server's manifest cannot be taken out of {0}.", Archive);
            ResourceIndexManager.Current.ForgetDamaged(Archive);
            return false;
        }

        var fetched = ClientPaths.PersistentPath(Fetched);
        var isRead = TakeServerManifest(() => StoredFile.Read(fetched));
        if (isRead && !FileHelper.MoveFile(fetched, StoredManifest))
            return false;
        if (isRead)
            Versions.RecordUnpacked(Archive, StoredManifest);
        else
            FileHelper.Delete(fetched);
        DeleteArchive();
        return isRead;
    }

    static void DeleteArchive()
    {
        ResourceIndexManager.Current.ForgetDownloaded(Archive);
        FileHelper.Delete(ClientPaths.PersistentPath(Archive));
    }

    bool TakeServerManifest(Func<byte[]> read)
    {
        try
        {
            serverFiles = FileTable.Parse(read(), static file => file);
            ClientLog.Info("The server lists {0} files.", serverFiles.Count);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or JsonException)
        {
            ClientLog.Error("The server's manifest cannot be read: {0}", exception.Message);
            return false;
        }
    }

    static byte[] ReadPackagedManifest()
    {
        var bytes = FileHelper.ReadPackageBytes(PackageLayout.ServerManifest)
            ?? throw new FileNotFoundException("There is none.");
        ResourceCipherConfig.Current.UnmaskText(bytes);
        return bytes;
    }
}
