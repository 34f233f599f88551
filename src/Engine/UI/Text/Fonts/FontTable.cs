namespace Kelmo.Engine;

/// <summary>Part of a font file. What lies beyond its end reads as 0, so that damaged files lead nowhere else.</summary>
internal readonly struct FontTable(byte[] file, int start, int length)
{
    public int Start => start;

    public int Length => length;

    public int Byte(long at) => (ulong)at < (ulong)length ? file[start + (int)at] : 0;

    public int Word(long at) => Byte(at) << 8 | Byte(at + 1);

    public int Signed(long at) => (short)Word(at);

    public uint Long(long at) => (uint)Word(at) << 16 | (uint)Word(at + 2);

    /// <summary>In steps of 1/16384.</summary>
    public float Fraction(long at) => Signed(at) / 16384f;

    public FontTable From(long at) => Part(at, length);

    public FontTable Part(long from, long to)
    {
        to = Math.Min(to, length);
        return from < to ? new FontTable(file, start + (int)from, (int)(to - from)) : default;
    }
}
