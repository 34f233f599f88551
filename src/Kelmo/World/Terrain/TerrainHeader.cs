namespace Kelmo;

/// <summary>The part of a terrain file before its grids. Only the size of the map is kept.</summary>
internal readonly record struct TerrainHeader(int MapWidth, int MapHeight)
{
    public static TerrainHeader Read(LittleEndianReader reader)
    {
        Skip(reader, 4); // size of a tile
        SkipText(reader);
        reader.ReadInt32(out var mapHeight);
        reader.ReadInt32(out var mapWidth);
        Skip(reader, 3 * 4); // level and sizes of the tile data
        reader.ReadInt32(out var sprites);
        reader.ReadInt32(out var particles);
        Skip(reader, 4); // size of the mask data
        reader.ReadInt32(out var waters);
        reader.ReadInt32(out var grids);
        SkipText(reader);
        SkipMap(reader);
        SkipMap(reader);
        SkipText(reader);
        Skip(reader, 7 * 4); // background: camera, ratio and sizes

        const int gridLength = 16;
        SkipRecords(reader, grids, static reader => Skip(reader, gridLength));
        SkipRecords(reader, sprites, SkipSprite);
        SkipRecords(reader, particles, SkipSprite);
        SkipRecords(reader, waters, SkipWater);
        return new TerrainHeader(mapWidth, mapHeight);
    }

    static void SkipMap(LittleEndianReader reader)
    {
        Skip(reader, 2 * 4);
        SkipText(reader);
    }

    static void SkipSprite(LittleEndianReader reader)
    {
        Skip(reader, 4);
        SkipText(reader);
        Skip(reader, 11 * 4);
    }

    static void SkipWater(LittleEndianReader reader)
    {
        SkipText(reader);
        Skip(reader, 4);
        SkipText(reader);
        Skip(reader, 4);
    }

    static void SkipRecords(LittleEndianReader reader, int count, Action<LittleEndianReader> skip)
    {
        for (var i = 0; i < count; i++)
            skip(reader);
    }

    static void SkipText(LittleEndianReader reader) => reader.ReadString(out _);

    // Passing over more than there is would end a false count of billions only after as many steps.
    static void Skip(LittleEndianReader reader, uint length)
    {
        if (reader.Remaining() < length)
            throw new InvalidDataException("it ends too early.");
        reader.Skip(length);
    }
}
