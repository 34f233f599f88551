using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo;

/// <summary>Reads little-endian fields; one that passes the end raises an <see cref="InvalidDataException"/>.</summary>
public ref struct MessageReader(ReadOnlySpan<byte> message, int position = 0)
{
    /// <summary>All of the message, whatever has been read.</summary>
    public ReadOnlySpan<byte> Message { get; } = message;

    public int Position { get; private set; } = position;

    public T Read<T>()
        where T : unmanaged => MemoryMarshal.Read<T>(ReadBytes(Unsafe.SizeOf<T>()));

    public ReadOnlySpan<byte> ReadBytes(int count)
    {
        if (count < 0 || Position < 0 || count > Message.Length - Position)
            throw new InvalidDataException($"A field of {count} bytes at {Position} passes the end of the message.");
        Position += count;
        return Message.Slice(Position - count, count);
    }

    /// <summary>The field's text ends at its first zero byte.</summary>
    public ReadOnlySpan<byte> ReadText(int width)
    {
        var field = ReadBytes(width);
        var end = field.IndexOf((byte)0);
        return end < 0 ? field : field[..end];
    }
}
