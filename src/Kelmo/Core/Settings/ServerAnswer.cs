namespace Kelmo;

/// <summary>What the version server last said, as far as the client follows it. Any thread may read it.</summary>
public sealed class ServerAnswer
{
    public static ServerAnswer Current
    {
        get => ClientParts.Of<ServerAnswer>();
        internal set => ClientParts.Set(value);
    }

    /// <summary>The newest version of the resources.</summary>
    public int ServerResVersion { get; set; }

    public string? DownloadUrl { get; set; }

    /// <summary>Null when there is none: the main one then serves in its place.</summary>
    public string? BackupDownloadUrl { get; set; }

    public AppUpdateKind AppUpdateKind { get; init; }

    public string? AppUpdateArg { get; init; }

    public string? ErrorUploadUrl { get; init; }

    public string? LogUploadUrl { get; set; } = "";

    public bool LogUploadEnabled { get; set; } = true;

    /// <summary>Download addresses then begin with the file's version.</summary>
    public bool VersionedUrls { get; set; }

    /// <summary>The end of an update may replace a file of the client.</summary>
    public bool ApplyReplacement { get; init; }

    public bool CrashReport { get; init; }

    public ReviewMethod ReviewMethod { get; init; }

    public bool SkipUpdate { get; init; }
}
