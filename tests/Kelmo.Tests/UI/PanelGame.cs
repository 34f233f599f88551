/*
 * Builds a small packed game in memory for the panel tests: panels described in JSON, plain
 * coloured pictures, a silent sound and a font. The first use of Files runs Pack, which writes the
 * sources to a temporary folder, has GamePacker pack them and reads the results before the folder
 * is deleted. The names in the panels must match the paths that Pack writes: the sprite
 * "shapes/red" is ui/atlas/shapes/red.png. A few names have no file on purpose, for the tests of
 * missing assets.
 */
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>A packed game that consists of a few panels. Packed once for all tests.</summary>
static class PanelGame
{
    /// <summary>
    /// Pack reads Views, which is declared further down; that works because Lazy calls it only on
    /// first use, when all static fields are set. Lazy also keeps an exception, so if packing fails
    /// once, each later test that needs the files gets the same error. The arrays are shared by all
    /// who read them and must not be changed.
    /// </summary>
    static readonly Lazy<Dictionary<string, byte[]>> Packed = new(Pack);

    /// <summary>
    /// Each key becomes a file name under ui/view/test, so scripts open "box" as test/box. The
    /// entries of "bind" give the path of a child and, after the colon, the component that scripts
    /// find in viewTable. Tests depend on details here: "shop" needs exactly four loads (two
    /// sprites, a picture and a font), "gate" has its door 500 units left of the middle, and "lamp"
    /// relies on the clear margin of its picture. Change a panel only together with the tests that
    /// open it.
    /// </summary>
    static readonly Dictionary<string, string> Views = new()
    {
        // A box of 200 units in the middle that takes clicks.
        ["box"] = """
            { "name": "box", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "bind": ["area:UILib.Image"],
              "children": [{ "name": "area", "rect": { "size": [200, 200] }, "sprite": "shapes/red" }] }
            """,
        ["plain"] = """
            { "name": "plain", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "bind": ["label:UILib.Text"],
              "children": [{ "name": "label", "label": "Hello" }] }
            """,
        ["shop"] = """
            { "name": "shop", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] },
              "bind": ["one:UILib.Image", "two:UILib.Image", "photo:UILib.RawImage", "price:UILib.Text"],
              "children": [
                { "name": "one", "sprite": "shapes/red" },
                { "name": "two", "sprite": "icons/coin" },
                { "name": "photo", "picture": "photos/lake" },
                { "name": "price", "components": [
                    { "type": "UILib.Text", "Text": "12" },
                    { "type": "UILib.StaticFontReference", "text": "@:price:UILib.Text", "fontName": "digits" }] } ] }
            """,
        ["soft"] = """
            { "name": "soft", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "bind": ["picture:UILib.Image"],
              "children": [{ "name": "picture", "sprite": "shapes/red",
                  "components": [{ "type": "UI.PostUIBlurMaterial", "blurFactor": 3 }] }] }
            """,
        // Something of everything that players use.
        ["inn"] = """
            { "name": "inn", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] },
              "bind": ["sign:UILib.Image", "sign/name:UILib.Text", "photo:UILib.RawImage", "door:UILib.Button",
                  "lamp:UILib.Toggle", "fire:UILib.Slider", "guests:UILib.ScrollRect", "guest", "order:UILib.InputField"],
              "children": [
                { "name": "sign", "rect": { "position": [0, 200], "size": [300, 60] }, "sprite": "shapes/green",
                  "components": [{ "type": "UILib.Mask" }],
                  "children": [{ "name": "name", "label": "The Golden Stag", "components": [{ "type": "UILib.Outline" }] }] },
                { "name": "photo", "rect": { "position": [-200, 0], "size": [100, 100] }, "picture": "photos/lake" },
                { "name": "door", "rect": { "size": [80, 80] }, "sprite": "shapes/red", "button": true },
                { "name": "lamp", "rect": { "position": [0, -100], "size": [40, 40] }, "sprite": "icons/coin",
                  "components": [{ "type": "UILib.Toggle" }] },
                { "name": "fire", "rect": { "position": [0, -200], "size": [200, 20] }, "sprite": "shapes/red",
                  "components": [{ "type": "UILib.Slider", "FillRect": "@:fire/fill", "Value": 0.5 }],
                  "children": [{ "name": "fill", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "sprite": "shapes/green" }] },
                { "name": "guests", "rect": { "position": [200, 0], "size": [100, 200] },
                  "components": [
                    { "type": "UILib.ScrollRect", "Horizontal": false, "Content": "@:guests/list" },
                    { "type": "UILib.RectMask2D" }, { "type": "UILib.EmptyGraphic" } ],
                  "children": [{ "name": "list", "rect": { "anchors": [0, 1, 0, 1], "pivot": [0, 1], "size": [100, 200] } }] },
                { "name": "guest", "active": false, "rect": { "anchors": [0, 1, 0, 1], "pivot": [0, 1], "size": [100, 40] },
                  "sprite": "icons/coin" },
                { "name": "order", "rect": { "position": [300, 200], "size": [100, 40] }, "sprite": "shapes/red",
                  "components": [{ "type": "UILib.InputField", "TextComponent": "@:order/text:UILib.Text" }],
                  "children": [{ "name": "text", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "label": "" }] } ] }
            """,
        // What its components refer to lies in other bundles, and no part of the panel asks for those.
        ["gate"] = """
            { "name": "gate", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] },
              "bind": ["door:UILib.Button", "sign:UILib.Image", "view:UILib.RawImage"],
              "children": [
                { "name": "door", "rect": { "position": [-500, 0] }, "sprite": "shapes/red",
                  "components": [{ "type": "UILib.Button", "TargetGraphic": "@:door:UILib.Image",
                    "Transition": "SpriteSwap", "Sprites": { "Pressed": "@ui/atlas/shapes/green.png" } }] },
                { "name": "sign", "rect": { "position": [-300, 0] },
                  "components": [{ "type": "UILib.Image", "Sprite": "@ui/atlas/icons/coin.png" }] },
                { "name": "view", "rect": { "position": [300, 0] }, "components": [
                    { "type": "UILib.RawImage", "Texture": "@ui/texture/photos/lake.png" },
                    { "type": "AudioSource", "Clip": "@sound/creak.wav" }] } ] }
            """,
        // Clear but for its middle.
        ["lamp"] = """
            { "name": "lamp", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] }, "children": [
                { "name": "light", "rect": { "size": [200, 200] }, "components": [
                    { "type": "UILib.Image", "Sprite": "@ui/atlas/round/lamp.png", "AlphaThreshold": 0.5 }] }] }
            """,
        ["broken"] = """
            { "name": "broken", "rect": { "anchors": [0, 0, 1, 1], "size": [0, 0] },
              "bind": ["one:UILib.Image", "two:UILib.Image", "photo:UILib.RawImage", "text:UILib.Text"],
              "children": [
                { "name": "one", "sprite": "shapes/nothing" },
                { "name": "two", "sprite": "nowhere/red" },
                { "name": "photo", "picture": "photos/nothing" },
                { "name": "text", "label": { "Text": "12", "font": "nofont" } } ] }
            """,
    };

    /// <summary>By their paths in the package.</summary>
    public static IReadOnlyDictionary<string, byte[]> Files => Packed.Value;

    /// <summary>
    /// ToDictionary reads every file at once, so nothing refers to the temporary folder any more
    /// when it is disposed on return. A lazy sequence in its place would look for files that have
    /// gone.
    /// </summary>
    static Dictionary<string, byte[]> Pack()
    {
        using var folder = new TemporaryFolder();
        var (game, output) = (folder["game"], folder["out"]);
        foreach (var (name, text) in Views)
            Write($"ui/view/test/{name}.json", System.Text.Encoding.UTF8.GetBytes(text));
        // Each picture has a colour of its own, so that a test can tell from a pixel which one is
        // shown: a pressed door is green instead of red.
        Write("ui/atlas/shapes/red.png", Picture(new Colour(1, 0, 0)));
        Write("ui/atlas/shapes/green.png", Picture(new Colour(0, 1, 0)));
        Write("ui/atlas/icons/coin.png", Picture(new Colour(1, 1, 0)));
        // A margin of 4 paints only pixels 4 to 11 of 16 in each direction. On the 200 units of
        // the lamp's image that is the middle 100, and a quarter stays clear on each side.
        Write("ui/atlas/round/lamp.png", Picture(new Colour(1, 1, 1), margin: 4));
        // Settings for a picture lie beside it under its full name plus .json. The lamp needs its
        // picture readable, since its AlphaThreshold of 0.5 makes clicks depend on single pixels.
        Write("ui/atlas/round/lamp.png.json", """{ "readable": true }"""u8.ToArray());
        Write("ui/texture/photos/lake.png", Picture(new Colour(0, 0, 1)));
        // The sound is saved straight to its path and not through Write, so its folder is made
        // first.
        Directory.CreateDirectory(Path.Combine(game, "sound"));
        // 800 samples at 8000 a second are a tenth of a second of silence; the tests look only at
        // the clip's name.
        WavFileWriter.Save(Path.Combine(game, "sound/creak.wav"), new float[800], 1, 8000);
        // The font carries no glyphs of its own but names a font file of the system.
        Write("ui/font/digits.json", """{ "system": "wqy-microhei.ttc" }"""u8.ToArray());
        // The game is packed from two source folders: the Defaults beside the test program and the
        // one just filled.
        var sources = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game);
        new GamePacker(sources, output, new PackOptions()).Pack();
        var root = Path.Combine(output, "package");
        string[] folders = ["res/ui", "res/sound"];
        // Only the interface, the sounds and the manifest are kept of what was packed. The keys
        // start with a slash and are relative to the package, as in /res/ui/atlas/shapes.ab, and
        // tests look files up by exactly this form.
        return folders.SelectMany(folder =>
                Directory.EnumerateFiles(Path.Combine(root, folder), "*", SearchOption.AllDirectories))
            .Append(Path.Combine(root, "res/manifest.ab"))
            .ToDictionary(path => "/" + Path.GetRelativePath(root, path), File.ReadAllBytes);

        void Write(string path, byte[] bytes) => ResourceWorld.Put(Path.Combine(game, path), bytes);
    }

    /// <summary>
    /// Pixels within the margin are never written. With a margin of 8 or more the loops would not
    /// run at all, and the picture would stay blank.
    /// </summary>
    static byte[] Picture(Colour colour, int margin = 0)
    {
        var picture = new Picture(16, 16, TextureFormat.Rgba32);
        for (var x = margin; x < 16 - margin; x++)
            for (var y = margin; y < 16 - margin; y++)
                picture[x, y] = colour;
        return Engine.PictureFile.EncodePng(picture);
    }
}
