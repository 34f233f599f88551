/*
 * Packs small game folders and reads the output back with the engine's own readers, such as
 * Bundle, Resources and the Lua machine. A test writes sources below the game folder, calls Pack,
 * and then looks at the package, the server folder, the warnings or the number of things made.
 * Pack calls within one test work on the same folders, so the order of writing, packing and
 * deleting is part of what is tested. Mistakes that stop the packer arrive as exceptions, while
 * lesser ones arrive as warnings. The helpers at the end decode manifests and script archives for
 * the tests above them.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Packer.Tests;

/// <summary>
/// xUnit runs the classes of one collection one after another. That is needed because a test here
/// sets the static ApplicationHost.Folders, which a class running at the same time would see too.
/// </summary>
[Collection("Runtime")]
public sealed class PackingTests : GameFolderTests
{
    /// <summary>
    /// The test writes no script itself: main.lua, read back further down, is already in the game
    /// folder when it starts.
    /// </summary>
    [Fact]
    public void A_folder_with_one_script_packs()
    {
        // Files that are no game content: a folder and a file whose names begin with a dot, and a
        // README among the models. They must be passed over without a warning, whereas an unknown
        // kind such as tree.fbx stops the packer.
        Write(".git/HEAD", "main");
        Write("texture/.thumbs", "");
        Write("prop/README.md", "From a friend");
        Assert.Empty(Pack().Warnings);
        Assert.False(File.Exists(InPackage("res/.git/HEAD")));
        // The path is also the assertion's message, so a failure names the file that is missing.
        foreach (var path in (string[])[PackageLayout.Settings, PackageLayout.Switches, PackageLayout.AppVersion,
            PackageLayout.ResVersion,
            PackageLayout.PackageManifest, PackageLayout.ServerManifest, PackageLayout.LoadingText,
                PackageLayout.EffectDependencies,
            PackageLayout.EffectExtras, PackageLayout.Bundle("manifest"), PackageLayout.Bundle("ui/loading"),
                PackageLayout.Bundle("ui/font/default"),
            PackageLayout.Bundle("shaders"), PackageLayout.Bundle("common")])
            Assert.True(File.Exists(InPackage(path)), path);
        Assert.All(PackageLayout.ScriptArchives,
            name => Assert.True(File.Exists(InPackage(PackageLayout.ScriptArchive(name)))));
        Assert.Equal("print 'hello'", Scripts("base")["main.lua"]);
        // An archive without scripts is still written and readable, with a count of zero.
        Assert.Empty(Scripts("ui"));
    }

    /// <summary>
    /// The game's tables are laid over switches that the packer brings along, member by member. The
    /// debug file gets the contents of switches.lua as well and then its own changes.
    /// </summary>
    [Fact]
    public void A_game_names_only_the_switches_that_it_wants_otherwise()
    {
        Write("switches.lua", """
            Switches = { ResourceIndexManager = { MaxDownloads = 7 }, Mine = { words = 'a "b"', On = true } }
            """);
        Write("switches_debug.lua", "Switches = { ClientLog = { LogEnabled = 0 } }");
        Pack();
        using var lua = new LuaVmState();
        // VerifyMd5 is set by neither file, so its 1 shows that naming one member of
        // ResourceIndexManager leaves the others in place. LogEnabled is 1 here and 0 in the debug
        // file, which alone takes in switches_debug.lua.
        Assert.Equal("7 1 1 a \"b\" true", Read(PackageLayout.Switches));
        Assert.Equal("7 1 0 a \"b\" true", Read(PackageLayout.DebugSwitches));

        // Runs the packed text and the query as one chunk, so the file has to set the global
        // Switches and can't end in a return of its own. The boolean goes through tostring because
        // table.concat takes only strings and numbers.
        string? Read(string path) => lua.DoString<string>(File.ReadAllText(InPackage(path)) + """
            local index, mine = Switches.ResourceIndexManager, Switches.Mine
            return table.concat({
              index.MaxDownloads, index.VerifyMd5, Switches.ClientLog.LogEnabled, mine.words, tostring(mine.On)
            }, ' ')
            """);
    }

    /// <summary>
    /// Only a first folder that has an archive of its own counts. The folder other has none and
    /// falls to base, and so does ui.lua, which is a file beside the folder ui and not in it. Names
    /// keep their folder within the archive.
    /// </summary>
    [Fact]
    public void Scripts_lie_in_the_archive_that_their_first_folder_names()
    {
        Write("scripts/ui/bag.lua", "1");
        Write("scripts/other/thing.lua", "2");
        Write("scripts/ui.lua", "3");
        Pack();
        Assert.Equal(["ui/bag.lua"], Scripts("ui").Keys);
        // Sorted, because the order within the archive is no part of the promise.
        Assert.Equal(["main.lua", "other/thing.lua", "ui.lua"], Scripts("base").Keys.Order());
    }

    /// <summary>
    /// Packs the same game three times: plain, then masked and renamed, then with bundles that
    /// start at an offset. The bytes of the first run are the measure for the second.
    /// </summary>
    [Fact]
    public void Masked_packages_hold_the_same_as_plain_ones()
    {
        Write("ui/view/bag/bag.json", """{ "name": "bag", "children": [{ "name": "icon" }] }""");
        Write("loading_text.lua", "LoadingText = { wait = 'please' }");
        var name = PackageLayout.Bundle("ui/view/bag/bag");
        Pack();
        // Has to be read before the next Pack, which leaves no file under this name.
        var plain = File.ReadAllBytes(InPackage(name));
        Assert.Equal(plain, File.ReadAllBytes(Path.Combine(Output, "server", name)));
        // The asset was written as bag, so finding it as BAG shows that letter case doesn't
        // matter.
        Assert.NotNull(Bundle.Open(plain)!.Load<SceneObject>("BAG"));
        // Manifest keys are package paths with a slash in front, and the sum is written in
        // lower-case hex.
        var md5 = Manifest(PackageLayout.PackageManifest)["/" + name]!["md5"]!.GetValue<string>();
        Assert.Equal(Convert.ToHexStringLower(MD5.HashData(plain)), md5);

        const uint TextKey = 0x01020304, BundleKey = 0x0A0B0C0D;
        Pack(new PackOptions(TextKey, BundleKey, 0, IsRemapped: true));
        var config = File.ReadAllBytes(InPackage(PackageLayout.DecodingConfig));
        // The config carries the other two keys, so it is masked with a fixed one that a reader
        // can have beforehand. Masking a second time with the same key takes the mask off again,
        // which the checks below rely on too.
        BlockScrambler.MaskInPlace(config, FixedKeys.PackageText);
        var members = JsonNode.Parse(config)!;
        // Keys are stored as decimal text: 0x0A0B0C0D is found as "168496141".
        Assert.Equal(BundleKey.ToString(), (string)members[PackageLayout.DecodingBundleKey]!);
        Assert.Equal(TextKey.ToString(), (string)members[PackageLayout.DecodingTextKey]!);
        // With remapping, the config also leads from a bundle's usual path to the one it is stored
        // under. The first character of that value is cut off to get a path relative to the
        // package.
        var masked = File.ReadAllBytes(InPackage(((string)members["/" + name]!)[1..]));
        Assert.False(File.Exists(InPackage(name)));
        // Open answers null for bytes that it can't take for a bundle. It does not throw.
        Assert.Null(Bundle.Open(masked));
        BlockScrambler.MaskInPlace(masked, BundleKey);
        Assert.Equal(plain, masked);
        // Text files keep their names even in a remapped package, and are masked with the text key
        // instead of the bundle key.
        var text = File.ReadAllBytes(InPackage(PackageLayout.LoadingText));
        BlockScrambler.MaskInPlace(text, TextKey);
        Assert.Equal("LoadingText = { wait = 'please' }", Encoding.UTF8.GetString(text));

        // With a bundle key of 0 the bundles are not masked, only moved: the same file opens once
        // the reader is told to start 100 bytes in. Without IsRemapped it is back under its usual
        // name.
        Pack(new PackOptions(TextKey, 0, Offset: 100));
        Assert.Null(Bundle.Open(InPackage(name)));
        Assert.Equal(["bag"], Bundle.Open(InPackage(name), 100)!.AssetNames);
    }

    [Fact]
    public void Scripts_find_the_folder_of_their_own_resources_in_any_package()
    {
        Write("resources/texts/rules.txt", "no running");
        Write("material/red.json", """{ "shader": "Unlit" }""");
        Pack();
        // The first Pack serves only to make a real bundle, which now becomes a source file of the
        // game. The second one therefore has to take a finished bundle along as a resource.
        File.Copy(InPackage(PackageLayout.Bundle("common")), Place("resources/looks.ab"));
        Pack(new PackOptions(TextKey: 1, BundleKey: 2, 0, IsRemapped: true));
        // Resources looks below this folder, so it is set only after the masked package is
        // complete. The loads that follow have to undo both renaming and masking by themselves.
        ApplicationHost.Folders = new Folders { Data = InPackage("") };
        Assert.Equal("no running", Resources.Load("texts/rules.txt")?.ToString());
        // The bundle is asked for without its .ab ending, while the text file above is named in
        // full.
        Assert.Contains("red", Resources.LoadAll("looks", typeof(Material)).Cast<Material>().Select(static found => found.Name));
    }

    /// <summary>
    /// Follows two bundles through five runs: unchanged, one changed, output lost, and finally one
    /// source and one output file deleted.
    /// </summary>
    [Fact]
    public void Only_what_changed_is_packed_again_and_gets_a_new_version()
    {
        Write("ui/view/bag/bag.json", """{ "name": "bag" }""");
        Write("ui/view/bag/chat.json", """{ "name": "chat" }""");
        var bag = "/" + PackageLayout.Bundle("ui/view/bag/bag");
        var chat = "/" + PackageLayout.Bundle("ui/view/bag/chat");
        Pack();
        var first = VersionOf(bag);
        // Made counts what a run had to build, so a second run over unchanged sources gives 0.
        Assert.Equal(0, Pack().Made);
        Write("ui/view/bag/bag.json", """{ "name": "bag", "tag": "new" }""");
        Assert.Equal(1, Pack().Made);
        var second = VersionOf(bag);
        Assert.True(second > first);
        // The neighbour in the same folder keeps its version, as versions belong to single
        // bundles.
        Assert.Equal(first, VersionOf(chat));

        // What was packed before is not forgotten with the folder.
        Directory.Delete(Output, recursive: true);
        // The manifest went with the folder, yet the version must still rise above the last one
        // given out, or it would stand for two different packings. The clock set ahead lets ten
        // seconds pass for the packer without any waiting.
        Pack(clock: new OtherClock(TimeSpan.FromSeconds(10)));
        Assert.True(VersionOf(bag) > second);

        File.Delete(Path.Combine(Game, "ui/view/bag/chat.json"));
        File.Delete(InPackage(bag[1..]));
        // Only the lost bag is built again. Taking away chat, whose source is gone, does not count
        // as something made.
        Assert.Equal(1, Pack().Made);
        Assert.True(File.Exists(InPackage(bag[1..])));
        Assert.False(File.Exists(InPackage(chat[1..])));
    }

    /// <summary>
    /// Both bundles are listed as downloads, but common is opened by the client at the start and so
    /// stays in the package. Only scene/far moves to the server.
    /// </summary>
    [Fact]
    public void Downloads_are_on_the_server_only_but_for_what_the_client_opens_first()
    {
        Write("scene/far.json", "{}");
        Write("game.json", """{ "appVersion": 7, "downloads": ["scene/far", "common"] }""");
        Pack();
        Assert.True(File.Exists(InPackage(PackageLayout.Bundle("common"))));
        var name = PackageLayout.Bundle("scene/far");
        Assert.False(File.Exists(InPackage(name)));
        Assert.True(File.Exists(Path.Combine(Output, "server", name)));
        // The package manifest leaves the bundle out, since the package doesn't hold it. The
        // server manifest, of which the package has a copy, is where the client learns of it.
        Assert.Null(Manifest(PackageLayout.PackageManifest)["/" + name]);
        Assert.Equal(100, (int)Manifest(PackageLayout.ServerManifest)["/" + name]!["priority"]!);
        Assert.Equal("7_0", File.ReadAllText(InPackage(PackageLayout.AppVersion)));
        using var zip = ZipFile.OpenRead(Path.Combine(Output, "server", PackageLayout.ServerManifestArchive));
        using var reader = new StreamReader(Assert.Single(zip.Entries).Open());
        // The zipped manifest on the server must be the same text as the copy in the package.
        Assert.Equal(File.ReadAllText(InPackage(PackageLayout.ServerManifest)), reader.ReadToEnd());
    }

    /// <summary>
    /// A player of release 1 lacks two kinds of files: new ones, and those that were downloads then
    /// and belong to the package now. The bundle scene/far is of the second kind, as its content
    /// never changes between the two runs.
    /// </summary>
    [Fact]
    public void Update_archives_hold_what_players_of_the_release_before_lack_whatever_the_clock_says()
    {
        Write("scene/far.json", "{}");
        Write("game.json", """{ "appVersion": 1, "downloads": ["scene/far"] }""");
        Pack();
        // Leaving out downloads brings scene/far into the package of release 2.
        Write("game.json", """{ "appVersion": 2 }""");
        Write("world.json", "{}");
        string[] news = [.. Enumerable.Range(0, 10).Select(static i => $"image/{i}.txt")];
        Array.ForEach(news, path => Write(path, path));
        // Release 2 is packed a year before release 1 by this clock. A choice made by comparing
        // times would find nothing new.
        Pack(clock: new OtherClock(TimeSpan.FromDays(-365)));
        using var archive = ZipFile.OpenRead(Path.Combine(Output, "server", PackageLayout.UpdateFolder(1), "0.zip"));
        // Assert.Subset takes the larger set first: the archive must hold at least these eleven
        // files and may hold more.
        Assert.Subset(
            archive.Entries.Select(static entry => entry.FullName).ToHashSet(),
            news.Select(static path => "res/" + path).Append(PackageLayout.Bundle("scene/far")).ToHashSet());
    }

    /// <summary>
    /// Each row gives a file, its text and a part of the expected message. The number in brackets
    /// is the line of the mistake, counted from 1: in the first row "tag" lacks its colon on the
    /// third line, hence bad.json(3). Files that can't be read at all, such as a broken picture,
    /// are named without a line.
    /// </summary>
    [Theory]
    [InlineData("ui/view/a/bad.json", "{\n  \"name\": \"x\",\n  \"tag\" 5\n}", "bad.json(3)")]
    [InlineData("ui/view/a/bad.json", "{\n  \"colour\": 1\n}", "bad.json(2): an object has no \"colour\"")]
    [InlineData("ui/view/a/bad.json",
        "{ \"components\": [\n { \"type\": \"Image\",\n \"Sprite\": \"@ui/atlas/none.png\" }] }",
        "bad.json(3): there is no file")]
    [InlineData("ui/view/a/bad.json", "{ \"components\": [\n { \"type\": \"Image\", \"Target\": \"@:Missing\" }] }",
        "bad.json(2): ")]
    [InlineData("effect/bad.json", "{ \"mesh\": \"@PROP/shadow.glb\" }",
        "bad.json(1): there is no model file PROP/shadow.glb, only prop/shadow.glb")]
    [InlineData("effect/bad.json", "{ \"mesh\": \"@prop/shadow.glb#crown\" }",
        "bad.json(1): prop/shadow.glb has no mesh crown, only shadow")]
    [InlineData("material/red.json", "\n", "red.json: the file is empty")]
    [InlineData("ui/view/a/bad.json", "{ \"position\": [1, 2] }", "bad.json(1): \"position\": expected 3 numbers")]
    [InlineData("ui/view/a/bad.json", "{ \"scale\": [1, 2,\n true] }", "bad.json(2): \"scale\": expected a number")]
    [InlineData("scene/hill.map.txt", "..#\n.#\n", "hill.map.txt(2): the row has 2 cells")]
    [InlineData("scene/hill.map.txt", "..#\n.?#\n", "hill.map.txt(2): '?'")]
    [InlineData("prop/house.glb", "no model", "house.glb: no glTF")]
    [InlineData("texture/sky.png", "no picture", "sky.png: no picture that can be read; save it as PNG or JPEG")]
    [InlineData("material/red.json", "{ \"values\": {} }", "red.json(1): a material needs a \"shader\"")]
    [InlineData("material/red.json", "{ \"shader\": \"Unlit\",\n \"values\": { \"_Color\": \"red\" } }",
        "red.json(2): \"_Color\": expected a number")]
    [InlineData("shader/a.shader", "[shader A]\n[pass 0]\ncull = sideways", "a.shader: with what it includes, line 3")]
    [InlineData("sound/horn.ogg", "no sound", "horn.ogg: this is neither a wave file nor an Ogg file; save it as Ogg Vorbis")]
    [InlineData("prop/tree.fbx", "", "tree.fbx: nobody knows what to make of this file: models are .glb, pictures .png or .jpg")]
    [InlineData("ui/font/thin.ttf", "no font", "thin.ttf: ")]
    [InlineData("ui/atlas/a/a.png.json", "{ \"boarder\": [1, 1, 1, 1] }", "a.png.json(1): a picture has no \"boarder\"")]
    [InlineData("effect/a.b.clip.json", "{ \"Curves\": [\n{ \"Pat\": \"x\" }] }",
        "clip.json(2): an entry of Curves has no \"Pat\"")]
    [InlineData("game.json", "{\n\"appVersion\": \"one\" }", "game.json(2)")]
    [InlineData("switches.lua", "Switches = {\n1 2 }", "switches.lua(2): ")]
    [InlineData("switches.lua", "Switch = {}", "switches.lua: there is no table Switches")]
    [InlineData("game.json", "{ \"downloads\": [\"scene/fra\"] }", "there is no bundle scene/fra")]
    public void A_mistake_is_reported_with_file_and_line(string path, string text, string expected)
    {
        // Gives the row about a.png.json a picture to belong to; the settings of a picture lie
        // beside it under its name with .json added.
        File.Copy(Path.Combine(AppContext.BaseDirectory, "Defaults/texture/shadow.png"), Place("ui/atlas/a/a.png"));
        Write(path, text);
        // Several mistakes come bundled in an AggregateException, and Assert.Single then also
        // makes sure that one slip isn't reported twice. If Pack throws nothing, the exception is
        // null and reading its message fails the test.
        var message = Record.Exception(() => Pack()) switch
        {
            AggregateException several => Assert.Single(several.InnerExceptions).Message,
            var single => single!.Message,
        };
        Assert.Contains(expected, message, StringComparison.Ordinal);
    }

    /// <summary>
    /// Unlike the mistakes above, these let Pack finish and only add a warning. Where a similar
    /// name exists the warning offers it, even from another table: enable_gui under StatManager
    /// leads to StatHelper.enable_gui.
    /// </summary>
    [Theory]
    [InlineData("effect/a.json", "{ \"components\": [{ \"type\": \"Lihgt\" }] }", "no component is called Lihgt")]
    [InlineData("effect/b.json", "{ \"components\": [{ \"type\": \"Light\", \"Range\": 4,\n\"Color\": \"#FFFFFF\" }] }",
        "b.json(2): Light has no field Color, only Enabled, Kind, Colour, Intensity, Range")]
    [InlineData("effect/c.json", "{ \"components\": [{ \"type\": \"Light\", \"Kind\": \"Sun\" }] }",
        "c.json(1): Light.Kind: LightKind has no value \"Sun\"")]
    [InlineData("effect/m.json", "{ \"mesh\": \"@prop/shadow.glb\",\n\"material\": \"@texture/shadow.png\" }",
        "m.json(2): @texture/shadow.png is no material")]
    [InlineData("effect/d.json", "{ \"layer\": \"Ground\" }", "d.json(1): no layer is called Ground")]
    [InlineData("ui/view/a/e.json", "{ \"label\": { \"Size\": 12 } }", "e.json(1): UILib.Text has no field Size")]
    [InlineData("ui/view/a/h.json", "{ \"label\": {\n\"font\": \"thick\" } }", "h.json(2): there is no font ui/font/thick.ttf")]
    [InlineData("ui/view/a/f.json",
        "{ \"components\": [{ \"type\": \"UILib.Button\",\n\"Colours\": { \"FadeSeconds\": 1 } }] }",
        "f.json(2): UILib.Button.Colours: there is no FadeSeconds, only Normal, Highlighted")]
    [InlineData("ui/view/a/g.json", "{ \"sprite\": \"a/edged\", \"components\": [{ \"type\": \"UILib.ImageMirror\" }] }",
        "g.json(1): UILib.ImageMirror leaves pictures with borders alone")]
    [InlineData("material/f.json", "{ \"shader\": \"Unlit\", \"values\": { \"_Colour\": 1 } }",
        "f.json(1): the shader Unlit knows no _Colour")]
    [InlineData("material/g.json", "{ \"shader\": \"Scene/Prop\", \"values\": { \"_Colour\": 1 } }",
        "g.json(1): the shader Scene/Prop knows no _Colour")]
    [InlineData("material/h.json", "{ \"shader\": \"Unlit\", \"values\": {\n\"_Texture\": \"@material/h.json\" } }",
        "h.json(2): _Texture: material/h.json is no texture")]
    [InlineData("material/i.json", "{ \"shader\": \"Scene/Prop\", \"keywords\": [\"PAINTED\",\n\"SOFT\"] }",
        "i.json(2): the shader Scene/Prop has no keyword SOFT")]
    [InlineData("effect/i.json", "{ \"components\": [\n{ \"type\": \"ParticleSystem\" }] }",
        "i.json(2): nobody sees particles without a ParticleRenderer")]
    [InlineData("effect/h.json", "{ \"components\": [{ \"type\": \"AudioSource\",\n\"Clip\": \"@texture/shadow.png\" }] }",
        "h.json(2): AudioSource.Clip: texture/shadow.png is no AudioClip")]
    [InlineData("scene/h.json",
        "{ \"layer\": \"LayerGround\", \"components\": [{ \"type\": \"MeshCollider\", \"Mesh\": \"texture/shadow.png\" }] }",
        "h.json(1): MeshCollider.Mesh: a file is named with an @: \"@texture/shadow.png\"")]
    [InlineData("scene/i.json", "{ \"layer\": \"LayerGround\", \"scale\": 2000, \"components\": [{ \"type\": \"BoxCollider\" }] }",
        "i.json: land of two kilometres and more needs a map, scene/i.map.txt")]
    [InlineData("settings.lua", "Settings = {\n VersionServerURL = 'http://a' }",
        "settings.lua(2): nobody reads VersionServerURL; there is VersionServerUrl")]
    [InlineData("switches.lua", "Switches = { ClientLog = { LogEnabeld = 1 } }",
        "nobody reads ClientLog.LogEnabeld; there is ClientLog.LogEnabled")]
    [InlineData("switches.lua", "Switches = { StatisticsLog = 1 }", "nobody reads StatisticsLog; there is StatManager.StatisticsLog")]
    [InlineData("switches_debug.lua", "Switches = { StatManager = { enable_gui = 1 } }",
        "nobody reads StatManager.enable_gui; there is StatHelper.enable_gui")]
    [InlineData("loading_text.lua", "LoadingText = { Start = 'Go', Stop = 'Halt' }", "loading_text.lua(1): nobody reads Stop")]
    public void What_the_game_would_pass_over_is_named(string path, string text, string expected)
    {
        // A picture with borders, which the ImageMirror row needs to get its warning.
        File.Copy(Path.Combine(AppContext.BaseDirectory, "Defaults/texture/shadow.png"), Place("ui/atlas/a/edged.png"));
        Write("ui/atlas/a/edged.png.json", """{ "border": [1, 1, 1, 1] }""");
        Write(path, text);
        // One matching warning is enough, as a row may cause others besides.
        Assert.Contains(Pack().Warnings, line => line.Contains(expected, StringComparison.Ordinal));
    }

    /// <summary>
    /// A name is accepted if the game's own scripts read it, as main.lua does with Realm and
    /// Weather. PrivacyConfirm and StatHelper.enable_gui don't occur there, so they have to be
    /// known without it.
    /// </summary>
    [Fact]
    public void Settings_that_only_the_games_scripts_read_are_no_mistakes()
    {
        Write("settings.lua", "Settings = { Realm = 'north', PrivacyConfirm = 1 }");
        Write("switches.lua", "Switches = { Weather = { Rain = 1 }, StatHelper = { enable_gui = 1 } }");
        Write("scripts/main.lua", "print(Settings.Realm) for name in pairs(Switches.Weather) do print(name) end");
        Assert.Empty(Pack().Warnings);
    }

    [Fact]
    public void What_authors_may_write_reaches_the_game()
    {
        Write("material/red.json", """{ "shader": "Unlit", "values": { "_Color": [1, 0.5, 0] } }""");
        Write("ui/view/a/sign.json", """{ "label": { "font": "thin", "Text": "hello" } }""");
        Write("ui/view/a/door.json",
            """{ "components": [{ "type": "UILib.Button", "Colours": { "Pressed": "#FF0000" } }] }""");
        Write("ui/view/a/badge.json", """
            { "components": [{ "type": "UILib.GraphicFlipEffect", "direction": "Vertical" },
                { "type": "Kelmo.UIDepth", "kind": "UI" }] }
            """);
        // The text starts with a byte order mark, as some editors write it. It must not hide the
        // opening bracket here, nor count as a cell in the map below.
        Write("shader/lake.shader", "\uFEFF[shader My/Lake]\n[pass 0]\n");
        Write("scene/hill.json", "{}");
        Write("scene/hill.map.txt", "\uFEFF..\n..\n");
        File.WriteAllBytes(Place("ui/font/thin.ttf"), TinyFont.Make());
        // A font called default takes the place of the one that a package has anyway.
        File.WriteAllBytes(Place("ui/font/default.ttf"), TinyFont.Make());
        // With their margin, as wide and as high as the largest atlas.
        foreach (var (name, width, height) in new[] { ("wide", 2046, 1), ("high", 1, 2046) })
            File.WriteAllBytes(
                Place($"ui/atlas/{name}/line.png"),
                Engine.PictureFile.EncodePng(new Picture(width, height, TextureFormat.Rgba32)));
        // Has to come before the loads, as it does the packing that they read from.
        Assert.Empty(Pack().Warnings);
        Assert.Equal(new Colour(1, 0.5f, 0), Load<Material>("common", "red").GetColour("_Color"));
        var sign = Load<SceneObject>("ui/view/a/sign", "sign");
        // Naming one colour of a button leaves the others at their standard values.
        Assert.Equal(
            TransitionColours.Standard with { Pressed = new Colour(1, 0, 0) },
            Load<SceneObject>("ui/view/a/door", "door").FindComponent<UILib.Button>()!.Colours);
        var badge = Load<SceneObject>("ui/view/a/badge", "badge");
        Assert.Equal(
            UILib.GraphicFlipEffect.FlipDirection.Vertical, badge.FindComponent<UILib.GraphicFlipEffect>()!.type);
        Assert.Equal(UIDepthType.UI, badge.FindComponent<UIDepth>()!.type);
        Assert.Equal("thin", sign.FindComponent<UILib.DynamicFontReference>()!.fontName);
        foreach (var font in (string[])["thin", "default"])
        {
            Assert.True(Load<Font>($"ui/font/{font}", font).GetCharacter('A', out var letter, 100));
            // Ties the packed font to the one made above: at size 100 its A is 50 wide, for the
            // added font as well as the replaced default.
            Assert.Equal(50, letter.Advance);
        }

        // The rect has the size of the picture as drawn, without the margin that the atlas puts
        // around it.
        Assert.Equal(new Rect(0, 0, 2046, 1), Load<Sprite>("ui/atlas/wide", "line").Rect);
        Assert.Equal(new Rect(0, 0, 1, 2046), Load<Sprite>("ui/atlas/high", "line").Rect);

        // Opens without key or offset, so it serves only plain packages.
        T Load<T>(string bundle, string name) where T : class => Bundle.Open(InPackage(PackageLayout.Bundle(bundle)))!.Load<T>(name)!;
    }

    /// <summary>
    /// When a picture is enlarged, the pixels next to it are blended in. The atlas therefore
    /// repeats each edge outwards, or a neighbour's colour would show along the border.
    /// </summary>
    [Fact]
    public void Pictures_of_an_atlas_keep_their_edges_when_enlarged()
    {
        Colour red = new(1, 0, 0), blue = new(0, 0, 1);
        foreach (var (name, colour) in new[] { ("left", red), ("right", blue) })
        {
            var picture = new Picture(3, 3, TextureFormat.Rgba32);
            picture.CopyFrom(0, 0, 3, 3, Enumerable.Repeat(colour, 9).ToArray());
            File.WriteAllBytes(Place($"ui/atlas/two/{name}.png"), Engine.PictureFile.EncodePng(picture));
        }

        // Only one of the two asks for readable pixels, though both lie in the texture that is
        // read below.
        Write("ui/atlas/two/left.png.json", """{ "readable": true }""");
        Pack();
        var pixels = Bundle.Open(InPackage(PackageLayout.Bundle("ui/atlas/two")))!.Load<Texture2D>("two")!;
        // The pictures are three pixels wide, so six of these nine columns are their own. The
        // other three, one red and two blue, are repeated edges, and red meets blue with no empty
        // column between.
        Assert.Equal([red, red, red, red, blue, blue, blue, blue, blue], pixels.GetPixels(0, 3, 9, 1));
        // Row 4 is empty again at the left, so the repeated edge ends there.
        Assert.Equal(default, pixels.GetPixels(0, 4, 1, 1)[0]);
    }

    /// <summary>
    /// The packer removes its own outdated files, so it has to tell them from files that others put
    /// into the same folders, even within res.
    /// </summary>
    [Fact]
    public void Files_of_others_in_the_output_folder_stay()
    {
        string[] others = [OnServer("mine.txt"), OnServer("res/mine.txt"), InPackage("mine.txt"), InPackage("res/mine/too.txt")];
        foreach (var file in others)
        {
            // Nothing has been packed yet, so the folders don't exist.
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, "");
        }

        Pack();
        Assert.All(others, static file => Assert.True(File.Exists(file), file));
        // The second run has an earlier one to compare with and something new to write, which is
        // when clearing up could hit the wrong files.
        Write("image/new.txt", "");
        Pack();
        Assert.All(others, static file => Assert.True(File.Exists(file), file));
    }

    /// <summary>
    /// The material's file stays the same between the runs. The new shader alone must make the
    /// packer build the bundle common again, or it would never gain its dependency on shaders.
    /// </summary>
    [Fact]
    public void A_material_finds_the_shader_that_comes_after_it()
    {
        Write("material/lake.json", """{ "shader": "My/Lake" }""");
        Pack();
        Write("shader/lake.shader", "[shader My/Lake]\n[pass 0]\n");
        Pack();
        var manifest = Bundle.Open(InPackage(PackageLayout.Bundle("manifest")))!.Load<BundleManifest>("manifest")!;
        Assert.Equal(["shaders"], manifest.DirectDependencies("common"));
    }

    /// <summary>
    /// With copies, the object turns into a mere holder: it keeps its position, while its
    /// components and children go to each copy.
    /// </summary>
    [Fact]
    public void Each_copy_of_an_object_is_whole_and_the_original_holds_them()
    {
        // A copy is given by its position, which may be followed by a turn and a scale. The first
        // one stops after the position and so keeps a scale of 1, while the second ends with a
        // scale of 3.
        Write("effect/row.json", """
            {
              "position": [5, 0, 0], "components": [{ "type": "Projector" }],
              "children": [{ "name": "leaf", "components": [{ "type": "Light" }] }],
              "copies": [[1, 0, 0], [2, 0, 0, 90, 3]]
            }
            """);
        Pack();
        var row = Bundle.Open(InPackage(PackageLayout.Bundle("effect/row")))!.Load<SceneObject>("row")!;
        Assert.Equal(5, row.Transform.LocalPosition.X);
        Assert.Null(row.FindComponent<Projector>());
        // Just the two copies: leaf is found below each of them and no longer directly below the
        // holder.
        Assert.Equal(2, row.Transform.ChildCount);
        for (var i = 0; i < 2; i++)
        {
            var copy = row.Transform.GetChild(i);
            // For i = 0 this expects x 1 and scale 1, for i = 1 x 2 and scale 3. The positions are
            // relative to the holder, so its own 5 doesn't show up in them.
            Assert.Equal((i + 1, i * 2 + 1), (copy.LocalPosition.X, copy.LocalScale.Y));
            Assert.NotNull(copy.FindComponent<Projector>());
            Assert.NotNull(copy.Find("leaf")!.FindComponent<Light>());
        }
    }

    /// <summary>
    /// A broken script gives only a warning, unlike a broken switches.lua, which stops the packer.
    /// </summary>
    [Fact]
    public void A_script_that_is_no_Lua_is_named_and_packed_all_the_same()
    {
        Write("scripts/odd.lua", "local a = 1\nlocal = 2");
        Assert.Contains(Pack().Warnings, static line => line.StartsWith("scripts/odd.lua(2): ", StringComparison.Ordinal));
        Assert.Contains("odd.lua", Scripts("base").Keys);
    }

    [Fact]
    public void A_map_becomes_a_terrain_file()
    {
        Write("scene/hill.json", "{}");
        Write("scene/bare.json", "{}");
        // Two blocks of two rows and three columns, parted by an empty line. Both end up in the
        // same terrain file, one after the other.
        Write("scene/hill.map.txt", ".#~\n...\n\n1..\n..2\n");
        Pack();
        var file = Bundle.Open(InPackage(PackageLayout.Bundle("scene/hill_config")))!.Load<TextAsset>("hill")!.Bytes;
        Assert.Equal("PAMS", Encoding.ASCII.GetString(file, 0, 4));
        Assert.Equal(11, BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(4)));
        // The head is 12 bytes: four letters, a number, and the length of the body once inflated.
        // The rest of the file is the compressed body, which must fill that length exactly.
        var body = new byte[BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(8))];
        Assert.Equal(body.Length, ZlibBuffer.Inflate(file[12..], file.Length - 12, body, body.Length));
        // Rows come before columns, each times 32: 2 becomes 64 and 3 becomes 96.
        Assert.Equal((64, 96),
            (BinaryPrimitives.ReadInt32LittleEndian(body.AsSpan(8)),
            BinaryPrimitives.ReadInt32LittleEndian(body.AsSpan(12))));
        // Cells are stored column by column, from the top row down. The columns of the first block
        // are "..", "#." and "~.", giving 0 0, 1 0 and 9 0. Those of the second are "1.", ".." and
        // ".2", giving 1 0, 0 0 and 0 2.
        Assert.Equal([0, 0, 1, 0, 9, 0, 1, 0, 0, 0, 0, 2], body[^12..]);
        // A scene without a map still gets its config bundle.
        Assert.NotNull(Bundle.Open(InPackage(PackageLayout.Bundle("scene/bare_config")))!.Load<TextAsset>("bare"));
    }

    /// <summary>
    /// The path needs its leading slash, and the bundle has to be in the package: one that is only
    /// on the server has no entry here.
    /// </summary>
    int VersionOf(string path) => (int)Manifest(PackageLayout.PackageManifest)[path]!["version"]!;

    JsonNode Manifest(string path) => JsonNode.Parse(File.ReadAllBytes(InPackage(path)))!;

    /// <summary>The scripts of an archive, read as the client reads them.</summary>
    Dictionary<string, string> Scripts(string archive)
    {
        using var zip = ZipFile.OpenRead(InPackage(PackageLayout.ScriptArchive(archive)));
        using var pack = new MemoryStream();
        // The entry is copied to memory because its stream can only be read forwards, while the
        // lookups below jump between table and data.
        using (var entry = Assert.Single(zip.Entries).Open())
            entry.CopyTo(pack);
        var bytes = pack.ToArray();
        Assert.Equal("ADFS\u0001\0\0\0", Encoding.ASCII.GetString(bytes, 0, 8));
        // After the 8 bytes of the mark come the number of scripts and the length of the table,
        // which starts at byte 16. The data follows the table, so a lone main.lua, whose entry
        // takes 4 + 8 + 8 = 20 bytes, has its text at byte 36.
        var (count, data) = (BitConverter.ToInt32(bytes, 8), 16 + BitConverter.ToInt32(bytes, 12));
        var scripts = new Dictionary<string, string>();
        // Entries vary in length with their names, so the body moves at along and the loop steps
        // only i. An entry is the length of the name, the name, the offset of the text from the
        // start of the data, and the length of the text.
        for (var (i, at) = (0, 16); i < count; i++)
        {
            var length = BitConverter.ToInt32(bytes, at);
            var name = Encoding.ASCII.GetString(bytes, at + 4, length);
            at += 4 + length;
            // Add throws on a name that was there before, so an archive holding a script twice
            // fails the test.
            scripts.Add(name,
                Encoding.UTF8.GetString(bytes, data + BitConverter.ToInt32(bytes, at),
                BitConverter.ToInt32(bytes, at + 4)));
            at += 8;
        }

        return scripts;
    }

    /// <summary>
    /// Runs at normal speed but shifted by a fixed span; a negative one puts it in the past.
    /// </summary>
    sealed class OtherClock(TimeSpan ahead) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UtcNow + ahead;
    }
}
