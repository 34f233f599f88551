using System.Buffers.Binary;
using System.IO.Compression;
using System.Net.Http.Headers;

namespace Kelmo.Engine;

/// <summary>
/// One HTTP exchange at a time limit: for the connection and the first answer, then for every next piece.
/// </summary>
public static class HttpTransfer
{
    const int PieceLength = 4096;

    /// <summary>Many long answers may come at a time. Beyond this length each asks for room before it grows.</summary>
    const int LongAnswer = 1 << 20;

    public const int MaxLength = 1 << 28;

    /// <summary>
    /// Gives the status and the unpacked body of a successful answer. Everything else is an exception, a status of
    /// failure an <see cref="HttpRequestException"/> that holds it.
    /// </summary>
    /// <param name="received">Called for each piece of the answer.</param>
    public static async Task<(int Status, byte[] Body)> Run(
        string url, WebForm? form, int timeout, CancellationToken stop, int maxLength = MaxLength, Action? received = null)
    {
        var answer = await Ask(url, form, timeout, stop, maxLength, asBrowsersDo: false, received);
        return (answer.Status, answer.Body);
    }

    /// <summary>
    /// The same <paramref name="asBrowsersDo"/>: through the system's proxy, with cookies, and with the body of a status of
    /// failure, too, whose reason it then gives.
    /// </summary>
    public static async Task<(int Status, string? Failure, byte[] Body)> Ask(
        string url, WebForm? form, int timeout, CancellationToken stop, int maxLength, bool asBrowsersDo,
        Action? received = null)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(stop);
        limit.CancelAfter(timeout);
        try
        {
            using var request = new HttpRequestMessage(form == null ? HttpMethod.Get : HttpMethod.Post, url);
            if (form != null)
            {
                request.Content = new PacedContent(form.ToBytes(), () => limit.CancelAfter(timeout));
                request.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(form.ContentType);
            }

            using var response = await HttpBody.Send(request, asBrowsersDo, limit.Token);
            if (!asBrowsersDo)
                response.EnsureSuccessStatusCode();
            var source = await response.Content.ReadAsStreamAsync(limit.Token);
            var body = await ReadWhole(source, limit, timeout, maxLength, received);
            body = await Unpacked(body, response.Content.Headers.ContentEncoding, limit, timeout, maxLength);
            return ((int)response.StatusCode, response.IsSuccessStatusCode ? null : response.ReasonPhrase ?? "", body);
        }
        catch (OperationCanceledException) when (!stop.IsCancellationRequested)
        {
            throw new TimeoutException($"No answer within {timeout} ms.");
        }
    }

    /// <summary>An address fit for a log: without user, query and fragment, which may hold secrets.</summary>
    public static string Loggable(string? url) => Uri.TryCreate(url, UriKind.Absolute, out var address)
        ? address.GetComponents(UriComponents.SchemeAndServer | UriComponents.Path, UriFormat.UriEscaped)
        : "(no address)";

    static async Task<byte[]> Unpacked(
        byte[] body, ICollection<string> encodings, CancellationTokenSource limit, int timeout, int maxLength)
    {
        if (body.Length == 0)
            return body;
        switch (encodings.LastOrDefault()?.ToLowerInvariant())
        {
            case "deflate":
                var source = new CompleteStream(body, body.Length);
                return await ReadWhole(new ZLibStream(source, CompressionMode.Decompress), limit, timeout, maxLength);
            case "gzip":
                var whole = await ReadWhole(
                    new GZipStream(new MemoryStream(body), CompressionMode.Decompress), limit, timeout, maxLength);
                // A body cut short passes for complete; the length at its end tells.
                var isComplete = body.Length >= 4
                    && BinaryPrimitives.ReadInt32LittleEndian(body.AsSpan(body.Length - 4)) == whole.Length;
                return isComplete ? whole : throw new InvalidDataException("The packed answer is incomplete.");
            default:
                return body;
        }
    }

    // The length that the server names is not believed: memory grows with what arrives.
    static async Task<byte[]> ReadWhole(
        Stream body, CancellationTokenSource limit, int timeout, int maxLength, Action? received = null)
    {
        var whole = new MemoryStream();
        var piece = new byte[PieceLength];
        int length;
        do
        {
            length = await HttpBody.Read(body, piece, PieceLength, limit, TimeSpan.FromMilliseconds(timeout));
            received?.Invoke();
            var grows = whole.Length + length > whole.Capacity;
            if (grows && whole.Capacity >= LongAnswer && !ObjectMemory.Fits(2L * whole.Capacity))
                throw new InvalidDataException("There is no room for the answer.");
            whole.Write(piece, 0, length);
            if (whole.Length > maxLength)
                throw new InvalidDataException("The answer is too long.");
        }
        while (length == PieceLength);
        return whole.ToArray();
    }
}
