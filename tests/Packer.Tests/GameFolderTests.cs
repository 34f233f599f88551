/*
 * Gives each test a temporary folder of its own, with the game in "game" and the packed result in
 * "out", and deletes it afterwards. Derived tests add files with Write or Place, call Pack, and
 * look at the result through InPackage or OnServer.
 */
namespace Kelmo.Packer.Tests;

/// <summary>Tests that write a small game and pack it.</summary>
public abstract class GameFolderTests : IDisposable
{
    /// <summary>
    /// Set before the constructor body runs, which already writes the first script below it.
    /// </summary>
    readonly string root = Directory.CreateTempSubdirectory("packer").FullName;

    protected GameFolderTests() => Write("scripts/main.lua", "print 'hello'");

    protected string Game => Path.Combine(root, "game");

    protected string Output => Path.Combine(root, "out");

    public void Dispose()
    {
        Directory.Delete(root, recursive: true);
        GC.SuppressFinalize(this);
    }

    private protected PackReport Pack(PackOptions? options = null, TimeProvider? clock = null, string? output = null)
    {
        // The sources have two roots, the Defaults folder beside the test program and the game
        // itself.
        var folder = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), Game);
        return new GamePacker(folder, output ?? Output, options ?? new PackOptions(), clock).Pack();
    }

    protected void Write(string path, string text) => File.WriteAllText(Place(path), text);

    /// <summary>
    /// Makes the folders but not the file, so that callers can write bytes as well as text.
    /// </summary>
    protected string Place(string path)
    {
        var file = Path.Combine(Game, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    /// <summary>
    /// Looks below Output, also when Pack was given another folder.
    /// </summary>
    protected string InPackage(string path) => Path.Combine(Output, "package", path);

    protected string OnServer(string path) => Path.Combine(Output, "server", path);
}
