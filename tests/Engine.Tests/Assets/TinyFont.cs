/*
 * Assembles a tiny TrueType font in memory, so that font tests need no font file. Make lays out
 * seven tables, then writes the directory with their positions, followed by their data. Words
 * turns numbers into the big-endian 16-bit values that the format uses.
 */
using System.Buffers.Binary;
using System.Text;

namespace Kelmo.Engine.Tests;

/// <summary>A font file with two characters: A is a triangle, B consists of A at half its size, lower right, and, by mistake, of itself.</summary>
internal static class TinyFont
{
    /// <summary>
    /// The platform goes into the character table. With 3 the characters are found as Unicode; with
    /// 1 a lookup of A gives glyph 0.
    /// </summary>
    public static byte[] Make(int platform = 3)
    {
        byte[] triangle = Words(1, 0, 0, 1024, 1024, 2, 0, 0x0902, 0, 1024, -512, 0, 0, 1024);
        byte[] both = Words(-1, 0, 0, 1024, 1024, 0x2b, 1, 512, 0, 0x2000, 0x03, 2, 0, 0);
        (string Name, byte[] Data)[] tables =
        [
            ("cmap", Words(0, 1, platform, 1, 0, 12, 6, 14, 0, 'A', 2, 1, 2)),
            ("glyf", [.. triangle, .. both]),
            ("head", Words([.. new int[9], 1024, .. new int[17]])),
            ("hhea", Words([1, 0, 768, -256, .. new int[13], 1])),
            ("hmtx", Words(512, 0)),
            ("loca", Words(0, 0, triangle.Length / 2, (triangle.Length + both.Length) / 2)),
            ("maxp", Words(1, 0, 3)),
        ];
        var directory = new List<byte>(Words(1, 0, tables.Length, 0, 0, 0));
        var data = new List<byte>();
        foreach (var (name, bytes) in tables)
        {
            // Positions count from the start of the file: 12 bytes of header and 16 for each of
            // the seven entries put the first table at 124.
            var start = 12 + 16 * tables.Length + data.Count;
            // Position and length are 32-bit values, written as a zero upper half and a lower
            // half. That suffices only while the font stays small.
            directory.AddRange([.. Encoding.ASCII.GetBytes(name), .. Words(0, 0, 0, start, 0, bytes.Length)]);
            data.AddRange(bytes);
        }

        return [.. directory, .. data];
    }

    static byte[] Words(params int[] words)
    {
        var bytes = new byte[words.Length * 2];
        for (var i = 0; i < words.Length; i++)
            BinaryPrimitives.WriteInt16BigEndian(bytes.AsSpan(i * 2), (short)words[i]);
        return bytes;
    }
}
