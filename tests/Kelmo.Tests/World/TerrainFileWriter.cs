/*
 * Builds a terrain file in memory for the reader's tests. The body is written first into a stream
 * of its own, because the header in front must tell its unpacked length. The header then goes out
 * plain and the body follows it packed with zlib. `Numbers` and `Text` write the fields between,
 * whose order and widths must match what the reader expects.
 */
using System.IO.Compression;
using System.Text;

namespace Kelmo.Tests;

/// <summary>Writes small terrain files, with as many records before the grids as asked for.</summary>
internal static class TerrainFileWriter
{
    /// <summary>
    /// `flags` and `regions` are written as given, whatever their size, so a grid that does not fit
    /// the map can be made. Without `length` the header tells the true one.
    /// </summary>
    public static byte[] Write(
        int mapWidth, int mapHeight, byte[] flags, byte[]? regions = null, int records = 0, int version = 11, int? length = null)
    {
        var body = new MemoryStream();
        using (var writer = new BinaryWriter(body, Encoding.ASCII, leaveOpen: true))
        {
            writer.Write(512);
            Text(writer, "tiles/ground");
            // Height comes before width here, the reverse of the parameters.
            writer.Write(mapHeight);
            writer.Write(mapWidth);
            Numbers(writer, 3);
            // The count is written four times, and four sets of entries follow later: one of bare
            // numbers, two of trees, one of water. Three records thus make 3 + 6 + 3 = 12 entries,
            // and a negative count makes none.
            writer.Write(records);
            writer.Write(records);
            Numbers(writer, 1);
            writer.Write(records);
            writer.Write(records);
            Text(writer, "");
            for (var map = 0; map < 2; map++)
            {
                Numbers(writer, 2);
                Text(writer, "map");
            }

            Text(writer, "background");
            Numbers(writer, 7);
            for (var i = 0; i < records; i++)
                Numbers(writer, 4);
            for (var i = 0; i < 2 * records; i++)
            {
                Numbers(writer, 1);
                Text(writer, "tree" + i);
                Numbers(writer, 11);
            }

            for (var i = 0; i < records; i++)
            {
                Text(writer, "water");
                Numbers(writer, 1);
                Text(writer, "");
                Numbers(writer, 1);
            }

            // No length stands before the grids, so their size has to come from the map's.
            writer.Write(flags);
            writer.Write(regions ?? []);
        }

        var file = new MemoryStream();
        using (var writer = new BinaryWriter(file, Encoding.ASCII, leaveOpen: true))
        {
            writer.Write("PAMS"u8);
            writer.Write(version);
            writer.Write(length ?? (int)body.Length);
        }

        // The stream must be closed before the bytes are taken, as closing writes the last block
        // and the checksum.
        using (var zlib = new ZLibStream(file, CompressionLevel.Fastest, leaveOpen: true))
            zlib.Write(body.ToArray());
        return file.ToArray();
    }

    static void Numbers(BinaryWriter writer, int count)
    {
        for (var i = 0; i < count; i++)
            writer.Write(-7);
    }

    /// <summary>
    /// The length is a full four-byte number, unlike the variable-length prefix that `BinaryWriter`
    /// gives a string. In ASCII the characters and bytes are equal in number.
    /// </summary>
    static void Text(BinaryWriter writer, string text)
    {
        writer.Write(text.Length);
        writer.Write(Encoding.ASCII.GetBytes(text));
    }
}
