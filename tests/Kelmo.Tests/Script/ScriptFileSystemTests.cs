/*
 * Checks how script archives are unpacked into packs, opened and served to Lua, and how damage to
 * either is met. Ship puts an archive into the resource world, Load reads the manifest and runs
 * the reload to its end, and Start adds the Lua side around it. The file system is a singleton
 * that the constructor releases, so a test begins with no open packs. Calling Load again repeats
 * the reload in the same session, while world.Restart before it stands for a new start of the
 * client.
 */
using System.Text;
using Kelmo.Packer;

namespace Kelmo.Tests;

public sealed class ScriptFileSystemTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly ScriptHost host = new();

    /// <summary>
    /// All archives are shipped empty first, so a test only has to ship those whose content
    /// matters.
    /// </summary>
    public ScriptFileSystemTests()
    {
        ScriptFileSystem.ReleaseInstance();
        foreach (var name in PackageLayout.ScriptArchives)
            Ship(name);
    }

    static ScriptFileSystem Files => ScriptFileSystem.Current;

    public void Dispose()
    {
        host.State.Dispose();
        world.Dispose();
    }

    [Fact]
    public void A_packed_game_starts()
    {
        using var game = new PackedGame();
        game.Write("scripts/main.lua", "Game = { bag = require 'ui.bag', place = require 'other.place' }");
        game.Write("scripts/ui/bag.lua", "return 'bag'");
        game.Write("scripts/other/place.lua", "return 'place'");
        game.Install(world, new PackOptions(TextKey: 1, BundleKey: 2, IsRemapped: true));
        Start();
        host.DoFileOnce("main.lua");
        Assert.Equal("bagplace", host.RunScript<string>("return Game.bag .. Game.place"));
    }

    [Fact]
    public void The_main_script_starts_and_finds_its_modules_in_all_packs()
    {
        // main.lua reads the old Game before replacing it, and bag.lua counts its own runs in a
        // global. Both numbers show whether the state survived and whether modules ran again.
        Ship("base", ("main.lua", "Game = { runs = (Game and Game.runs or 0) + 1, bag = require 'ui.bag' }"));
        Ship("ui", ("/ui/bag.lua", "loads = (loads or 0) + 1 return require('world.place') .. loads"));
        Ship("world", ("world/place.lua", "return 'glade'"));
        Start();
        host.DoFileOnce("main.lua");
        Assert.Equal("glade1", host.RunScript<string>("return Game.bag"));
        Assert.Equal("/ui/bag.lua", host.RunScript<string>("return ClientUtil.LuaFileExists('ui/bag')"));
        // Names are matched with their case, so the capital B finds nothing.
        Assert.Equal("", host.RunScript<string>("return ClientUtil.LuaFileExists('ui/Bag.lua')"));
        Assert.Equal("3", host.RunScript<string>("return Int64BitOps.Or('1', '2')"));

        // A soft restart keeps the state: the new scripts run from an empty table of modules.
        Ship("world", 2, ("world/place.lua", "return 'village'"));
        world.Restart();
        Load();
        Files.StartLua();
        host.ReloadScripts();
        // The new text 'village' is followed by 2 for the second run of bag.lua and 2 for the
        // second run of main.lua.
        Assert.Equal("village22", host.RunScript<string>("return Game.bag .. Game.runs"));
    }

    [Fact]
    public void A_damaged_or_missing_pack_is_unpacked_again()
    {
        Ship("base", ("main.lua", "return 1"));
        Load();
        var pack = ClientPaths.PersistentPath(PackageLayout.ScriptArchive("base") + ".pack");
        var whole = File.ReadAllBytes(pack);
        Load();
        // Only the last byte changes, so the length and the directory still fit and the damage
        // lies in the content alone.
        File.WriteAllBytes(pack, [.. whole[..^1], (byte)'2']);
        Load();
        Assert.Equal(whole, File.ReadAllBytes(pack));

        // Nobody can read this one, as on a bad sector.
        File.Delete(pack);
        // The link can be opened, but reading from its start fails. This relies on Linux.
        File.CreateSymbolicLink(pack, "/proc/self/mem");
        Load();
        Assert.Equal(whole, File.ReadAllBytes(pack));
        File.Delete(pack);
        Load();
        Assert.Equal("return 1", Encoding.ASCII.GetString(Files.ReadFile("main.lua")!));
        Assert.Equal((PackageLayout.ScriptArchives.Count, false), (Files.OpenPackCount, Files.HasLoadFailures));
    }

    [Fact]
    public void A_pack_that_fails_is_told_and_leaves_the_earlier_ones()
    {
        Ship("base", ("main.lua", "1"));
        // main.lua is already in the base pack, which makes the whole core pack fail: a.lua is
        // missing as well, and so is b.lua from the data pack, while base stays open.
        Ship("core", ("a.lua", "2"), ("main.lua", "3"));
        Ship("data", ("b.lua", "4"));
        Load();
        Assert.True(Files.HasLoadFailures);
        Assert.Equal([true, false, false], new[] { "main.lua", "a.lua", "b.lua" }.Select(Files.Exists));
        Ship("core", 2, ("a.lua", "2"));
        world.Restart();
        Load();
        Assert.Equal((true, false), (Files.Exists("b.lua"), Files.HasLoadFailures));
    }

    [Fact]
    public void An_archive_that_is_damaged_but_can_be_unpacked_is_the_last_resort_of_each_start()
    {
        Ship("base", ("main.lua", "return 1"));
        var archive = PackageLayout.ScriptArchive("base");
        // The replaced script is as long as the shipped one and the archive itself can be
        // unpacked, so only its checksum gives it away.
        File.WriteAllBytes(ClientPaths.StreamingAssetsPath(archive), ScriptPacks.Archive([("main.lua", "return :")]));
        // The second round shows that the permission to use the damaged archive ends with the
        // restart: the first load fails again.
        for (var start = 1; start <= 2; start++)
        {
            Load();
            Assert.True(Files.HasLoadFailures);

            // The server does not have it either.
            world.Index.PutUpWithDamaged("/" + archive, world.Index.FindPackageEntry(archive)!.Value.Md5);
            Load();
            Assert.False(Files.HasLoadFailures);
            world.Restart();
        }
    }

    [Fact]
    public void A_fetched_archive_that_is_damaged_is_not_unpacked()
    {
        var archive = "/" + PackageLayout.ScriptArchive("base");
        world.Serve(archive, ScriptPacks.Archive([("main.lua", "return 1")]), version: 2);
        world.Fetch(archive);
        // The file is overwritten after the fetch has recorded it. The load must fail and drop
        // that record, so that the archive no longer counts as downloaded.
        ResourceWorld.Put(ClientPaths.PersistentPath(archive), ScriptPacks.Archive([("main.lua", "return :")]));
        Load();
        Assert.True(Files.HasLoadFailures);
        Assert.Null(world.Index.FindDownloadedEntry(archive));
    }

    /// <summary>
    /// The offsets fit a pack whose first name is a.lua: file count at 8, directory size at 12,
    /// name length at 16, five bytes of name from 20, data offset at 25 and size at 29, low byte
    /// first. Changing the names or their order in the test moves these places. The last two cases
    /// ignore the given pack and build their own.
    /// </summary>
    public static TheoryData<string, Func<byte[], byte[]>> BadPacks => new()
    {
        { "empty", _ => [] },
        { "no pack", pack => [0, .. pack[1..]] },
        { "another version", pack => [.. pack[..4], 2, .. pack[5..]] },
        { "more files than names", pack => [.. pack[..8], 3, .. pack[9..]] },
        { "billions of files", pack => [.. pack[..8], 255, 255, 255, 255, .. pack[12..]] },
        { "a directory beyond the end", pack => [.. pack[..12], 255, 255, 255, 255, .. pack[16..]] },
        { "a name without letters", pack => [.. pack[..16], 0, .. pack[17..]] },
        { "a name beyond the directory", pack => [.. pack[..16], 255, .. pack[17..]] },
        { "a name of negative length", pack => [.. pack[..16], 255, 255, 255, 255, .. pack[20..]] },
        { "data beyond the end", pack => pack[..^1] },
        { "an offset beyond the end", pack => [.. pack[..25], 255, 255, 255, 255, .. pack[29..]] },
        { "a file of 4 GB", pack => [.. pack[..29], 255, 255, 255, 255, .. pack[33..]] },
        { "a name twice", _ => ScriptPacks.Pack(("a.lua", "1"), ("/a.lua", "2")) },
        { "a known name", _ => ScriptPacks.Pack(("b.lua", "1"), ("known.lua", "2")) },
    };

    [Theory]
    [MemberData(nameof(BadPacks))]
    public void Packs_that_are_not_whole_are_refused_as_a_whole(string what, Func<byte[], byte[]> damage)
    {
        // A good pack is opened first, to show that a refused one neither disturbs it nor adds any
        // of its own names.
        ResourceWorld.Put(ClientPaths.PersistentPath("known"), ScriptPacks.Pack(("known.lua", "known")));
        Assert.True(Files.OpenPack("known"));
        ResourceWorld.Put(ClientPaths.PersistentPath("bad"), damage(ScriptPacks.Pack(("a.lua", "text"), ("b.lua", "text"))));
        Assert.False(Files.OpenPack("bad"), what);
        Assert.False(Files.Exists("a.lua") || Files.Exists("b.lua"));
        Assert.Equal("known"u8, Files.ReadFile("/known.lua")!);
        Assert.Equal(1, Files.OpenPackCount);
    }

    [Fact]
    public void Names_count_as_they_are_written()
    {
        // An empty file is found and read as no bytes, unlike a missing one, which gives null. It
        // may also share its name with a directory.
        var pack = ScriptPacks.Pack(("包.lua", "1"), ("袋.lua", "2"), ("a", ""), ("a/b.lua", "3"));
        ResourceWorld.Put(ClientPaths.PersistentPath("pack"), pack);
        Assert.True(Files.OpenPack("pack"));
        Assert.Equal("2"u8, Files.ReadFile("袋.lua")!);
        Assert.Equal("3"u8, Files.ReadFile("/a/b.lua")!);
        Assert.Empty(Files.ReadFile("a")!);
        Assert.Null(Files.ReadFile("A/b.lua"));
        // Just one leading slash is dropped, so two do not match.
        Assert.Null(Files.ReadFile("//a/b.lua"));
    }

    void Ship(string name, params (string, string)[] scripts) => Ship(name, 1, scripts);

    void Ship(string name, int version, params (string, string)[] scripts) =>
        world.Ship("/" + PackageLayout.ScriptArchive(name), ScriptPacks.Archive(scripts), version);

    /// <summary>
    /// The hooks are installed before the packs load, and Lua starts only when they are open.
    /// </summary>
    void Start()
    {
        Files.InstallLuaHooks();
        Load();
        Files.StartLua();
        Files.InitLuaDelegates();
    }

    void Load()
    {
        world.Index.LoadPackageManifest();
        // Reload does its work step by step, so it must be drained. A step that yields something
        // other than null would ask for a wait that this loop does not do.
        for (var steps = Files.Reload(); steps.MoveNext();)
            Assert.Null(steps.Current);
    }
}
