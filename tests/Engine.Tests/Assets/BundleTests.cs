/*
 * Builds small bundles in memory with BundleWriter, opens them with Bundle.Open or
 * Bundle.OpenAsync, and checks what loading, unloading, damage and scene loading lead to.
 * TwoTexts, OneTemplate and AddLink supply the bytes, and tests that need a real file write them
 * into a folder of their own. Requests advance only when the runtime steps, so asynchronous tests
 * go through Finish, which runs frames until the operation is done. Several tests depend on order:
 * which opening is unloaded first, or whether a bundle closes before the frame in which its scene
 * would load.
 */
using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text;

namespace Kelmo.Engine.Tests;

public sealed class BundleTests : EmptyWorld
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so no test sees the files of
    /// another and fixed names such as texts.ab cannot clash.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("bundles").FullName;

    public override void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void The_same_assets_come_from_a_file_behind_an_offset_and_from_memory()
    {
        var bytes = TwoTexts();
        var path = Path.Combine(folder, "texts.ab");
        // The bundle starts at byte 77, behind zeros. Opening at the default offset therefore
        // finds no bundle, a negative offset gives null instead of an exception, and only offset
        // 77 works.
        File.WriteAllBytes(path, [.. new byte[77], .. bytes]);

        Assert.Null(Bundle.Open(path));
        Assert.Null(Bundle.Open(path, -5));
        Assert.Null(Bundle.Open(Path.Combine(folder, "missing.ab")));
        var first = Bundle.Open(path, 77)!;
        var second = Bundle.Open(path, 77)!;
        var memory = Bundle.Open(bytes)!;
        // Closing the first opening before the others are used shows that two openings of the same
        // file do not share their state: the second still has to deliver its assets.
        first.Unload(withAssets: true);

        foreach (var bundle in (Bundle[])[second, memory])
        {
            Assert.Equal("some/texts", bundle.Name);
            Assert.Equal("first", bundle.LoadMain()!.ToString());
            // The asset was added as "Second", so this lookup has to ignore letter case, the
            // folder and the extension.
            Assert.Equal(LongText, bundle.Load("a/folder/SECOND.txt")!.ToString());
            // LoadAll keeps the order in which the writer added the assets, so index 1 is the
            // second text, and loading it again gives the same object instead of a new one.
            Assert.Same(bundle.Load("second"), bundle.LoadAll()[1]);
            // An asset of another type counts as not found: the result is null, not a failed cast.
            Assert.Null(bundle.Load("second", typeof(SceneObject)));
            Assert.Null(bundle.Load("third"));
        }

        Assert.Null(first.Load("second"));
    }

    [Fact]
    public void Assets_outlive_an_unload_that_keeps_them_and_are_shared_until_then()
    {
        var bundle = Bundle.Open(TwoTexts())!;
        var kept = bundle.Load<TextAsset>("second")!;
        bundle.Unload(withAssets: false);
        Assert.Equal(LongText, kept.Text);

        var again = Bundle.Open(TwoTexts())!;
        var lost = again.Load<TextAsset>("second")!;
        // Once the first bundle is unloaded, its surviving asset is no longer shared, so the new
        // opening creates an object of its own.
        Assert.NotSame(kept, lost);
        again.Unload(withAssets: true);
        // The variable still holds a reference, but the engine's equality operator treats a
        // destroyed object as null. Assert.Null would look at the reference itself and fail here.
        Assert.True(lost == null);
        Assert.True(kept != null);
    }

    [Fact]
    public void What_lives_on_takes_its_own_place_in_the_next_opening_also_among_namesakes()
    {
        var writer = new BundleWriter("some/texts");
        // Both assets have the same name and kind. Only their ids, 97 and 98 from the character
        // codes, and their single byte of content tell them apart, so a match by name could swap
        // them.
        foreach (var text in "ab")
            writer.Add("same", AssetKind.Text, text, [(byte)text]);
        var bytes = writer.ToArray();
        var living = Bundle.Open(bytes)!.LoadAll().Cast<EngineObject>().ToArray();
        var again = Bundle.Open(bytes)!;
        // Adopt has to come before LoadAll. The objects left from the first opening then fill
        // their places in the new one, in the same order, instead of being created again.
        again.Adopt(living);
        Assert.Equal(living, again.LoadAll());
    }

    [Fact]
    public void Requests_finish_in_a_later_frame()
    {
        var path = Path.Combine(folder, "texts.ab");
        File.WriteAllBytes(path, TwoTexts());
        var request = Bundle.OpenAsync(path);
        var missing = Bundle.OpenAsync(path + "x");
        // Even a small local file is not reported as done at once: callers can rely on having the
        // request in hand before it completes.
        Assert.False(request.IsDone);
        Finish(request);
        Finish(missing);
        // A missing file still ends its request, with a null bundle, so code that waits for it
        // does not wait forever.
        Assert.Null(missing.Bundle);

        var one = request.Bundle!.LoadAsync("second");
        var all = request.Bundle.LoadAllAsync();
        Finish(one);
        Finish(all);
        Assert.Equal(LongText, one.Asset!.ToString());
        Assert.Equal(2, all.Assets.Length);
    }

    [Fact]
    public void Another_version_says_so()
    {
        var bytes = TwoTexts();
        // The format version is a little-endian integer at byte 4. Writing 9 there must make
        // opening fail with exactly one log line that names the version found.
        BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(4), 9);
        Assert.Null(Bundle.Open(bytes));
        Assert.Contains("version 9", Assert.Single(Lines).Text, StringComparison.Ordinal);
    }

    [Fact]
    public void Cut_and_altered_bundles_are_none()
    {
        var bytes = OneTemplate();
        // Each shorter prefix, from zero bytes to one byte less than the whole, must be refused
        // without an exception.
        for (var length = 0; length < bytes.Length; length++)
            Assert.Null(Bundle.Open(bytes[..length]));
        // One byte too many is refused as well, so the length has to match exactly.
        Assert.Null(Bundle.Open([.. bytes, 0]));
        for (var i = 0; i < bytes.Length; i++)
        {
            // A second XOR with the same value restores the byte, so exactly one byte is wrong in
            // each round, header included. The final opening proves that the array ends up
            // unchanged.
            bytes[i] ^= 0x41;
            Assert.Null(Bundle.Open(bytes));
            bytes[i] ^= 0x41;
        }

        Assert.NotNull(Bundle.Open(bytes));
    }

    /// <summary>Damage with a right checksum gets past the door: still no crash, no hang and no false size that takes
    /// memory.</summary>
    [Fact]
    public void Bundles_that_lie_are_survived()
    {
        var whole = OneTemplate();
        // The fixed seed repeats the same damage in each run, so a failing round can be
        // reproduced.
        var random = new Random(7);
        var rounds = Endurance.Choose(4_000, 400_000);
        for (var round = 0; round < rounds; round++)
        {
            var bytes = (byte[])whole.Clone();
            for (var changes = random.Next(1, 4); changes > 0; changes--)
            {
                // The first 20 bytes are spared, as damage there could end the attempt before the
                // contents are read. Stopping 4 bytes before the end leaves room for a whole
                // integer.
                var at = random.Next(20, bytes.Length - 4);
                if (random.Next(2) == 0)
                    bytes[at] = (byte)random.Next(256);
                else
                    BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at),
                        random.Next(2) == 0 ? int.MaxValue : random.Next(-2, 40));
            }

            // The checksum at byte 16 covers everything from byte 20 on. Without this new value,
            // Open would refuse the bundle and the readers behind it would never meet the damage.
            BinaryPrimitives.WriteUInt32LittleEndian(bytes.AsSpan(16), BundleFormat.Checksum(0, bytes.AsSpan(20)));
            var bundle = Bundle.Open(bytes);
            // Nothing is asserted, since damage may or may not leave readable assets. The test
            // passes if opening, loading and unloading come to an end without an exception.
            bundle?.LoadAll();
            bundle?.Unload(withAssets: true);
        }
    }

    [Fact]
    public void A_file_shortened_while_it_is_open_loses_its_assets_only()
    {
        var path = Path.Combine(folder, "texts.ab");
        File.WriteAllBytes(path, TwoTexts());
        var bundle = Bundle.Open(path)!;
        // The bundle was opened while the file was whole, but the bytes of an asset are fetched
        // when it is loaded. After the cut to 30 bytes that fetch fails and gives null, and
        // unloading must still work.
        File.WriteAllBytes(path, new byte[30]);
        Assert.Null(bundle.Load("second"));
        bundle.Unload(withAssets: false);
    }

    [Fact]
    public void A_manifest_lists_what_a_bundle_needs_before_what_needs_it()
    {
        var writer = new BundleWriter("manifest");
        // "textures" and "hero" need each other, which would send a simple recursion round
        // forever. From "hero" the walk enters "textures", adds "shared", skips "hero" as already
        // visited, then adds "textures" and finally "clips". The bundle asked about is not part of
        // its own list.
        writer.Add("manifest", AssetKind.Manifest, 1, ManifestReader.Write(new Dictionary<string, string[]>
        {
            ["hero"] = ["textures", "clips"],
            ["clips"] = ["shared"],
            ["textures"] = ["shared", "hero"],
            ["shared"] = [],
        }));
        var manifest = Bundle.Open(writer.ToArray())!.Load<BundleManifest>("manifest")!;
        Assert.Equal(["shared", "textures", "clips"], manifest.AllDependencies("hero"));
        Assert.Empty(manifest.AllDependencies("unknown"));
    }

    [Fact]
    public void A_scene_can_be_loaded_while_its_bundle_is_open()
    {
        var writer = new BundleWriter("scene/village");
        writer.Add("village", AssetKind.Scene, 1, new TemplateWriter(new TemplateObject("village")).ToArray());
        var first = Bundle.Open(writer.ToArray())!;
        var second = Bundle.Open(writer.ToArray())!;
        // The same scene is offered by two openings. Closing one must not withdraw the name while
        // the other is still open.
        first.Unload(withAssets: true);
        _ = new SceneObject("old");
        Scenes.Load("village");
        Assert.NotNull(SceneObject.Find("village"));
        Assert.Null(SceneObject.Find("old"));

        // Objects of a loaded scene do not depend on the bundle: they stay after it closes, and
        // only the possibility of loading the scene again ends.
        second.Unload(withAssets: false);
        Assert.NotNull(SceneObject.Find("village"));
        Assert.False(Application.CanLoadScene("village"));
    }

    [Fact]
    public void A_scene_whose_bundle_is_closed_before_its_turn_is_left_out()
    {
        var writer = new BundleWriter("scene/village");
        writer.Add("village", AssetKind.Scene, 1, new TemplateWriter(new TemplateObject("village")).ToArray());
        var bundle = Bundle.Open(writer.ToArray())!;
        var loading = Scenes.LoadAsync("village");
        // The name was valid when the request was made, but the bundle closes before a frame has
        // carried it out. The request then has to finish quietly, without a new scene and without
        // a log line.
        bundle.Unload(withAssets: false);
        Finish(loading);
        Assert.Equal("", Scenes.ActiveName);
        Assert.Empty(EngineEar.Lines);

        // A name that never was one is a mistake.
        Finish(Scenes.LoadAsync("village"));
        Assert.Equal("There is no scene \"village\" to load", Assert.Single(EngineEar.Lines).Text);
    }

    [Fact]
    public void A_scene_leaves_no_template_behind()
    {
        var writer = new BundleWriter("scene/village");
        writer.Add("village", AssetKind.Scene, 1, new TemplateWriter(new TemplateObject("village")).ToArray(),
            [new("", 2), new("no", 3)]);
        writer.Add("sign", AssetKind.Text, 2, "welcome"u8.ToArray());
        var bundle = Bundle.Open(writer.ToArray())!;
        // The second round replaces the scene of the first. In both, the village object must be
        // the only scene object alive, so the template it was copied from has to be gone as soon
        // as loading ends.
        for (var i = 0; i < 2; i++)
        {
            var loading = Scenes.LoadAsync("village");
            Patience.StepWhile(() => !loading.IsDone, () => Step());
            Assert.Equal([SceneObject.Find("village")!], Runtime.Current.Objects.All<SceneObject>());
        }

        bundle.LoadMain();
        bundle.Unload(withAssets: false);
        Assert.Single(Runtime.Current.Objects.All<SceneObject>());
    }

    [Fact]
    public void An_open_bundle_gives_the_same_template_again()
    {
        var writer = new BundleWriter("model/box");
        writer.Add("box", AssetKind.Template, 1, new TemplateWriter(new TemplateObject("box")).ToArray());
        var bundle = Bundle.Open(writer.ToArray())!;
        // The change is made in a method that may not be inlined, so no leftover local of this
        // test keeps the template alive through the collection. Layer 5 afterwards proves that the
        // bundle itself held on to it.
        Change();
        GC.Collect();
        Assert.Equal(5, bundle.Load<SceneObject>("box")!.Layer);

        [MethodImpl(MethodImplOptions.NoInlining)]
        void Change() => bundle.Load<SceneObject>("box")!.Layer = 5;
    }

    [Fact]
    public void Nothing_is_left_of_templates_that_nobody_uses()
    {
        var writer = new BundleWriter("effect/splash");
        writer.Add("splash", AssetKind.Template, 1, new TemplateWriter(new TemplateObject("splash") { Tag = "Wet" }).ToArray());
        var bundle = writer.ToArray();
        // A first thousand rounds fill caches and grow lists to their working size before the
        // first measurement, so that this one-time growth is not taken for a leak.
        Use(1000);
        var before = Measure();
        for (var i = 0; i < 100; i++)
        {
            // Lists have free room for what is dropped between two collections; how much that is depends on the processor.
            Use(1000);
            GC.Collect();
        }

        // The loop opens the bundle 100,000 times, so a growth of 1,000,000 bytes allows fewer
        // than 10 bytes for each opening. There is no lower limit, as memory may also shrink.
        Assert.InRange(Measure() - before, long.MinValue, 1_000_000);

        void Use(int count)
        {
            for (var i = 0; i < count; i++)
            {
                var opened = Bundle.Open(bundle)!;
                EngineObject.DestroyNow(EngineObject.Copy(opened.Load<SceneObject>("splash")!));
                // Only the copy is destroyed by hand. The template is left behind by this kind of
                // unload and has to become garbage by itself, which is what the test measures.
                opened.Unload(withAssets: false);
            }
        }

        static long Measure()
        {
            // Finalizers can release further objects, so they are run to the end between two
            // collections before the memory is counted.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            return GC.GetTotalMemory(forceFullCollection: true);
        }
    }

    [Fact]
    public void Meshes_pictures_sprites_and_materials_come_out_as_they_went_in()
    {
        var bundle = Bundle.Open(OneTemplate())!;
        var mesh = bundle.Load<Mesh>("mesh")!;
        Assert.Equal(Triangle.Positions, mesh.Vertices);
        Assert.Equal(Triangle.Uvs, mesh.GetUvs(0));
        Assert.Equal((2, 3), (mesh.PartCount, mesh.GetTriangles(1).Length));
        // The corners are (0,0,0), (0,1,0) and (1,0,0), so the bounds are 1 wide, 1 high and flat.
        Assert.Equal(new Vector3(1, 1, 0), mesh.Bounds.Size);
        Assert.Equal((2, 2), (bundle.Load<Texture2D>("picture")!.Width, bundle.Load<Texture2D>("picture")!.Height));
        // The sprite stores a reference to the picture's id. It must lead to the very object that
        // loading by name gives, not to a second copy of the texture.
        Assert.Same(bundle.Load<Texture2D>("picture"), bundle.Load<Sprite>("sprite")!.Texture);
        Assert.Equal("#FF8040", Hex(bundle.Load<Material>("material")!.Colour));
        Assert.Equal("Standard", bundle.Load<Material>("material")!.Shader!.Name);

        static string Hex(Colour32 colour) => $"#{colour.R:X2}{colour.G:X2}{colour.B:X2}";
    }

    [Fact]
    public void Upper_program_parts_bring_asset_classes_of_their_own()
    {
        DataAssets.Register("Tests.Sign", static (ref value) =>
        {
            var text = "";
            // Record returns the number of fields. Name and value must be read in the order in
            // which they were written, which C# guarantees here by evaluating the left operand
            // first: "a" and 5 become "a5".
            for (var fields = value.Record(); fields > 0; fields--)
                text += value.Field() + value.Int();
            return new TextAsset(text);
        });
        var writer = new BundleWriter("signs");
        foreach (var type in (string[])["Tests.Sign", "Tests.Unknown"])
        {
            // Cutting the first six characters leaves "Sign" and "Unknown" as asset names. Only
            // the first has a registered reader, so the second loads as null.
            writer.Add(type[6..], AssetKind.Data, 1, RecordData.ToArray(value => value.Record(2, () =>
            {
                value.Field("type");
                value.Text(type);
                value.Field("fields");
                value.Record(1, () =>
                {
                    value.Field("a");
                    value.Number(5L);
                });
            })));
        }

        var bundle = Bundle.Open(writer.ToArray())!;
        Assert.Equal("a5", bundle.Load<TextAsset>("sign")!.Text);
        Assert.Null(bundle.Load<Mesh>("sign"));
        Assert.Null(bundle.Load("unknown"));
    }

    [Fact]
    public void An_asset_that_refers_to_itself_gets_none()
    {
        var writer = new BundleWriter("ring");
        AddLink(writer, 1, next: 1);
        // While asset 1 is being read, its reference to itself cannot be fulfilled yet and gives
        // null, which adds nothing to the text. Without that stop the reader would recurse until
        // the stack overflows.
        Assert.Equal("next: ", Bundle.Open(writer.ToArray())!.Load<TextAsset>("1")!.Text);
    }

    [Fact]
    public void A_chain_of_assets_without_end_is_cut()
    {
        var writer = new BundleWriter("chain");
        // The links run from 1 to 29,999, and the last one points to an id that does not exist.
        // Following them all by recursion could exhaust the stack, so loading has to stop at some
        // depth and still return the beginning.
        for (var i = 1ul; i < 30_000; i++)
            AddLink(writer, i, next: i + 1);
        writer.Add("village", AssetKind.Scene, 0, new TemplateWriter(new TemplateObject("village")).ToArray(), [new("", 1)]);
        var bundle = Bundle.Open(writer.ToArray())!;
        Assert.StartsWith("next: next: ", bundle.Load<TextAsset>("1")!.Text);
        // The scene refers to the first link, so loading it meets the same chain by another way
        // and must come to an end too.
        Finish(Scenes.LoadAsync("village"));
    }

    [Fact]
    public void Nothing_is_read_ahead_for_a_scene_that_is_there_already()
    {
        var writer = new BundleWriter("scene/village");
        writer.Add("village", AssetKind.Scene, 1, new TemplateWriter(new TemplateObject("village")).ToArray(), [new("", 2)]);
        writer.Add("sign", AssetKind.Text, 2, "welcome"u8.ToArray());
        var bundle = Bundle.Open(writer.ToArray())!;
        var sign = bundle.Load("sign");
        Finish(Scenes.LoadAsync("village"));
        // The sign was loaded before the scene asked for it. No bytes may be waiting at its entry,
        // as nobody would ever take them.
        Assert.Null(bundle.Locate(2)!.TakeBytes());
        // Keeps the sign reachable up to here. If it were collected earlier, reading it ahead
        // would be right and the check above could fail.
        GC.KeepAlive(sign);
    }

    [Fact]
    public void Requests_end_when_an_asset_fails()
    {
        DataAssets.Register("Tests.Failing", static (ref value) => throw new InvalidOperationException("no such thing"));
        var writer = new BundleWriter("failing");
        writer.Add("sign", AssetKind.Data, 1, RecordData.ToArray(static value => value.Record(2, () =>
        {
            value.Field("type");
            value.Text("Tests.Failing");
            value.Field("fields");
            value.Record(0, static () => { });
        })));
        var request = Bundle.Open(writer.ToArray())!.LoadAsync("sign");
        // The expected message has to be announced before Finish runs the frames in which the
        // reader throws.
        EngineEar.Expect("no such thing");
        Finish(request);
        Assert.Null(request.Asset);
    }

    static void AddLink(BundleWriter writer, ulong id, ulong next)
    {
        // Registers the same reader under the same name with each call, so tests need no setup of
        // their own. A missing target prints as nothing after "next: ".
        DataAssets.Register("Tests.Link", static (ref value) => new TextAsset($"next: {value.Reference<TextAsset>()}"));
        writer.Add($"{id}", AssetKind.Data, id, RecordData.ToArray(static value => value.Record(2, () =>
        {
            value.Field("type");
            value.Text("Tests.Link");
            value.Field("fields");
            // The value stores a position in the reference list passed to Add, not the id of the
            // asset: 0 stands for the one entry that holds the next id.
            value.Asset(0);
        })), [new AssetReference("", next)]);
    }

    static MeshData Triangle { get; } = new()
    {
        Positions = [Vector3.Zero, Vector3.UnitY, Vector3.UnitX],
        Uvs = [Vector2.Zero, Vector2.UnitY, Vector2.UnitX],
        Parts = [[0, 1, 2], [2, 1, 0]],
    };

    /// <summary>
    /// The numbers 0 to 499 with spaces between them: 1,390 digits and 499 spaces, 1,889 characters
    /// in all, where no stretch can be lost or moved unnoticed.
    /// </summary>
    static string LongText { get; } = string.Join(' ', Enumerable.Range(0, 500));

    static byte[] TwoTexts()
    {
        var writer = new BundleWriter("some/texts");
        writer.Add("first", AssetKind.Text, 1, Encoding.UTF8.GetBytes("first"));
        writer.Add("Second", AssetKind.Text, 2, Encoding.UTF8.GetBytes(LongText));
        return writer.ToArray();
    }

    /// <summary>
    /// One asset of each of several kinds, with lists, records and references among them, so that
    /// damage to these bytes reaches as many readers as possible.
    /// </summary>
    static byte[] OneTemplate()
    {
        var root = new TemplateObject("root") { Tag = "tagged" };
        var settings = new TemplateComponent("Kelmo.Engine.Tests.Settings");
        root.Components.Add(settings);
        root.Children.Add(new TemplateObject("child"));
        var template = new TemplateWriter(root);
        settings.Set("Speed", value => value.Number(1.5));
        // Objects of a template are numbered from the root on: the root is 0, and 1 is its child.
        settings.Set("Target", value => value.SceneObject(1));
        settings.Set("Curve", value => value.List(2, () =>
        {
            value.Numbers([0f, 1f]);
            value.Numbers([1f, 2f]);
        }));
        settings.Set("Stages", value => value.List(1, () => value.Record(1, () =>
        {
            value.Field("title");
            value.Text("one");
        })));
        var writer = new BundleWriter("template");
        writer.Add("root", AssetKind.Template, 1, template.ToArray());
        writer.Add("text", AssetKind.Text, 2, new byte[3000]);
        // Two by two points with four bytes each make the 16 bytes.
        writer.Add("picture", AssetKind.Texture, 3, new TextureData(2, 2, new byte[16]).ToArray());
        writer.Add("mesh", AssetKind.Mesh, 4, Triangle.ToArray());
        writer.Add("sprite", AssetKind.Sprite, 5, RecordData.ToArray(value => value.Record(2, () =>
        {
            value.Field("Texture");
            value.Asset(0);
            value.Field("Rect");
            value.Numbers([0, 0, 2, 2]);
        })), [new AssetReference("", 3)]);
        writer.Add("material", AssetKind.Material, 6, RecordData.ToArray(value => value.Record(2, () =>
        {
            value.Field("shader");
            value.Text("Standard");
            value.Field("values");
            value.Record(1, () =>
            {
                value.Field("_Color");
                value.Text("#FF8040");
            });
        })));
        return writer.ToArray();
    }

    /// <summary>
    /// Steps before it looks, so at least one frame passes. If the operation does not end within
    /// the patience allowed, the test fails instead of hanging.
    /// </summary>
    static void Finish(AsyncOperation operation) => Assert.True(Patience.Until(() =>
    {
        Runtime.Current.Step();
        return operation.IsDone;
    }));
}
