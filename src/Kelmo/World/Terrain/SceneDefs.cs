namespace Kelmo;

/// <summary>Numbers of the terrain and obstacle file.</summary>
public static class SceneDefs
{
    public const int FILE_FOURCC = 0x534D4150;
    public const int FILE_VERSION = 11;

    public const int CELL_NONE = 0;
    public const int CELL_BLOCK = 1;
    public const int CELL_FLAG_2 = 2;
    public const int CELL_FLAG_4 = 4;
    public const int CELL_FLAG_8 = 8;

    /// <summary>Stops straight walks unless they may pass.</summary>
    public const int CELL_FLAG_16 = 16;

    public const int CELL_FLAG_32 = 32;
    public const int CELL_FLAG_64 = 64;

    /// <summary>Blocks while the special block mode is on.</summary>
    public const int CELL_SPECIAL_BLOCK = 64;
}
