namespace Kelmo;

/// <summary>One file as the server lists it. The fields bear the names that they have in JSON.</summary>
public class FileListEntry
{
    /// <summary>In manifests a <see cref="ResourceLevel"/>, in downloads a <see cref="DownloadPriority"/>.</summary>
    public int priority;

    /// <summary>Hexadecimal.</summary>
    public string md5 = "";

    public int version;

    /// <summary>Bytes.</summary>
    public int size;
}
