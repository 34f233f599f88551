/*
 * Writes the body of a terrain file into memory, deflates it and puts the signature, the version
 * and the body's plain length in front, uncompressed. The fields have no names in the file, so
 * their order and number are the format: one number more or less shifts everything behind it.
 */
using System.Text;

namespace Kelmo.Packer;

/// <summary>Writes terrain files: descriptions of a map's tiles and things, then its cells, column after column.</summary>
internal static class TerrainFileWriter
{
    /// <param name="records">Descriptions of each kind. The client passes over them, so a map needs none.</param>
    public static byte[] Write(int mapWidth, int mapHeight, byte[] flags, byte[] regions, int records = 0)
    {
        var output = new MemoryStream();
        using var body = new BinaryWriter(output, Encoding.ASCII);
        body.Write(TerrainMap.CellSize);
        Text(body);
        // Height comes before width, both in units, not cells: a map 3 cells wide and 2 deep gives
        // 64, then 96.
        body.Write(mapHeight);
        body.Write(mapWidth);
        Numbers(body, 3);
        // The four counts must agree with WriteRecords, which writes one batch for the first, two
        // of things for the middle ones and one of waters: 2 records give 2, 4 and 2.
        body.Write(records);
        body.Write(records);
        Numbers(body, 1);
        body.Write(records);
        body.Write(records);
        Text(body);
        WriteBackground(body);
        WriteRecords(body, records);
        body.Write(flags);
        body.Write(regions);
        body.Flush();

        var plain = output.ToArray();
        // Deflated data can be longer than plain data, so there is room to spare: 10000 bytes get
        // 10164. Just the length that Deflate returns goes into the file.
        var packed = new byte[plain.Length + plain.Length / 100 + 64];
        var length = ZlibBuffer.Deflate(packed, packed.Length, plain, plain.Length);
        return [.. BitConverter.GetBytes(SceneDefs.FILE_FOURCC), .. BitConverter.GetBytes(SceneDefs.FILE_VERSION),
            .. BitConverter.GetBytes(plain.Length), .. packed.AsSpan(0, length)];
    }

    /// <summary>Small map, air map and the picture behind everything.</summary>
    static void WriteBackground(BinaryWriter body)
    {
        for (var map = 0; map < 2; map++)
        {
            Numbers(body, 2);
            Text(body);
        }

        Text(body);
        Numbers(body, 7);
    }

    /// <summary>Tiles, things, particles and waters.</summary>
    static void WriteRecords(BinaryWriter body, int count)
    {
        for (var i = 0; i < count; i++)
            Numbers(body, 4);
        for (var i = 0; i < 2 * count; i++)
        {
            Numbers(body, 1);
            Text(body, "thing");
            Numbers(body, 11);
        }

        for (var i = 0; i < count; i++)
        {
            Text(body, "water");
            Numbers(body, 1);
            Text(body);
            Numbers(body, 1);
        }
    }

    static void Numbers(BinaryWriter body, int count)
    {
        for (var i = 0; i < count; i++)
            body.Write(0);
    }

    static void Text(BinaryWriter body, string text = "")
    {
        // The length counts characters, which equals the bytes behind it as long as the text is
        // ASCII. An empty text is four zero bytes.
        body.Write(text.Length);
        body.Write(Encoding.ASCII.GetBytes(text));
    }
}
