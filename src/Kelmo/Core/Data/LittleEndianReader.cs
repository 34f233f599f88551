using System.Buffers.Binary;
using System.Text;

namespace Kelmo;

/// <summary>
/// Reads little-endian values from a block of a file that lies in memory, up to a limit. Every read returns the
/// number of bytes it consumed. Whatever would pass the limit raises an <see cref="InvalidDataException"/>. A reader
/// made without a stream delivers zeros.
/// </summary>
public sealed class LittleEndianReader
{
    readonly MemoryStream? stream;
    readonly uint limit;

    public LittleEndianReader()
    {
    }

    /// <summary>Rewinds the stream, which stays its creator's to dispose of.</summary>
    public LittleEndianReader(MemoryStream stream, uint limit)
    {
        this.stream = stream;
        this.limit = limit;
        stream.Position = 0;
    }

    /// <summary>The bytes left before the limit.</summary>
    public uint Remaining()
    {
        if (stream == null)
            throw new InvalidOperationException("This reader has no stream.");
        return (uint)Math.Max(0, Math.Min(limit, stream.Length) - stream.Position);
    }

    public uint ReadByte(out char value)
    {
        var consumed = Read(stackalloc byte[1], out var bits);
        value = (char)bits;
        return consumed;
    }

    public uint ReadUInt16(out ushort value)
    {
        var consumed = Read(stackalloc byte[2], out var bits);
        value = (ushort)bits;
        return consumed;
    }

    public uint ReadUInt16x4(out ushort[] values)
    {
        values = new ushort[4];
        uint consumed = 0;
        foreach (ref var value in values.AsSpan())
            consumed += ReadUInt16(out value);
        return consumed;
    }

    public uint ReadInt32(out int value)
    {
        var consumed = Read(stackalloc byte[4], out var bits);
        value = (int)bits;
        return consumed;
    }

    public uint ReadUInt32(out uint value) => Read(stackalloc byte[4], out value);

    public uint ReadFloat(out float value)
    {
        var consumed = Read(stackalloc byte[4], out var bits);
        value = BitConverter.UInt32BitsToSingle(bits);
        return consumed;
    }

    /// <summary>
    /// A byte count and that many bytes, in ASCII unless another encoding is named; a count of 0 stands for no text.
    /// </summary>
    public uint ReadString(out string? value, Encoding? encoding = null)
    {
        value = null;
        ReadInt32(out var length);
        if (length == 0)
            return 4;
        Require(length);
        value = (encoding ?? Encoding.ASCII).GetString(Take(length));
        return (uint)length + 4;
    }

    /// <summary>Fills the buffer from its start with as many of the n bytes as are left.</summary>
    public uint ReadBytes(byte[] buffer, uint n)
    {
        if (stream == null)
            return 0;
        var count = Math.Min(n, Remaining());
        stream.ReadExactly(buffer, 0, (int)count);
        return count;
    }

    /// <summary>Fills each of the first <paramref name="count"/> buffers with <paramref name="size"/> bytes.</summary>
    public uint ReadBlocks(byte[][] blocks, int count, int size)
    {
        if (stream == null || count < 1)
            return 0;
        var total = (long)count * size;
        Require(total);
        foreach (var block in blocks.AsSpan(0, count))
            stream.ReadExactly(block, 0, size);
        return (uint)total;
    }

    /// <summary>Moves forward by n bytes, or to the limit when fewer are left.</summary>
    public void Skip(uint n)
    {
        var count = Math.Min(n, Remaining());
        stream!.Position += count;
    }

    public static int ToInt32(byte[] bytes, int start) =>
        BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(start, 4));

    uint Read(Span<byte> buffer, out uint value)
    {
        value = 0;
        if (stream == null)
            return 0;
        var count = (int)Math.Min((uint)buffer.Length, Remaining());
        stream.ReadExactly(buffer[..count]);
        if (count < buffer.Length)
            throw PastLimit();
        for (var i = buffer.Length - 1; i >= 0; i--)
            value = value << 8 | buffer[i];
        return (uint)count;
    }

    ReadOnlySpan<byte> Take(int length)
    {
        if (stream!.TryGetBuffer(out var whole))
        {
            var bytes = whole.AsSpan((int)stream.Position, length);
            stream.Position += length;
            return bytes;
        }

        var copy = new byte[length];
        stream.ReadExactly(copy);
        return copy;
    }

    // Sizes come from the file: compare them before memory is taken.
    void Require(long length)
    {
        if (length < 0 || length > Remaining())
            throw PastLimit();
    }

    static InvalidDataException PastLimit() => new("A value runs past the end of the data.");
}
