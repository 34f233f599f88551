namespace Kelmo.Engine;

/// <summary>The tables of one font in a file, by the four letters of their names.</summary>
internal sealed class FontFile
{
    readonly Dictionary<uint, FontTable> tables = [];

    /// <param name="index">Which font of a collection.</param>
    public FontFile(byte[] bytes, int index)
    {
        var file = new FontTable(bytes, 0, bytes.Length);
        long start = 0;
        if (file.Long(0) == Tag("ttcf"u8))
        {
            if ((uint)index >= file.Long(8))
                throw new AssetFormatException($"no font {index} in the collection");
            start = file.Long(12 + 4 * index);
        }

        for (var i = 0; i < file.Word(start + 4); i++)
        {
            var entry = start + 12 + 16 * i;
            long from = file.Long(entry + 8), length = file.Long(entry + 12);
            if (from + length > bytes.Length)
                throw new AssetFormatException("a table of the font is cut off");
            tables[file.Long(entry)] = new FontTable(bytes, (int)from, (int)length);
        }
    }

    /// <summary>An empty one when the font does not have it.</summary>
    public FontTable this[ReadOnlySpan<byte> name] => tables.GetValueOrDefault(Tag(name));

    static uint Tag(ReadOnlySpan<byte> name) => System.Buffers.Binary.BinaryPrimitives.ReadUInt32BigEndian(name);
}
