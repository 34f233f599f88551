using System.Net;

namespace Kelmo.Engine;

/// <summary>
/// A request's body that reports each piece the network has taken, so that a long one is not called slow.
/// </summary>
public sealed class PacedContent(byte[] body, Action onProgress) : HttpContent
{
    const int PieceLength = 1 << 16;

    protected override async Task SerializeToStreamAsync(
        Stream stream, TransportContext? context, CancellationToken cancel)
    {
        for (var start = 0; start < body.Length; start += PieceLength)
        {
            await stream.WriteAsync(body.AsMemory(start, Math.Min(PieceLength, body.Length - start)), cancel);
            onProgress();
        }
    }

    protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) =>
        SerializeToStreamAsync(stream, context, CancellationToken.None);

    protected override bool TryComputeLength(out long length)
    {
        length = body.Length;
        return true;
    }
}
