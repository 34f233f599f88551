using System.Text;

namespace Kelmo.Packer;

/// <summary>
/// Turns a scene's map, one letter a cell, into its terrain file. The first row is the north. An empty line may be
/// followed by a second map of the same size with the region of each cell, 1 to 9, or . for none.
/// </summary>
internal static class TerrainMap
{
    const uint Magic = 0x534D4150;
    const int Version = 11;
    const int CellSize = 32;

    static byte Flags(char letter) => letter switch
    {
        '.' => 0,
        '#' => 1,
        '~' => 1 | 8,
        'a' => 4,
        'b' => 16,
        'c' => 32,
        'd' => 64,
        _ => byte.MaxValue,
    };

    public static byte[] Build(string path, SourceReader sources)
    {
        var lines = Encoding.UTF8.GetString(sources.Bytes(path)).ReplaceLineEndings("\n").TrimEnd('\n').Split('\n');
        var height = Array.IndexOf(lines, "") is var end && end < 0 ? lines.Length : end;
        var width = lines[0].Length;
        if (width == 0)
            throw new SourceException(path, 1, "the map is empty");
        var flags = Grid(path, lines, 0, width, height, Flags);
        var regions = height == lines.Length
            ? new byte[flags.Length]
            : Grid(path, lines, height + 1, width, height,
                static letter => letter == '.' ? (byte)0 : char.IsAsciiDigit(letter) ? (byte)(letter - '0')
                : byte.MaxValue);
        return File(width, height, flags, regions);
    }

    /// <summary>Column after column, as the file stores it.</summary>
    static byte[] Grid(string path, string[] lines, int first, int width, int height, Func<char, byte> cell)
    {
        var grid = new byte[width * height];
        for (var y = 0; y < height; y++)
        {
            var line = first + y < lines.Length ? lines[first + y] : "";
            if (line.Length != width)
                throw new SourceException(path, first + y + 1,
                    $"the row has {line.Length} cells, the first one {width}");
            for (var x = 0; x < width; x++)
            {
                grid[x * height + y] = cell(line[x]);
                if (grid[x * height + y] == byte.MaxValue)
                    throw new SourceException(path, first + y + 1, $"'{line[x]}' means nothing here");
            }
        }

        return grid;
    }

    static byte[] File(int width, int height, byte[] flags, byte[] regions)
    {
        var output = new MemoryStream();
        using var body = new BinaryWriter(output);
        body.Write(CellSize);
        body.Write(0);                  // path of the tiles: none
        body.Write(height * CellSize);
        body.Write(width * CellSize);
        for (var i = 0; i < 8; i++)
            body.Write(0);              // tile level, sizes and counts of records: there are none
        body.Write(0);                  // list of textures
        for (var i = 0; i < 6; i++)
            body.Write(0);              // small map and air map: height, width, path
        for (var i = 0; i < 8; i++)
            body.Write(0);              // background: path, place, ratio, sizes
        body.Write(flags);
        body.Write(regions);
        body.Flush();

        var plain = output.ToArray();
        var packed = new byte[plain.Length + plain.Length / 100 + 64];
        var length = ZlibBuffer.Deflate(packed, packed.Length, plain, plain.Length);
        return [.. BitConverter.GetBytes(Magic), .. BitConverter.GetBytes(Version),
            .. BitConverter.GetBytes(plain.Length), .. packed.AsSpan(0, length)];
    }
}
