using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Kelmo;

/// <summary>Writes little-endian fields; one that does not fit raises an <see cref="InvalidDataException"/>.</summary>
public ref struct MessageWriter(Span<byte> buffer, int position = 0)
{
    readonly Span<byte> buffer = buffer;

    public int Position { get; private set; } = position;

    public readonly ReadOnlySpan<byte> Message => buffer[..Position];

    public void Write<T>(T value)
        where T : unmanaged => MemoryMarshal.Write(Add(Unsafe.SizeOf<T>()), value);

    /// <summary>Fills the rest of the field with zeros; false, and nothing written, when the text is longer.</summary>
    public bool WriteText(ReadOnlySpan<byte> text, int width)
    {
        if (text.Length > width)
            return false;
        var field = Add(width);
        text.CopyTo(field);
        field[text.Length..].Clear();
        return true;
    }

    public Span<byte> Add(int count)
    {
        if (count < 0 || Position < 0 || count > buffer.Length - Position)
            throw new InvalidDataException($"A field of {count} bytes at {Position} does not fit into the message.");
        Position += count;
        return buffer.Slice(Position - count, count);
    }
}
