namespace Kelmo;

/// <summary>A whole message inside the block that it arrived in; whoever takes it releases the block.</summary>
internal readonly record struct ReceivedMessage(ReceiveBlock Block, int Offset, int Length)
{
    public Span<byte> Bytes => Block.Bytes.AsSpan(Offset, Length);
}
