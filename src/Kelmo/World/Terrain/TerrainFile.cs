using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The terrain and obstacle file of a scene. The client needs only the two cell grids at its end; the descriptions before
/// them are passed over. A file that cannot be read to its end leaves no grid at all.
/// </summary>
public sealed class TerrainFile
{
    const int HeaderLength = 12;

    /// <summary>No scene comes near this; a larger size is a damaged file that would only eat memory.</summary>
    const uint LargestBody = 1 << 28;

    /// <summary>Edge of a cell in the file's units.</summary>
    public int CellSize { get; } = 32;

    public int GridWidth { get; private set; }

    public int GridHeight { get; private set; }

    /// <summary>By x, then y.</summary>
    public byte[][]? CellFlags { get; private set; }

    /// <summary>Region of each cell, 0 for none; missing when the scene has no regions.</summary>
    public byte[][]? RegionIds { get; private set; }

    /// <summary>Never throws: what is wrong with the file goes to the log.</summary>
    public void Load(byte[]? bytes)
    {
        try
        {
            Parse(bytes ?? []);
        }
        catch (Exception exception) when (exception is InvalidDataException or OverflowException)
        {
            (GridWidth, GridHeight, CellFlags, RegionIds) = (0, 0, null, null);
            ClientLog.Warning("The terrain file cannot be used: {0}", exception.Message);
        }
    }

    void Parse(byte[] bytes)
    {
        if (bytes.Length < HeaderLength)
            throw new InvalidDataException($"it has {bytes.Length} bytes.");
        if (LittleEndianReader.ToInt32(bytes, 0) != SceneDefs.FILE_FOURCC)
            throw new InvalidDataException("it does not begin like one.");
        if (LittleEndianReader.ToInt32(bytes, 4) is not SceneDefs.FILE_VERSION and var version)
            throw new InvalidDataException($"its version is {version}, not {SceneDefs.FILE_VERSION}.");
        var length = (uint)LittleEndianReader.ToInt32(bytes, 8);
        if (length > LargestBody)
            throw new InvalidDataException($"it claims to hold {length} bytes.");

        var body = new byte[length];
        if (ZlibBuffer.Inflate(bytes[HeaderLength..], bytes.Length - HeaderLength, body, body.Length) < 0)
            throw new InvalidDataException("its compressed part is damaged.");
        using var stream = new MemoryStream(body, 0, body.Length, writable: false, publiclyVisible: true);
        ReadBody(new LittleEndianReader(stream, length));
    }

    void ReadBody(LittleEndianReader reader)
    {
        var scene = TerrainHeader.Read(reader);
        var width = Cells(scene.MapWidth);
        var height = Cells(scene.MapHeight);
        if ((long)width * height > reader.Remaining())
            throw new InvalidDataException($"its {width} x {height} cells are not all there.");

        CellFlags = ReadGrid(reader, width, height);
        (GridWidth, GridHeight) = (width, height);
        if (reader.Remaining() == (uint)(width * height))
            RegionIds = ReadGrid(reader, width, height);
        else
            ClientLog.Error("The terrain file has no region ids.");
    }

    int Cells(int length)
    {
        if (length < 0)
            throw new InvalidDataException($"its map measures {length}.");
        return (int)(((long)length + CellSize - 1) / CellSize);
    }

    static byte[][] ReadGrid(LittleEndianReader reader, int width, int height)
    {
        var columns = new byte[width][];
        for (var x = 0; x < width; x++)
            columns[x] = new byte[height];
        reader.ReadBlocks(columns, width, height);
        return columns;
    }
}
