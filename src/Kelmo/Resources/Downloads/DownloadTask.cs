namespace Kelmo;

/// <summary>One file on its way from the server into persistent storage.</summary>
public sealed class DownloadTask : FileListEntry
{
    int receivedLength;

    /// <summary>Normalised; no path is fetched twice at a time.</summary>
    public required string Path { get; init; }

    public int RetryCount { get; internal set; }

    public DownloadResult Result { get; internal set; }

    /// <summary>The server's list names the file, but the server has it no longer.</summary>
    internal bool IsGone { get; set; }

    /// <summary>Bytes so far.</summary>
    public int ReceivedLength
    {
        get => Volatile.Read(ref receivedLength);
        internal set => Volatile.Write(ref receivedLength, value);
    }
}
