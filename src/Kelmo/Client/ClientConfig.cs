namespace Kelmo;

/// <summary>
/// The client's settings: the first group comes from the package's scripts, the second from the version server's
/// answer. Until then they have their defaults.
/// </summary>
public static partial class ClientConfig
{
    /// <summary>3 loads the script packs twice.</summary>
    public static int mScriptSource;

    public static string? mChannelName;
    public static string? mClientLabel;
    public static string? mBuildLabel;
    public static string? mVersionServerUrl;

    /// <summary>Asked when the first one does not answer; the same when there is no other.</summary>
    public static string? mBackupVersionServerUrl;

    public static string? mRequestTag;

    /// <summary>An update then leaves the stored versions alone.</summary>
    public static bool mNoVersionStore;

    public static int mReviewMethod;

    /// <summary>A scene fetches what it lacks before it is entered.</summary>
    public static bool mSceneDownload;

    /// <summary>Whoever needs a missing file fetches it.</summary>
    public static bool mOnDemandDownload;

    public static string? mWebLogUrl;

    /// <summary>Bytes, for worker threads.</summary>
    public static int mWorkerStackSize = 8_192_000;

    /// <summary>1 takes effects from the resource folder of the installed game.</summary>
    public static int mEffectLoadMode;

    /// <summary>2 asks the player before every download.</summary>
    public static int mUpdateCheckMode = 1;

    /// <summary>File names, with commas between them.</summary>
    public static string mLoadingBackgrounds = "bg0.png";

    /// <summary>For scripts alone.</summary>
    public static bool mScriptSwitch = true;

    public static string? mDownloadUrl;
    public static string? mBackupDownloadUrl;

    /// <summary>The newest version of the resources.</summary>
    public static int mServerResVersion;

    public static string? mAppUpdateArg;
    public static string? mErrorUploadUrl;
    public static string? mLogUploadUrl = "";
    public static bool mLogUploadEnabled = true;

    /// <summary>Download addresses then begin with the file's version.</summary>
    public static bool mVersionedUrls;

    /// <summary>The end of an update may replace a file of the client.</summary>
    public static bool mApplyReplacement;

    const string ReviewHost = "//review.";
    const string ReviewPath = "/review/";

#if DEBUG
    internal static bool IsDebugBuild => true;
#else
    internal static bool IsDebugBuild => false;
#endif

    /// <summary>The folder of all resources, in the package and in persistent storage.</summary>
    public static string GetResourceRoot() => PackageLayout.ResourceRoot;

    /// <summary>The <see cref="ResourceLevel"/> that the client has reached.</summary>
    public static int GetResourceVersion() => ResourceIndexManager.CurrentInstance.GetResourceVersion();

    public static void SetResourceVersion(int level) => ResourceIndexManager.CurrentInstance.SetResourceVersion(level);

    public static void ApplyResourceVersion(int level) => SetResourceVersion(level);

    /// <summary>The <see cref="ResourceLevel"/> that the client is after.</summary>
    public static int GetResourceLevel() => ResourceIndexManager.CurrentInstance.GetResourceLevel();

    public static void SetResourceLevel(int level) => ResourceIndexManager.CurrentInstance.SetResourceLevel(level);

    public static int GetAppVersion() => ResourceIndexManager.CurrentInstance.GetAppVersion();

    public static void SetAppVersion(int version) => ResourceIndexManager.CurrentInstance.SetAppVersion(version);

    /// <summary>A text of the loading screen's table; one that is missing there stays as it is.</summary>
    public static void GetText(string key, ref string? text) => UILoadPanel.Instance.GetText(key, ref text);

    /// <summary>
    /// A server for reviewers: the loading screen keeps its progress to itself until the server allows it.
    /// </summary>
    public static bool IsMarkedServerUrl() => mVersionServerUrl is { } url
        && (url.Contains(ReviewHost, StringComparison.Ordinal) || url.Contains(ReviewPath, StringComparison.Ordinal));

    public static bool AlwaysFalse() => false;
}
