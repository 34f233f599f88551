using System.Collections.Concurrent;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Where the client's files lie, on the disk and on the resource server. Any thread may ask. A relative path that climbs
/// out of its folder raises an <see cref="InvalidDataException"/>.
/// </summary>
public class ClientPaths
{
    const char Separator = '/';
    const char OtherSeparator = '\\';
    const string UrlPrefix = "file://";

    static readonly ClientValue<ConcurrentDictionary<string, string>> resolved = new(static () => new());

    static readonly ClientValue<string> dataRoot = new("");

    /// <summary>Where the client is installed.</summary>
    public static string DataRoot
    {
        get => dataRoot.Value;
        set => dataRoot.Value = value;
    }

    private protected static readonly ClientValue<string> persistentRoot = new("");

    /// <summary>Where the client keeps its files.</summary>
    public static string PersistentRoot
    {
        get => persistentRoot.Value;
        set => persistentRoot.Value = ScriptFolders.Storage = value;
    }

    private protected static readonly ClientValue<string> streamingAssetsRoot = new("");

    /// <summary>The read-only resources of the package.</summary>
    public static string StreamingAssetsRoot
    {
        get => streamingAssetsRoot.Value;
        set => streamingAssetsRoot.Value = ScriptFolders.Package = value;
    }

    private protected static readonly ClientValue<string> tempCacheRoot = new("");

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

    public static void ClearPathCache() => resolved.Value.Clear();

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
        ScriptFolders.GuardFilms();
    }

    static string Under(string root, string relativePath)
    {
        PathGuard.Check(relativePath);
        return root + NormalizePath(relativePath);
    }

    static string Cached(string relativePath, Func<string, string> resolve) =>
        resolved.Value.GetOrAdd(relativePath, resolve);
}
