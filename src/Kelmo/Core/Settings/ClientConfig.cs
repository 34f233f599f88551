namespace Kelmo;

/// <summary>Settings of the package that several rooms of the client follow. All others stand where they are used.</summary>
public static class ClientConfig
{
    /// <summary>Tells servers and reports which build this is.</summary>
    internal const int BuildCode = 51457;

    public static readonly Setting<string?> ChannelName = new("ChannelName", null);
    public static readonly Setting<string?> ClientLabel = new("ClientLabel", null);
    public static readonly Setting<string?> BuildLabel = new("BuildLabel", null);
    public static readonly Setting<string?> VersionServerUrl = new("VersionServerUrl", null);
    public static readonly Setting<string?> RequestTag = new("RequestTag", null);

    /// <summary>An update then leaves the stored versions alone.</summary>
    public static readonly Setting<bool> NoVersionStore = new("NoVersionStore", false);

    /// <summary>A scene fetches what it lacks before it is entered.</summary>
    public static readonly Setting<bool> SceneDownload = new("SceneDownload", false);

    /// <summary>Whoever needs a missing file fetches it.</summary>
    public static readonly Setting<bool> OnDemandDownload = new("OnDemandDownload", false);

    const string ReviewHost = "//review.";
    const string ReviewPath = "/review/";

#if DEBUG
    internal static bool IsDebugBuild => true;
#else
    internal static bool IsDebugBuild => false;
#endif

    /// <summary>
    /// A server for reviewers: the loading screen keeps its progress to itself until the server allows it.
    /// </summary>
    public static bool IsMarkedServerUrl() => VersionServerUrl.Value is { } url
        && (url.Contains(ReviewHost, StringComparison.Ordinal) || url.Contains(ReviewPath, StringComparison.Ordinal));
}
