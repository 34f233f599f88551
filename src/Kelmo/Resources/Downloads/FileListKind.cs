namespace Kelmo;

public enum FileListKind
{
    /// <summary>Recorded in the resource index when it has arrived.</summary>
    NormalFile = 0,

    /// <summary>An archive: what it holds is recorded when it is unpacked.</summary>
    ZipFile = 1,
}
