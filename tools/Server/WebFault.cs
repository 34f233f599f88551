namespace Kelmo.Server;

/// <summary>What goes wrong with one answer. What is not set stays as it should be.</summary>
public sealed record WebFault
{
    public int? Status { get; init; }

    /// <summary>The wait before the answer; <see cref="Timeout.InfiniteTimeSpan"/> for none at all.</summary>
    public TimeSpan Delay { get; init; }

    /// <summary>Bytes of the body after which the connection is cut; -1 cuts it before the answer.</summary>
    public int? CutAfter { get; init; }

    /// <summary>Bytes of the body after which nothing more comes, while the connection stays open.</summary>
    public int? StallAfter { get; init; }

    /// <summary>The wait after every kilobyte.</summary>
    public TimeSpan Drip { get; init; }

    /// <summary>Gives another body in place of the true one.</summary>
    public Func<byte[], byte[]>? Lie { get; init; }
}
