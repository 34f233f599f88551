namespace Kelmo;

/// <summary>What the version server tells of its release.</summary>
public sealed class ServerVersionInfo
{
    /// <summary>0 for a normal answer.</summary>
    public int Code { get; set; }

    public FileListKind ListKind { get; set; }

    public FileList? UpdateList { get; set; }

    public string ManifestMd5 { get; set; } = "";

    /// <summary>Bytes of the archive that the manifest comes in.</summary>
    public int ManifestSize { get; set; }
}
