/*
 * Checks how files are read from and written to the client's storage, with the package as the
 * fallback for whatever is not stored there. Each test builds its own world, puts files in one or
 * both places and looks at the text that wins. A failed write has to leave the earlier file as it
 * was.
 */
namespace Kelmo.Tests;

public sealed class FileHelperTests : IDisposable
{
    readonly ResourceWorld world = new();

    public void Dispose() => world.Dispose();

    static string At(string path) => ClientPaths.PersistentPath(path);

    [Fact]
    public void Persistent_copies_win_and_package_files_can_be_copied_out()
    {
        world.Ship("/res/a.txt", "package"u8.ToArray());
        Assert.Equal(("package", ""), (FileHelper.ReadText("res/a.txt"), FileHelper.ReadText("none")));
        Assert.Null(FileHelper.ReadBytes("../a"));
        Assert.True(FileHelper.CopyToPersistent("/res/a.txt"));
        Assert.True(FileHelper.WriteTextRelative("res/a.txt", "own"));
        // Without force an existing copy counts as success and keeps its text "own". With force
        // the package's text replaces it.
        Assert.True(FileHelper.ReleaseFile("/res/a.txt", force: false));
        Assert.Equal(("own", "package"), (FileHelper.ReadText("/res/a.txt"), FileHelper.ReadPackageText("\\res\\a.txt")));
        Assert.True(FileHelper.ReleaseFile("/res/a.txt", force: true));
        Assert.Equal("package", FileHelper.ReadText("/res/a.txt"));
        Assert.False(FileHelper.CopyToPersistent("/none") || FileHelper.ReleaseFile("/none", force: true));
        Assert.False(FileHelper.WriteTextRelative("/../x", ""));
    }

    [Fact]
    public void What_cannot_be_written_whole_leaves_the_old_file()
    {
        FileHelper.WriteTextAt(At("/a/b/old"), "old");
        FileHelper.WriteTextAt(At("/part"), "new");
        Assert.False(FileHelper.JoinParts(At("/a/b/old"), new([At("/part"), At("/missing")]), overwrite: true));
        Assert.False(FileHelper.JoinParts(At("/a/b/old"), new([At("/part")]), overwrite: false));
        Assert.False(FileHelper.CopyFile(At("/part"), At("/a/b/old"), overwrite: false));
        Assert.False(FileHelper.CopyFile(At("/missing"), At("/a/b/old"), overwrite: true));
        // /part is a file, so no folder of that name can be made for the target.
        Assert.False(FileHelper.WriteBytes([], At("/part/inside/a/file")));
        // An open staged file keeps other writers away from its target. Left without Finish, it
        // changes nothing and leaves no extra file in the folder.
        using (var writing = new StagedFile(At("/a/b/old")))
            Assert.False(FileHelper.WriteTextAt(At("/a/b/old"), "second writer"));
        Assert.Equal(["old"], Directory.GetFiles(At("/a/b")).Select(Path.GetFileName));
        Assert.Equal("old", world.Stored("/a/b/old"));
        using (var writing = new StagedFile(At("/a/b/old")))
        {
            // Finish puts the new content in place at once, here an empty one, before the staged
            // file is disposed.
            writing.Finish();
            Assert.Equal("", world.Stored("/a/b/old"));
        }

        Assert.True(FileHelper.JoinParts(At("/a/b/old"), new([At("/part"), At("/part")]), overwrite: true));
        Assert.True(FileHelper.CopyFile(At("/a/b/old"), At("/copy"), overwrite: true));
        Assert.Equal("newnew", world.Stored("/copy"));
    }

    /// <summary>Scripts write into the same storage. Whatever they leave there, the game must start again.</summary>
    [Theory]
    [InlineData("res", false)]
    [InlineData("res/script", false)]
    [InlineData("res/script/a.pack", true)]
    [InlineData("res/script/a.pack.part", true)]
    public void Nothing_keeps_the_clients_own_files_from_their_place(string taken, bool byFolder)
    {
        FileHelper.DeleteFolder(At("res"));
        // With byFolder, a file inside makes the taken name itself a folder. Otherwise a plain
        // file stands there, which for "res" blocks the whole path below it.
        FileHelper.WriteTextAt(At(byFolder ? taken + "/inside" : taken), "in the way");
        Assert.True(FileHelper.WriteTextRelative("res/script/a.pack", "scripts"));
        Assert.Equal("scripts", world.Stored("/res/script/a.pack"));
    }

    [Fact]
    public void A_stored_file_of_absurd_length_gives_way_to_the_packages()
    {
        world.Ship("/res/a.txt", "package"u8.ToArray());
        FileHelper.EnsureDirectory(At("res/a.txt"));
        // The length is below the int limit of 2,147,483,647, so a check for that limit alone
        // would not catch it. Reading has to fall back to the package rather than fail.
        using (var file = File.Create(At("res/a.txt")))
            file.SetLength(1_900_000_000);
        Assert.Equal("package", FileHelper.ReadText("res/a.txt"));
    }
}
