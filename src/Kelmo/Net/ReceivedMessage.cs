namespace Kelmo;

/// <summary>A whole message inside the block that it arrived in; whoever takes it releases the block.</summary>
internal readonly record struct ReceivedMessage(ReceiveBlock Block, int Offset, int Length)
{
    /// <summary>The memory it takes while it waits: tiny messages need more for their place in the queue.</summary>
    public int Cost => Length == 0 ? 0 : Length + 64;

    public Span<byte> Bytes => Block.Bytes.AsSpan(Offset, Length);
}
