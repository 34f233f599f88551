using System.Text;

namespace Kelmo;

/// <summary>How a request ended: with the server's answer, or with an error.</summary>
public sealed class HttpResultItem
{
    string? text;

    public int Id => Request.Id;

    public string Url => Request.Url;

    /// <summary>404 when no server answered.</summary>
    public int StatusCode { get; init; }

    /// <summary>The unpacked body; null after an error.</summary>
    public byte[]? Bytes { get; init; }

    /// <summary>The body as UTF-8; null after an error.</summary>
    public string? Text => text ??= Bytes == null ? null : Encoding.UTF8.GetString(Bytes);

    /// <summary>Null when the server answered with success.</summary>
    public string? Error { get; init; }

    public required HttpRequestItem Request { get; init; }
}
