using Kelmo.Engine;

namespace Kelmo;

/// <summary>A request on its way through the <see cref="HttpWorkerPool"/>: a GET, or the POST of a form.</summary>
public sealed class HttpRequestItem
{
    public int Id { get; internal set; }

    public required string Url { get; init; }

    public required Action<HttpResultItem> Callback { get; init; }

    /// <summary>Milliseconds, as <see cref="HttpWorkerPool.Request"/> takes them.</summary>
    public int Timeout { get; init; }

    public int RetriesLeft { get; internal set; }

    public WebForm? Form { get; init; }

    /// <summary>Bytes of the answer.</summary>
    public int MaxLength { get; init; } = HttpTransfer.MaxLength;

    internal Action? Received { get; init; }
}
