using System.Text;

namespace Kelmo;

/// <summary>
/// Knows for each resource whether the package or persistent storage holds the current copy, or neither. Paths count in
/// normalised form, with one separator in front. Main thread, except where it says otherwise.
/// </summary>
public sealed partial class ResourceIndexManager : Singleton<ResourceIndexManager>
{
    /// <summary>The version of a stored file that does not count for now.</summary>
    const int SetAside = 0;

    int changes;

    readonly Lock gate = new();

    /// <summary>The release that the package was made of.</summary>
    int packagedRelease;

    Dictionary<string, ResourceEntry> downloaded = new(StringComparer.Ordinal);
    Dictionary<string, ResourceEntry> packaged = new(StringComparer.Ordinal);

    /// <summary>Another number after each change of any file: <see cref="ResourceOrigin"/> need not look before. Any thread.</summary>
    internal int Changes => Volatile.Read(ref changes);

    /// <summary>Else nothing outlives the run, and nobody knows which release is here.</summary>
    internal bool IsOpen => Database.IsOpen;

    static IndexDatabase Database => ClientParts.Of<IndexDatabase>();

    static ServerFileList Server => ServerFileList.Current;

    /// <summary>Takes whatever lies in persistent storage, else in the package, without looking at the index.</summary>
    public static readonly Setting<bool> DirectFileRead = new("ResourceIndexManager.DirectFileRead", false);

    /// <summary>Whether files whose MD5 differs from the server's are refused.</summary>
    public static readonly Setting<bool> VerifyMd5 = new("ResourceIndexManager.VerifyMd5", true);

    static readonly Setting<bool> indexMaintenance = new("ResourceIndexManager.IndexMaintenance", true);

    /// <summary>
    /// Opens the index, or opens it again. Trouble is logged; a manifest that cannot be read leaves the last one in force.
    /// </summary>
    public void Init()
    {
        if (!Database.Reopen(indexMaintenance))
            ClientLog.Error("There is no resource index.");
        LoadPackageManifest();
        LoadDownloadedTable();
    }

    /// <summary>The server's list, of which the package has a copy, stands in for a damaged one: it names all files too.</summary>
    public void LoadPackageManifest()
    {
        packagedRelease = StoredVersions.ReadPackageVersion(PackageLayout.AppVersion);
        if (!TryLoadPackageManifest(PackageLayout.PackageManifest, int.MaxValue))
            TryLoadPackageManifest(PackageLayout.ServerManifest, StoredVersions.ReadPackageVersion(PackageLayout.ResVersion));
    }

    /// <param name="level">Files above it are not in the package.</param>
    bool TryLoadPackageManifest(string path, int level)
    {
        try
        {
            var text = FileHelper.ReadPackageBytes(path) ?? throw new FileNotFoundException("The package has none.");
            ResourceCipherConfig.Current.UnmaskText(text);
            var files = FileTable.Parse(
                text, file => file.priority > level ? default : new ResourceEntry(file.version, file.md5));
            foreach (var (name, file) in files)
                if (file == default)
                    files.Remove(name);
            packaged = files;
            CountChange();
            ClientLog.Info("The package lists {0} files.", packaged.Count);
            return true;
        }
        catch (Exception exception)
            when (exception is IOException or UnauthorizedAccessException or System.Text.Json.JsonException)
        {
            ClientLog.Error("The list of the package's files, {0}, cannot be read: {1}", path, exception.Message);
            return false;
        }
    }

    /// <summary>Stops all downloads and closes the Database.</summary>
    public void Shutdown()
    {
        ClientParts.Find<DownloadManager>()?.Shutdown();
        CloseDatabase();
    }

    /// <summary>Ends all downloads, and forgets and deletes what came of them. Other files of the client stay.</summary>
    internal void DeleteDownloads()
    {
        UnzipWorker.Current.SetCancel(true);
        Shutdown();
        AndroidBridge.DeleteDirectory(ClientPaths.PersistentPath(PackageLayout.ResourceRoot));
        FileHelper.Delete(ClientPaths.PersistentPath(PendingDownloadFile.Name));
        Database.Delete();
    }

    public void CloseDatabase() => Database.Close();

    /// <summary>Any thread.</summary>
    public ResourceLocationKind GetLocation(string path) => FindCurrent(path).Kind;

    public ResourceLocation Locate(string path)
    {
        path = ClientPaths.NormalizePath(path);
        ForgetRemoved(path);
        EnsureReleased(path);
        return new ResourceLocation(this, path, GetLocation(path));
    }

    /// <summary>The current copy as its file holds it; null, after a line in the log, when there is none.</summary>
    public byte[]? ReadBytes(string path) => DirectFileRead.Value ? FileHelper.ReadBytes(path) : Locate(path).Bytes;

    /// <summary>The text of a resource, wherever its current copy lies; empty when there is none.</summary>
    public string ReadText(string path)
    {
        var location = Locate(path);
        var bytes = location.Bytes ?? [];
        return location.IsInPackage ? ResourceCipherConfig.Current.DecodeText(bytes) : Encoding.UTF8.GetString(bytes);
    }

    /// <summary>The file of the current copy; null, after a line in the log, when there is none.</summary>
    public string? ResolvePath(string path) =>
        DirectFileRead.Value ? ClientPaths.ResolveReadPath(path) : Locate(path).FullPath;

    public string? GetFullPath(string path, ResourceLocationKind kind)
    {
        if (DirectFileRead.Value)
            return ClientPaths.ResolveReadPath(path);
        switch (kind)
        {
            case ResourceLocationKind.READ_PERSISTENTDATA:
                return ClientPaths.PersistentPath(path);
            case ResourceLocationKind.READ_STREAMINGASSETS:
                ClientParts.Find<ResourceUse>()?.MarkSeen(ClientPaths.NormalizePath(path));
                return ClientPaths.StreamingAssetsPath(path);
            default:
                ClientLog.Info("There is no resource {0}.", path);
                return null;
        }
    }

    public byte[]? ReadBytesAt(string path, ResourceLocationKind kind)
    {
        switch (kind)
        {
            case ResourceLocationKind.READ_PERSISTENTDATA:
                return FileHelper.ReadBytes(path);
            case ResourceLocationKind.READ_STREAMINGASSETS:
                ClientParts.Find<ResourceUse>()?.MarkSeen(ClientPaths.NormalizePath(path));
                return FileHelper.ReadPackageBytes(path);
            default:
                ClientLog.Info("There is no resource {0}.", path);
                return null;
        }
    }

    /// <summary>
    /// Copies a resource out of a package that hides it under another name, unless the current copy is out already.
    /// False when it stays in the package.
    /// </summary>
    public bool EnsureReleased(string path)
    {
        path = ClientPaths.NormalizePath(path);
        if (!ResourceCipherConfig.Current.IsRemapped || !FileReleaseState.IsReleasablePath(path))
            return false;
        var kind = GetLocation(path);
        if (kind != ResourceLocationKind.READ_STREAMINGASSETS)
            return kind == ResourceLocationKind.READ_PERSISTENTDATA;
        return Release(path);
    }

    /// <summary>The same for one that is known to be in the package alone.</summary>
    internal bool Release(string path)
    {
        if (IsDamagedInPackage(path))
            return false;
        if (FileHelper.ReleaseFromPackage(path, path))
            return RecordReleased(path);
        ClientLog.Warning("{0} could not be copied out of the package.", path);
        return false;
    }

    /// <summary>False for a file that the package does not list, and for one that cannot be recorded.</summary>
    public bool RecordReleased(string path)
    {
        if (FindPackageEntry(path) is { } file && (file.Version != 0 || file.Md5.Length > 0))
            return RecordDownloaded(path, file.Version, file.Md5);

        ClientLog.Warning("The package does not list {0}, which was copied out of it.", path);
        return false;
    }

    /// <summary>Puts a fetched file in its place and records it. A failure is an exception. Any thread.</summary>
    internal void Take(StagedFile file, string path, int version, string md5)
    {
        // A client that is killed in between must not take the new file for the old one.
        var isWritten = FindDownloadedEntry(path) == null || Database.RemoveFile(ClientPaths.NormalizePath(path));
        if (isWritten)
        {
            file.Finish();
            isWritten = RecordDownloaded(path, VersionHere(path, version), md5);
        }

        if (!isWritten)
            throw new IOException("The resource index cannot be written.");
    }

    /// <summary>
    /// What the server's list names is the current copy, also when it was packed by a clock that is behind the package's.
    /// </summary>
    int VersionHere(string path, int version) =>
        IsOfNewerPackage(path) ? version : Math.Max(version, FindPackageEntry(path)?.Version ?? 0);

    /// <summary>
    /// To be called when the file is in its place. False when that cannot be recorded, as on a full disk: then it counts as
    /// missing. Any thread.
    /// </summary>
    public bool RecordDownloaded(string path, int version, string md5)
    {
        path = ClientPaths.NormalizePath(path);
        var file = new ResourceEntry(version, md5);
        var isWritten = Database.WriteFile(path, file);
        lock (gate)
        {
            if (isWritten)
                downloaded[path] = file;
            else
                downloaded.Remove(path);
        }

        CountChange();
        return isWritten;
    }

    /// <summary>To be called before a downloaded file is deleted. Any thread.</summary>
    public void ForgetDownloaded(string path)
    {
        path = ClientPaths.NormalizePath(path);
        Database.RemoveFile(path);
        lock (gate)
            downloaded.Remove(path);
        CountChange();
    }

    /// <summary>What <see cref="DeleteLeftOvers"/> does beside the game.</summary>
    internal Task Tidying { get; private set; } = Task.CompletedTask;

    /// <summary>
    /// After an update: archives that are still here belong to one that it has overtaken, and nobody may ever fetch again what
    /// killed runs have half written.
    /// </summary>
    internal void DeleteLeftOvers()
    {
        string[] archives;
        lock (gate)
            archives = [.. downloaded.Keys.Where(static path => path.AsSpan(1).StartsWith(PackageLayout.UpdateFolders))];
        Array.ForEach(archives, ForgetDownloaded);
        FileHelper.DeleteFolder(ClientPaths.PersistentPath(PackageLayout.UpdateFolders));
        var folder = ClientPaths.PersistentPath(PackageLayout.ResourceRoot);
        Tidying = Task.Run(() => FileHelper.DeleteLeftOvers(folder));
    }

    /// <summary>
    /// All files of the package are then the current ones. Those in storage are overwritten in time. False when the next run
    /// would not know.
    /// </summary>
    internal bool ForgetAllDownloaded()
    {
        lock (gate)
            downloaded.Clear();
        CountChange();
        return Database.RemoveAllFiles();
    }

    /// <summary>
    /// For a new package: its files are the current ones until the server's list names stored ones. False when the next run
    /// would not know.
    /// </summary>
    internal bool PreferPackage()
    {
        KeyValuePair<string, ResourceEntry>[] stored;
        lock (gate)
            stored = [.. downloaded];
        return Array.TrueForAll(stored, file => !packaged.TryGetValue(file.Key, out var shipped)
            || shipped.Md5.Equals(file.Value.Md5, StringComparison.OrdinalIgnoreCase)
            || RecordDownloaded(file.Key, SetAside, file.Value.Md5));
    }

    /// <summary>Any thread.</summary>
    public ResourceEntry? FindDownloadedEntry(string path)
    {
        lock (gate)
            return downloaded.TryGetValue(ClientPaths.NormalizePath(path), out var file) ? file : null;
    }

    public ResourceEntry? FindPackageEntry(string path) =>
        packaged.TryGetValue(ClientPaths.NormalizePath(path), out var file) ? file : null;

    /// <summary>0 for a file that neither storage nor package has.</summary>
    public int GetLocalVersion(string path) =>
        Math.Max(FindDownloadedEntry(path)?.Version ?? 0, FindPackageEntry(path)?.Version ?? 0);

    /// <summary>The paths of all files of the package.</summary>
    public IReadOnlyCollection<string> GetIndexKeys() => packaged.Keys;

    /// <summary>True when the server has the file and its MD5 is not that of the local copy.</summary>
    public bool NeedsDownload(string path)
    {
        var md5 = Server.GetServerFileMd5(path);
        return md5.Length > 0 && CompareMd5(path, md5);
    }

    /// <summary>The same after a look at the disk: slower, and it does not miss what was removed from there.</summary>
    internal bool LacksFile(string path)
    {
        ForgetRemoved(path);
        return NeedsDownload(path);
    }

    /// <summary>True when the local copy has another MD5 than this one of the server, or there is no copy.</summary>
    public bool CompareMd5(string path, string serverMd5) => CompareMd5(path, serverMd5, Server.GetServerFileVersion(path));

    internal bool CompareMd5(string path, string serverMd5, int serverVersion)
    {
        if (serverMd5.Length == 0)
        {
            ClientLog.Info("The server's {0} has no MD5.", path);
            return false;
        }

        var localMd5 = GetLocalMd5(path);
        if (serverMd5.Equals(localMd5, StringComparison.OrdinalIgnoreCase) || IsOfNewerPackage(path))
            return false;

        // The server's file may be here and yet not be the current copy: that of a package hides it.
        if (FindDownloadedEntry(path) is { } stored && serverMd5.Equals(stored.Md5, StringComparison.OrdinalIgnoreCase))
        {
            var version = VersionHere(path, serverVersion);
            if (version <= stored.Version || RecordDownloaded(path, version, stored.Md5))
                return false;
        }

        ClientParts.Find<ResourceUse>()?.Record(
            path, Server.GetServerFileSize(path), Server.GetServerFileVersion(path), serverMd5, localMd5);
        return true;
    }

    /// <summary>A package that is newer than the server stays as it is.</summary>
    bool IsOfNewerPackage(string path) => ServerAnswer.Current.ServerResVersion is > 0 and var release
        && release < packagedRelease && FindPackageEntry(path) != null && !damaged.ContainsKey(path);

    /// <summary>The MD5 of the current copy as it was recorded; empty when there is none.</summary>
    public string GetLocalMd5(string path) => FindCurrent(path).File.Md5 ?? "";

    /// <summary>The current copy; an empty entry when there is none.</summary>
    (ResourceLocationKind Kind, ResourceEntry File) FindCurrent(string path)
    {
        path = ClientPaths.NormalizePath(path);
        ResourceEntry stored;
        lock (gate)
            downloaded.TryGetValue(path, out stored);
        packaged.TryGetValue(path, out var shipped);
        if (damaged.TryGetValue(path, out var useless))
            shipped = shipped with { Md5 = useless };
        return stored.Version == 0 && shipped.Version == 0 ? (ResourceLocationKind.RESOURCE_NOT_FOUND, shipped)
            : stored.Version >= shipped.Version ? (ResourceLocationKind.READ_PERSISTENTDATA, stored)
            : (ResourceLocationKind.READ_STREAMINGASSETS, shipped);
    }

    void CountChange() => Interlocked.Increment(ref changes);

    void LoadDownloadedTable()
    {
        // Other threads write the database first and the map second: held from here on, the map misses none of them.
        lock (gate)
            downloaded = Database.ReadFiles() ?? downloaded;
        CountChange();
        ClientLog.Info("{0} files lie in persistent storage.", downloaded.Count);
    }
}
