/*
 * Checks the terrain reader against files built by `TerrainFileWriter`: sound ones, cut or
 * contradictory ones, and ones with a random byte changed. `Load` hands the bytes to a new
 * `TerrainFile`, and the tests look only at its grids and their size. The reader is expected to
 * report damage by leaving the grids null and the size 0 x 0, not by throwing.
 */
using Kelmo.Packer;

namespace Kelmo.Tests;

public class TerrainFileTests
{
    static readonly byte[] Flags = [1, 2, 3, 4, 5, 6, 7, 8];

    /// <summary>
    /// With -5 the counts in the file are negative and no records follow, so the reader must take
    /// them as none to find the grids.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    [InlineData(-5)]
    public void Grids_are_read_column_by_column(int records)
    {
        // A map of 100 x 64 has a grid of 4 x 2, which the eight flags fill exactly. The outer
        // index is the column, so [1, 2] is column 0 from row 0 to row 1.
        var file = Load(TerrainFileWriter.Write(100, 64, Flags, [8, 7, 6, 5, 4, 3, 2, 1], records));
        Assert.Equal((4, 2), (file.GridWidth, file.GridHeight));
        Assert.Equal([[1, 2], [3, 4], [5, 6], [7, 8]], file.CellFlags!);
        Assert.Equal([[8, 7], [6, 5], [4, 3], [2, 1]], file.RegionIds!);
    }

    /// <summary>
    /// Eight bytes would fit. One too few or too many costs only the region ids; the flags before
    /// them stay.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    [InlineData(9)]
    public void Region_ids_must_fit_exactly(int length)
    {
        var file = Load(TerrainFileWriter.Write(100, 64, Flags, new byte[length]));
        Assert.NotNull(file.CellFlags);
        Assert.Null(file.RegionIds);
    }

    [Fact]
    public void Damaged_files_leave_no_grid()
    {
        var good = TerrainFileWriter.Write(100, 64, Flags, Flags, 2);
        AssertNoGrid(null, "missing");
        // Runs from the empty file to one that lacks just its last byte.
        for (var length = 0; length < good.Length; length++)
            AssertNoGrid(good[..length], $"cut at {length}");
        AssertNoGrid(TerrainFileWriter.Write(100, 64, Flags[..7], []), "short grid");
        AssertNoGrid(TerrainFileWriter.Write(-100, 64, Flags, []), "negative map");
        AssertNoGrid(TerrainFileWriter.Write(int.MaxValue, int.MaxValue, Flags, []), "huge map");
        AssertNoGrid(WithHeader(good, version: 10), "version");
        AssertNoGrid(WithHeader(good, length: -1), "huge body");
        AssertNoGrid(WithHeader(good, length: 40), "body longer than said");
    }

    [Fact]
    public void Altered_files_never_throw()
    {
        // The fixed seed repeats the same 2000 changes on each run. A change may leave the grid
        // readable or not; either way the width must equal the number of columns, with 0 for none.
        var random = new Random(4);
        var good = TerrainFileWriter.Write(100, 64, Flags, Flags, 2);
        for (var run = 0; run < 2000; run++)
        {
            var bytes = (byte[])good.Clone();
            bytes[random.Next(bytes.Length)] = (byte)random.Next(256);
            var file = Load(bytes);
            Assert.Equal(file.CellFlags?.Length ?? 0, file.GridWidth);
        }
    }

    /// <summary>
    /// The header is a tag of four bytes, the version at 4 and the body's length at 8; the packed
    /// body from 12 on is kept. A length of 0 means that the old one stays, so 0 itself cannot be
    /// written this way.
    /// </summary>
    static byte[] WithHeader(byte[] file, int version = 11, int length = 0) =>
        [.. file[..4], .. BitConverter.GetBytes(version), .. length == 0 ? file[8..12] : BitConverter.GetBytes(length),
            .. file[12..]];

    static void AssertNoGrid(byte[]? bytes, string what)
    {
        var file = Load(bytes);
        Assert.True(file.CellFlags == null && file.RegionIds == null && (file.GridWidth, file.GridHeight) == (0, 0), what);
    }

    static TerrainFile Load(byte[]? bytes)
    {
        var file = new TerrainFile();
        file.Load(bytes);
        return file;
    }
}
