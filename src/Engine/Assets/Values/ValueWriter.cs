/*
 * Appends values to a memory stream, each as a kind byte followed by its little-endian content.
 * Texts and field names go into the name table given by the caller, and only their index is
 * written here, so the bytes can be read only together with that table.
 */
using System.Buffers.Binary;

namespace Kelmo.Engine;

/// <summary>Writes what <see cref="ValueReader"/> reads.</summary>
public sealed class ValueWriter(NameTable names)
{
    readonly MemoryStream output = new();

    public byte[] ToArray() => output.ToArray();

    public void None() => Kind(ValueKind.None);

    public void Bool(bool value) => Kind(value ? ValueKind.True : ValueKind.False);

    public void Number(long value)
    {
        // A value beyond 32 bits takes eight bytes: 3000000000 is a Long, 5 an Int.
        if (value is < int.MinValue or > int.MaxValue)
        {
            Kind(ValueKind.Long);
            Raw(value);
        }
        else
        {
            Kind(ValueKind.Int);
            Raw((int)value);
        }
    }

    public void Number(double value)
    {
        // Stored as Float only when the way there and back loses nothing: 0.5 does, 0.1 needs
        // Double, and so does NaN, which equals nothing.
        var single = (float)value;
        Kind(single == value ? ValueKind.Float : ValueKind.Double);
        if (single == value)
            Raw(single);
        else
            Raw(value);
    }

    public void Text(string value)
    {
        Kind(ValueKind.Text);
        Raw(names.Add(value));
    }

    public void Numbers(ReadOnlySpan<int> values)
    {
        // One kind byte serves the whole list, so the items are bare.
        Kind(ValueKind.Ints);
        Raw(values.Length);
        foreach (var value in values)
            Raw(value);
    }

    public void Numbers(ReadOnlySpan<float> values)
    {
        Kind(ValueKind.Floats);
        Raw(values.Length);
        foreach (var value in values)
            Raw(value);
    }

    public void SceneObject(int index) => Index(ValueKind.SceneObject, index);

    public void Component(int index) => Index(ValueKind.Component, index);

    public void Asset(int index) => Index(ValueKind.Asset, index);

    public void List(int count, Action writeItems) => Sized(ValueKind.List, count, writeItems);

    /// <summary>The action writes <see cref="Field"/> and a value for each field.</summary>
    public void Record(int count, Action writeFields) => Sized(ValueKind.Record, count, writeFields);

    /// <summary>
    /// No kind byte, so a value must follow each name.
    /// </summary>
    public void Field(string name) => Raw(names.Add(name));

    internal void RawInt(int value) => Raw(value);

    void Sized(ValueKind kind, int count, Action writeItems)
    {
        Kind(kind);
        var start = output.Position;
        // Holds the place of the size, which is known only after the items are written.
        Raw(0);
        Raw(count);
        writeItems();
        var end = output.Position;
        output.Position = start;
        // The size leaves out its own four bytes but includes the count: two Ints of five bytes
        // each give 4 + 10 = 14, just what a reader must skip after reading it.
        Raw((int)(end - start - 4));
        // Back to the end, or the next value would overwrite the items.
        output.Position = end;
    }

    void Index(ValueKind kind, int index)
    {
        Kind(kind);
        Raw(index);
    }

    void Kind(ValueKind kind) => output.WriteByte((byte)kind);

    void Raw(int value)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, value);
        output.Write(bytes);
    }

    void Raw(long value)
    {
        Span<byte> bytes = stackalloc byte[8];
        BinaryPrimitives.WriteInt64LittleEndian(bytes, value);
        output.Write(bytes);
    }

    void Raw(float value) => Raw(BitConverter.SingleToInt32Bits(value));

    void Raw(double value) => Raw(BitConverter.DoubleToInt64Bits(value));
}
