using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Services of the host that scripts and all subsystems share. Any thread may ask for paths. A relative path that
/// climbs out of its folder raises an <see cref="InvalidDataException"/>.
/// </summary>
public partial class ClientUtil
{
    const char Separator = '/';
    const char OtherSeparator = '\\';
    const string UrlPrefix = "file://";

    static readonly Dictionary<string, string> PathCache = [];

    static readonly ClientValue<string> dataRoot = new("");

    /// <summary>Where the client is installed.</summary>
    public static string DataRoot
    {
        get => dataRoot.Value;
        set => dataRoot.Value = value;
    }

    static readonly ClientValue<string> persistentRoot = new("");

    /// <summary>Where the client keeps its files.</summary>
    public static string PersistentRoot
    {
        get => persistentRoot.Value;
        set => persistentRoot.Value = ScriptFolders.Storage = value;
    }

    /// <summary>For scripts: they may move it, and the next two, to places where they may read or write anyway.</summary>
    public static string OwnPersistentRoot
    {
        get => persistentRoot.Value;
        set => persistentRoot.Value = ScriptFolders.CheckFolder(value, forWriting: true);
    }

    public static string OwnStreamingAssetsRoot
    {
        get => streamingAssetsRoot.Value;
        set => streamingAssetsRoot.Value = ScriptFolders.CheckFolder(value, forWriting: false);
    }

    public static string OwnTempCacheRoot
    {
        get => tempCacheRoot.Value;
        set => tempCacheRoot.Value = ScriptFolders.CheckFolder(value, forWriting: true);
    }

    static readonly ClientValue<string> streamingAssetsRoot = new("");

    /// <summary>The read-only resources of the package.</summary>
    public static string StreamingAssetsRoot
    {
        get => streamingAssetsRoot.Value;
        set => streamingAssetsRoot.Value = ScriptFolders.Package = value;
    }

    static readonly ClientValue<string> tempCacheRoot = new("");

    public static string TempCacheRoot
    {
        get => tempCacheRoot.Value;
        set => tempCacheRoot.Value = value;
    }

    /// <summary>A persistent copy as an address, else the path of the package's copy.</summary>
    public static string ResolveReadUrl(string relativePath)
    {
        var copy = PersistentPath(relativePath);
        return File.Exists(copy) ? UrlPrefix + copy : StreamingAssetsPath(relativePath, remap: false);
    }

    /// <summary>
    /// Shares its memory with <see cref="StreamingAssetsCachedPath"/>: the first to resolve a path decides.
    /// </summary>
    public static string GetPersistentUrl(string relativePath) =>
        Cached(relativePath, static path => UrlPrefix + PersistentPath(path));

    public static string StreamingAssetsCachedPath(string relativePath) =>
        Cached(relativePath, static path => StreamingAssetsPath(path, remap: false));

    public static void ClearPathCache()
    {
        lock (PathCache)
            PathCache.Clear();
    }

    /// <summary>The platform's own folder, whatever <see cref="PersistentRoot"/> has been set to.</summary>
    public static string GetPersistentDataPath() => Application.PersistentPath;

    public static string TempCachePath(string relativePath) => Under(Application.TemporaryPath, relativePath);

    public static string PersistentPath(string relativePath) => Under(PersistentRoot, relativePath);

    /// <summary>A persistent copy wins over the package's; only the package stores files under other names.</summary>
    public static string ResolveReadPath(string relativePath, bool remap = true)
    {
        var copy = PersistentPath(relativePath);
        return File.Exists(copy) ? copy : StreamingAssetsPath(relativePath, remap);
    }

    public static string StreamingAssetsPath(string relativePath, bool remap = true) =>
        Under(StreamingAssetsRoot, remap ? ResourceCipherConfig.Current.RemapPath(relativePath) : relativePath);

    /// <summary>The address of one file on the resource server.</summary>
    public static string GetHttpDownloadPath(string relativePath, int version, bool useBackup = false)
    {
        var server = (useBackup ? ServerAnswer.Current.BackupDownloadUrl : null) ?? ServerAnswer.Current.DownloadUrl;
        server = server?.TrimEnd(Separator);
        // What would end the path, or change it on its way, is escaped here; of the rest the HTTP client takes care.
        var path = NormalizePath(relativePath).Replace("%", "%25").Replace("#", "%23").Replace("?", "%3F");
        return ServerAnswer.Current.VersionedUrls
            ? $"{server}/{version}{path}?v={version}"
            : $"{server}{path}?v={version}";
    }

    /// <summary>The path below the resource root.</summary>
    public static string ResourceUrl(string relativePath) => $"/{PackageLayout.ResourceRoot}/{relativePath}";

    /// <summary>With one separator in front at least, and no other kind of separator.</summary>
    public static string NormalizePath(string path) =>
        (path.StartsWith(Separator) ? path : Separator + path).Replace(OtherSeparator, Separator);

    /// <summary>Without its leading separator, and with no other kind of separator.</summary>
    public static string StripPathPrefix(string path) =>
        (path.StartsWith(Separator) ? path[1..] : path).Replace(OtherSeparator, Separator);

    /// <summary>Before any other path is asked for, and before any thread is started.</summary>
    internal static void InitPaths()
    {
        DataRoot = Application.DataPath;
        PersistentRoot = Application.PersistentPath;
        StreamingAssetsRoot = Application.PackagePath;
        TempCacheRoot = Application.TemporaryPath;
    }

    static string Under(string root, string relativePath)
    {
        PathGuard.Check(relativePath);
        return root + NormalizePath(relativePath);
    }

    static string Cached(string relativePath, Func<string, string> resolve)
    {
        lock (PathCache)
        {
            if (!PathCache.TryGetValue(relativePath, out var path))
                PathCache.Add(relativePath, path = resolve(relativePath));
            return path;
        }
    }
}
