namespace Kelmo.Engine;

/// <summary>
/// Bytes of a picture for the decoder, which trusts the lengths in a file: it would go on for ever beyond the end, and in
/// circles when it went back.
/// </summary>
internal sealed class PictureStream(byte[] bytes) : MemoryStream(bytes, writable: false)
{
    public override long Seek(long offset, SeekOrigin origin) => origin == SeekOrigin.Current
        ? Position = offset < 0 ? Length : Math.Min(Position + offset, Length)
        : base.Seek(offset, origin);
}
