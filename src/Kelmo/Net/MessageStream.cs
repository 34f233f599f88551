using System.Buffers.Binary;

namespace Kelmo;

/// <summary>
/// Cuts a byte stream into messages: each is a signed 32-bit little-endian byte count, then the bytes.
/// The bytes stay where they were received.
/// </summary>
internal sealed class MessageStream : IDisposable
{
    public const int PrefixLength = sizeof(int);

    /// <summary>Longer messages are read past.</summary>
    public const int MaxLength = 1 << 20;

    /// <summary>A count beyond this one is no message but noise.</summary>
    public const int MaxSkippedLength = 2 << 20;

    const int BlockSize = 16 << 10;

    ReceiveBlock block = new(BlockSize);
    int start;
    int end;
    int toSkip;

    /// <summary>The peer sent a count that no message has; nothing after it can be understood.</summary>
    public bool IsBroken { get; private set; }

    /// <summary>Room for the next bytes, never empty.</summary>
    public Memory<byte> GetFreeBytes()
    {
        var waiting = end - start;
        var needed = PrefixLength;
        if (waiting >= PrefixLength)
            needed += ReadCount();

        var isOutgrown = waiting == 0 && block.Bytes.Length > BlockSize;
        if (waiting == 0 && !isOutgrown && !block.IsShared)
        {
            start = end = 0;
        }
        else if (isOutgrown || block.Bytes.Length - start < needed)
        {
            var next = new ReceiveBlock(Math.Max(BlockSize, needed));
            block.Bytes.AsSpan(start, waiting).CopyTo(next.Bytes);
            block.Release();
            block = next;
            start = 0;
            end = waiting;
        }

        return block.Bytes.AsMemory(end);
    }

    /// <summary>Says how many of the free bytes were filled.</summary>
    public void Advance(int count) => end += count;

    public bool TryTake(out ReceivedMessage message)
    {
        message = default;
        while (!IsBroken)
        {
            var skipped = Math.Min(toSkip, end - start);
            start += skipped;
            toSkip -= skipped;
            if (end - start < PrefixLength)
                return false;

            var length = ReadCount();
            if (length is <= 0 or > MaxSkippedLength)
            {
                IsBroken = true;
            }
            else if (length > MaxLength)
            {
                start += PrefixLength;
                toSkip = length;
            }
            else if (end - start < PrefixLength + length)
            {
                return false;
            }
            else
            {
                message = new ReceivedMessage(block, start + PrefixLength, length);
                block.Share();
                start += PrefixLength + length;
                return true;
            }
        }

        return false;
    }

    public void Dispose() => block.Release();

    int ReadCount() => BinaryPrimitives.ReadInt32LittleEndian(block.Bytes.AsSpan(start));
}
