/*
 * Lists the fonts in a file with the names they can be asked for, without reading their outlines.
 * Read finds where each font starts, NamesAt looks up the name table in that font's directory, and
 * Entries decodes its texts. Numbers in the file are big-endian. Data that ends too early makes
 * the helpers throw, and Read turns that into a warning.
 */
using System.Buffers.Binary;
using System.Text;

namespace Kelmo.Engine;

/// <summary>A font file, one of its fonts, and the names by which people know it.</summary>
internal sealed record InstalledFont(string Path, int Index, IReadOnlyList<string> Names)
{
    const int Family = 1, Subfamily = 2, FullName = 4;
    const int MostFonts = 64, MostNames = 1000, MostBytes = 1 << 20;

    /// <summary>Reads the names only. A file that is no font gives nothing.</summary>
    public static IEnumerable<InstalledFont> Read(string path)
    {
        // Filled font by font, so those read before a failure are still returned.
        var fonts = new List<InstalledFont>();
        try
        {
            using var file = File.OpenRead(path);
            var starts = Starts(file);
            for (var i = 0; i < starts.Length; i++)
                fonts.Add(new InstalledFont(path, i, NamesAt(file, starts[i])));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException)
        {
            EngineLog.Write($"The font {path} cannot be read: {exception.Message}", LogKind.Warning);
        }

        return fonts;
    }

    /// <summary>
    /// A collection has its count at byte 8 and from byte 12 on one offset of 4 bytes for each
    /// font. Without its mark the file is a single font at offset 0.
    /// </summary>
    static uint[] Starts(FileStream file)
    {
        var head = Bytes(file, 0, 12);
        if (!head.AsSpan().StartsWith("ttcf"u8))
            return [0];
        var count = (int)Math.Min(Number(head, 8), MostFonts);
        var offsets = Bytes(file, 12, 4 * count);
        return Enumerable.Range(0, count).Select(i => Number(offsets, 4 * i)).ToArray();
    }

    /// <summary>A family name stands for the regular font of the family only.</summary>
    static List<string> NamesAt(FileStream file, uint start)
    {
        // Each of the directory's entries takes 16 bytes: the tag first, the table's offset at 8,
        // its length at 12.
        var tables = Short(Bytes(file, start, 12), 4);
        var directory = Bytes(file, start + 12, 16 * tables);
        for (var i = 0; i < tables; i++)
        {
            if (!directory.AsSpan(16 * i).StartsWith("name"u8))
                continue;
            var length = (int)Math.Min(Number(directory, 16 * i + 12), MostBytes);
            var table = Bytes(file, Number(directory, 16 * i + 8), length);
            var names = Entries(table);
            // A font without a subfamily entry counts as regular. A bold one keeps its full name
            // but not the family's, which would otherwise lead to the wrong style.
            var isRegular = names.All(name => name.Kind != Subfamily) || names.Any(name =>
                name.Kind == Subfamily && name.Text is "Regular" or "Book" or "Normal" or "Roman" or "Medium");
            return names.Where(name => name.Kind == FullName || name.Kind == Family && isRegular)
                .Select(name => name.Text).Distinct().ToList();
        }

        return [];
    }

    static List<(int Kind, string Text)> Entries(byte[] table)
    {
        const int unicode = 0, windows = 3;
        var texts = Short(table, 4);
        var entries = new List<(int, string)>();
        for (var i = 0; i < Math.Min(Short(table, 2), MostNames); i++)
        {
            var entry = 6 + 12 * i;
            if (Short(table, entry) is not (unicode or windows))
                continue;
            // Text offsets count from the start of the text area, not of the table. A range beyond
            // the table throws an ArgumentException, which Read catches.
            var text = table.AsSpan(texts + Short(table, entry + 10), Short(table, entry + 8));
            entries.Add((Short(table, entry + 6), Encoding.BigEndianUnicode.GetString(text)));
        }

        return entries;
    }

    static byte[] Bytes(FileStream file, long offset, int count)
    {
        var bytes = new byte[count];
        file.Position = offset;
        file.ReadExactly(bytes);
        return bytes;
    }

    static int Short(byte[] bytes, int offset) => BinaryPrimitives.ReadUInt16BigEndian(bytes.AsSpan(offset));

    static uint Number(byte[] bytes, int offset) => BinaryPrimitives.ReadUInt32BigEndian(bytes.AsSpan(offset));
}
