namespace Kelmo.Packer;

/// <summary>
/// Turns a scene's map, one letter a cell, into its terrain file. The first row is the north. An empty line may be
/// followed by a second map of the same size with the region of each cell, 1 to 9, or . for none.
/// </summary>
internal static class TerrainMap
{
    /// <summary>Edge of a cell in the file's units.</summary>
    public const int CellSize = 32;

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

    /// <summary>Where a scene's map lies. The client wants one of every scene; without a file it is one free cell.</summary>
    public static string Of(string scene) => BundlePlan.WithoutExtension(scene) + ".map.txt";

    /// <summary>The flags of a map's cells, column after column.</summary>
    public static (int Width, int Height, byte[] Flags) Cells(string path, SourceReader sources)
    {
        var (lines, width, height) = Read(path, sources);
        return (width, height, Grid(path, lines, 0, width, height, Flags));
    }

    public static byte[] Build(string path, SourceReader sources)
    {
        var (lines, width, height) = Read(path, sources);
        var flags = Grid(path, lines, 0, width, height, Flags);
        var regions = height == lines.Length
            ? new byte[flags.Length]
            : Grid(path, lines, height + 1, width, height,
                static letter => letter == '.' ? (byte)0 : char.IsAsciiDigit(letter) ? (byte)(letter - '0')
                : byte.MaxValue);
        return TerrainFileWriter.Write(width * CellSize, height * CellSize, flags, regions);
    }

    /// <summary>The lines of the file, and the size of its first map.</summary>
    static (string[] Lines, int Width, int Height) Read(string path, SourceReader sources)
    {
        var lines = sources.Has(path) ? sources.Lines(path) : ["."];
        var height = Array.IndexOf(lines, "") is var end && end < 0 ? lines.Length : end;
        var width = lines[0].Length;
        if (width == 0)
            throw new SourceException(path, 1, "the map is empty");
        return (lines, width, height);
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
}
