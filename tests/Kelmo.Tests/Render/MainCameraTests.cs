/*
 * Checks the picture effects of the main camera by comparing whole frames. Most tests build a
 * StillVillage, keep a plain picture from Look, switch effects through scripts and measure the
 * greatest difference of a colour byte. Since nothing in the village moves, a difference comes
 * from the effect under test; up to 1 is allowed where a picture merely passes through the
 * effects. The bodies run through EngineThread, and disposing the village ends its world, so each
 * test starts with a new one.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class MainCameraTests(EngineThread engine)
{
    /// <summary>
    /// Keep one call to a line: a test splits this text and runs the lines one by one.
    /// </summary>
    const string AllOn = """
        ScreenEffectManager.SetHeightFog(true, 8, 2, 60, 10, 3, Colour.New(1, 1, 1, 1), false, true)
        ScreenEffectManager.SetFxaa(true)
        ScreenEffectManager.SetBloom(true, 5, 0.8, 0.2, 0.5, 8, Colour.New(0, 0, 0, 0), false)
        ScreenEffectManager.SetBloomExtra(true, { 0, 0, 10, 0, 0, 0, 10, 5, 0 })
        ScreenEffectManager.SetColourScreen(true, 0.5, 1.1, 1.2)
        """;

    /// <summary>
    /// Has to run as one script, because the local named none is gone when a script ends. It names
    /// neither Fxaa nor the extra bloom, yet the picture must be plain again after it.
    /// </summary>
    const string AllOff = """
        local none = Colour.New(0, 0, 0, 0)
        ScreenEffectManager.SetHeightFog(false, 0, 0, 0, 0, 0, none, false, false)
        ScreenEffectManager.SetBloom(false, 0, 0, 0, 0, 0, none, false)
        ScreenEffectManager.SetColourScreen(false, 0, 0, 0)
        ScreenEffectManager.SetLut(false, nil, nil, 0)
        """;

    [Fact]
    public void Switched_off_it_shows_what_the_camera_sees() => engine.Run(() =>
    {
        using var village = new StillVillage();
        var plain = StillVillage.Look();
        // With this switch on, the picture takes the way through the effects although none of them
        // is to change it, so rounding may cost one step of 255.
        village.Run("ScreenEffectManager.SetNoOpSwitch(true)");
        Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);
        // The two lines left out are not expected to change the picture by more than 20 when they
        // run alone.
        foreach (var line in AllOn.Split('\n').Where(static line => !line.Contains("Fxaa") && !line.Contains("Extra")))
        {
            village.Run(line);
            Assert.True(StillVillage.Difference(plain, StillVillage.Look()) > 20, line);
            village.Run(AllOff);
            Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);
        }

        village.Run("ScreenEffectManager.RemoveEffect()");
        // Once the effects are removed the match must be exact, and no pass may remain on the
        // camera.
        Assert.Equal(plain, StillVillage.Look());
        Assert.Empty(StillVillage.Eye.Components(typeof(PicturePass)));
    });

    [Fact]
    public void A_camera_may_fill_a_part_of_the_screen() => engine.Run(() =>
    {
        using var village = new StillVillage();
        // On a screen of 320 by 180 this covers columns 80 to 239 and the rows from 36 up, so an
        // effect that took the whole screen for its picture would shift or stretch the view.
        Camera.Main!.ViewportRect = new Rect(0.25f, 0.2f, 0.5f, 0.8f);
        var plain = StillVillage.Look();
        village.Run("CameraEffectControl.SetGrayScreen(true)");
        var grey = StillVillage.Look();
        // Factors of 1 change no colour, so this only adds a second effect behind the grey one. It
        // stays on while the grey is taken away, and the plain picture must still come out.
        village.Run("ScreenEffectManager.SetColourScreen(true, 1, 1, 1)");
        Assert.InRange(StillVillage.Difference(grey, StillVillage.Look()), 0, 1);
        village.Run("CameraEffectControl.SetGrayScreen(false)");
        Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);
    });

    [Fact]
    public void Everything_works_together_while_the_window_changes() => engine.Run(() =>
    {
        using var village = new StillVillage();
        var plain = StillVillage.Look();
        village.Run(AllOn + """

            CameraEffectControl.SetGrayScreen(true)
            CameraEffectControl.SetRapidBlur(true)
            """);
        CameraEffectControl.Current.SetRainLight(2, 1, 4);
        StillVillage.Step(3);
        var pictures = CountPictures();
        // Covers a tall, a tiny and a very flat screen, where halving a side for a smaller picture
        // soon reaches zero. The usual size comes last.
        foreach (var size in new[] { (64, 300), (1, 1), (1280, 3), (StillVillage.Width, StillVillage.Height) })
        {
            Runtime.Current.Rendering.ScreenSize = size;
            StillVillage.Step(2);
        }

        // Whoever drags the window's edge needs no more memory for it.
        for (var i = 0; i < 20; i++)
        {
            // Each step is a new width, from 320 down to 301. Pictures of the former size may
            // linger for a while, but twice the usual number is the limit; without reuse or
            // release it would grow with each width.
            Runtime.Current.Rendering.ScreenSize = (StillVillage.Width - i, StillVillage.Height);
            StillVillage.Step();
            Assert.InRange(CountPictures(), 0, pictures * 2);
        }

        // Look's helpers cut rows by the constant width and height, so the usual size must be back
        // before a picture is taken.
        Runtime.Current.Rendering.ScreenSize = (StillVillage.Width, StillVillage.Height);
        Assert.True(StillVillage.ShowsPanel(StillVillage.Look()));
        // After 40 frames at one size, leftovers of the other sizes must have been released.
        StillVillage.Step(40);
        Assert.InRange(CountPictures(), 0, pictures);
        village.Run(AllOff + " CameraEffectControl.SetGrayScreen(false) CameraEffectControl.SetRapidBlur(false)");
        Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);

        static int CountPictures() =>
            Runtime.Current.Objects.All<RenderTexture>().Count(static picture => picture.IsCreated());
    });

    [Theory]
    [InlineData(0, 0.53f, 0.17f)]
    [InlineData(1, 0.44f, 0)]
    [InlineData(2, 0.17f, 0.17f)]
    public void Fog_thickens_with_distance_and_lies_low(int mode, float far, float near) => engine.Run(() =>
    {
        _ = new Client();
        // Odd sides give the screen a middle column, 50, and a middle row, 25; the pixels read
        // below lie just right and left of that column.
        Runtime.Current.Rendering.ScreenSize = (101, 51);
        var eye = new SceneObject("Eye", typeof(Camera), typeof(PostRenderEffect), typeof(FogPass)) { Tag = "MainCamera" };
        // Each wall is 200 wide and centred 100 to its side, so the two meet at x = 0: the right
        // one is 100 away, the left one 40. Both are black, so the brightness that is read comes
        // from the fog alone.
        foreach (var (side, distance) in new[] { (1, 100), (-1, 40) })
        {
            var wall = Scenery.Quad(Colour.Black, new Vector3(side * 100, 0, distance));
            wall.Transform.LocalScale = new Vector3(200, 400, 1);
        }

        var fog = eye.FindComponent<FogPass>()!;
        (fog.mode, fog.startHeight) = (mode, 2);
        Runtime.Current.Step();
        // Mode 1 grows with distance and mode 2 is the same for both walls. Mode 0 fits the two
        // laid over each other: what shines through is multiplied, so the far wall has 1 - (1 -
        // 0.44) * (1 - 0.17) = 0.535 and the near one keeps 0.17.
        Assert.Equal(far, Scenery.PixelOf(null, 51, 25).R / 255f, 0.02f);
        Assert.Equal(near, Scenery.PixelOf(null, 49, 25).R / 255f, 0.02f);
    });

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Edges_are_smooth_without_fog_too(float brightness) => engine.Run(() =>
    {
        using var village = new StillVillage();
        var eye = Camera.Main!;
        (eye.CullingMask, eye.ClearMode, eye.BackgroundColour) = (1 << 31, ClearMode.Colour, Colour.Black);
        // A brightness of 4 goes beyond white, so smoothing has to work with the colours as they
        // are shown; otherwise the edge would stay hard.
        var wall = Scenery.Quad(Colour.White * brightness);
        wall.SceneObject.Layer = 31;
        wall.Transform.SetParent(eye.Transform, false);
        // Half of the width of 100 puts the right edge on the camera's line of sight. The turn by
        // 10 degrees then slants it by about one column in six rows, which makes the stairs that
        // are to be smoothed.
        wall.Transform.LocalPosition = new Vector3(-50, 0, 10);
        wall.Transform.LocalScale = new Vector3(100, 100, 1);
        wall.Transform.RotateAround(eye.Transform.Position, eye.Transform.Forward, 10);
        var plain = StillVillage.Look();
        // Fog of strength 0 with smoothing off must not alter a single byte.
        village.Run("ScreenEffectManager.SetHeightFog(true, 0, 2, 60, 10, 3, Colour.New(1, 1, 1, 1), false, false)");
        Assert.Equal(plain, StillVillage.Look());

        village.Run("ScreenEffectManager.SetFxaa(true)");
        // The picture is grey, so the first of three bytes stands for the pixel; this gives 160
        // rows of 320 values, as the panel's rows are cut off.
        var rows = StillVillage.Scene(StillVillage.Look()).Where(static (_, i) => i % 3 == 0).Chunk(StillVillage.Width).ToArray();
        // White lies left and black right, so a row may only fall. At most two pixels may lie
        // between, which rules out a broad blur, and at least a third of the rows need a clear
        // middle grey, which rules out a hard edge.
        Assert.All(rows, static row => Assert.Equal(row.OrderDescending(), row));
        Assert.All(rows, static row => Assert.InRange(row.Count(static grey => grey is > 0 and < 255), 0, 2));
        Assert.InRange(rows.Count(static row => row.Any(static grey => grey is > 40 and < 215)), rows.Length / 3, rows.Length);
    });

    [Fact]
    public void A_table_replaces_colours() => engine.Run(() =>
    {
        using var resources = new ResourceWorld();
        using var game = new PackedGame();
        game.Write("ui/texture/tables/same.png", Table(static colour => colour));
        game.Write("ui/texture/tables/negative.png", Table(static colour => Colour.White - colour));
        game.Write("ui/texture/tables/odd.png", new Texture2D(100, 7).EncodePng());
        using var village = new StillVillage();
        game.Install(resources);
        var plain = StillVillage.Look();
        // The table has only 16 steps for a channel and the values between are mixed, so a little
        // more than 1 is allowed.
        Assert.InRange(StillVillage.Difference(plain, With("'tables', 'same', 1")), 0, 3);
        var negative = plain.Select(static part => (byte)(255 - part)).ToArray();
        Assert.InRange(StillVillage.Difference(negative, With("'tables', 'negative', 1")), 0, 3);
        // A strength of 0, a table of the wrong shape, one that does not exist and a missing name
        // must all leave the picture plain.
        string[] useless = ["'tables', 'negative', 0", "'tables', 'odd', 1", "'tables', 'none', 1", "'none', nil, 1"];
        foreach (var wish in useless)
            Assert.InRange(StillVillage.Difference(plain, With(wish)), 0, 1);

        byte[] With(string table)
        {
            village.Run($"ScreenEffectManager.SetLut(true, {table})");
            return StillVillage.Look();
        }
    });

    [Fact]
    public void A_script_colours_the_whole_screen_and_hears_of_everything() => engine.Run(() =>
    {
        using var village = new StillVillage();
        UIRoot.Current.Init();
        // Play takes its functions in another order than they are called in. The material is set
        // on the shared quad, so the second play further down is red without setting it again.
        village.Run("""
            log, look = {}, { name = 'look' }
            local function note(text) return function(self) log[#log + 1] = self.name .. ' ' .. text end end
            assert(ScreenEffectBase.render == nil)
            effect = ScreenEffectBase.Play(look, note('draws'), note('begins'), note('ends'), note('goes'), note('has drawn'),
                note('frame'), note('late'))
            ScreenEffectBase.render.SharedMaterial = Engine.Material.New(Engine.Shader.Find('Unlit'))
            ScreenEffectBase.render.SharedMaterial.Colour = Colour.New(1, 0, 0, 1)
            """);
        // This takes exactly one frame, so the log checked later holds each call once; another
        // Look before the effect is disabled would add entries.
        AssertRed();
        village.Run("""
            effect.Enabled = false
            Engine.SceneObject.Destroy(effect)
            """);
        Assert.Contains(StillVillage.Scene(StillVillage.Look()).Chunk(3), static pixel => pixel[1] > 0);
        // gsub also returns a count, which the assignment to one name drops.
        village.Run("""
            log = table.concat(log, ', '):gsub('look ', '')
            assert(log == 'begins, frame, late, draws, has drawn, ends, goes', log)
            """);

        // Wherever a script has taken the quad, the next play covers the screen again.
        village.Run("""
            local place = ScreenEffectBase.render.Transform
            place:SetParent(Engine.SceneObject.New('far away').Transform, false)
            place.Position, place.LocalScale = Vector3.New(500, 0, 0), Vector3.New(0.1, 0.1, 0.1)
            place.EulerAngles = Vector3.New(0, 90, 0)
            local none = function() end
            ScreenEffectBase.Play({}, none, none, none, none, none, none, none)
            """);
        AssertRed();

        static void AssertRed() => Assert.All(
            StillVillage.Scene(StillVillage.Look()).Chunk(3), static pixel => Assert.Equal([255, 0, 0], pixel));
    });

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Photographs_are_upright_and_can_be_kept(bool hasPasses) => engine.Run(() =>
    {
        using var folder = new TemporaryFolder();
        using var village = new StillVillage();
        ClientPaths.PersistentRoot = folder["client"];
        if (hasPasses)
            village.Run("ScreenEffectManager.SetColourScreen(true, 1, 1, 1)");
        var plain = StillVillage.Look();
        // Without an image nothing is captured, so there is nothing to save and the name is empty.
        // The later capture is saved under its width, its height and a number.
        village.Run("""
            image = Engine.SceneObject.New('photo'):AddComponent(UILib.RawImage.BoundType())
            ClientUtil.CaptureScreen(nil)
            assert(ClientUtil.SaveScreenshot() == '')
            ClientUtil.CaptureScreen(image, nil, 320, 180)
            name = ClientUtil.SaveScreenshot()
            assert(name:match('^320_180_%d+%.png$') and image.Texture.Width == 320)
            """);
        var kept = new Texture2D(1, 1);
        // Exactly one file may be there, which also shows that the empty save wrote none.
        Assert.True(kept.LoadImage(File.ReadAllBytes(Assert.Single(Directory.GetFiles(ScreenshotHelper.Folder)))));
        // Alpha is dropped to match the three bytes a pixel of Look. Both start with the bottom
        // row, so an upside-down photograph would differ.
        var pixels = kept.GetPixels32().SelectMany(static pixel => new[] { pixel.R, pixel.G, pixel.B }).ToArray();
        Assert.InRange(StillVillage.Difference(plain, pixels), 0, 1);

        // A square one shows the middle, and nobody is thinner on it.
        const int side = StillVillage.Height;
        village.Run($"ClientUtil.CaptureScreen(image, nil, {side}, {side})");
        var square = ((Texture2D)SceneObject.Find("photo")!.FindComponent<RawImage>()!.Texture!).GetPixels32();
        // Takes columns 70 to 249, since (320 - 180) / 2 = 70, which is what a crop shows and a
        // squeezed picture does not.
        var middle = plain.Chunk(StillVillage.Width * 3).SelectMany(
            static row => row.Skip((StillVillage.Width - side) / 2 * 3).Take(side * 3).Chunk(3));
        // Leaves out the panel's 20 rows; of the other 28800 pixels at most 180 may differ clearly
        // in green.
        Assert.InRange(
            square.Zip(middle).Skip(StillVillage.PanelSide * side).Count(static pair => Math.Abs(pair.First.G - pair.Second[1]) > 20),
            0, side);
        Assert.InRange(StillVillage.Difference(plain, StillVillage.Look()), 0, 1);

        // Frames that nobody saw are on no photograph.
        StillVillage.Eye.Transform.Rotate(0, 20, 0);
        // These frames leave the screen as it was, so a photograph copied from it would still show
        // the view before the turn.
        StillVillage.Step(2);
        village.Run("ClientUtil.CaptureScreen(image, nil, 320, 180)");
        var turned = ((Texture2D)SceneObject.Find("photo")!.FindComponent<RawImage>()!.Texture!).Pixels.Bytes;
        Assert.InRange(StillVillage.Difference(turned, StillVillage.Look()), 0, 1);

        File.WriteAllText(folder["client/secret"], "");
        // Names that are empty, lead out of the folder or match no file must do nothing. Sides of
        // 0 and -1 must not raise an error either; the last capture, with side 1, proves that the
        // function still works.
        village.Run("""
            for _, wrong in ipairs { '', '..', '../secret', '/secret', 'no such file' } do
                ClientUtil.DeleteScreenshot(wrong)
            end
            ClientUtil.DeleteScreenshot(nil)
            ClientUtil.DeleteScreenshot(name)
            for _, side in ipairs { 0, -1, 1 } do ClientUtil.CaptureScreen(image, nil, side, side) end
            assert(image.Texture.Width == 1)
            """);
        Assert.Empty(Directory.GetFiles(ScreenshotHelper.Folder));
        Assert.True(File.Exists(folder["client/secret"]));
    });

    [Fact]
    public void Odd_wishes_do_no_harm() => engine.Run(() =>
    {
        using var village = new StillVillage();
        // Lists that are too short and a missing list while switching off are accepted; a missing
        // list while switching on has to raise a script error. The loop then sends zero, negative,
        // huge, undefined and infinite numbers.
        village.Run("""
            ScreenEffectManager.SetBloomExtra(true, { 1, 2, 3 })
            ScreenEffectManager.SetBloomExtra(false, nil)
            ScreenEffectManager.SetGlobalMatrix({ 1, 2, 3 })
            ScreenEffectManager.SetGlobalMatrix({ 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13 })
            assert(not pcall(ScreenEffectManager.SetBloomExtra, true, nil))
            ScreenEffectManager.SetFlareLayer(true)
            local white = Colour.New(1, 1, 1, 1)
            for _, value in ipairs { 0, -1, 1e6, 0 / 0, 1 / 0, -1 / 0 } do
                ScreenEffectManager.SetFogMode(value)
                ScreenEffectManager.SetHeightFog(true, value, value, value, value, value, white, true, false)
                ScreenEffectManager.SetBloom(true, value, value, value, value, value, white, true)
                ScreenEffectManager.SetBloomOption(value)
            end
            """);
        StillVillage.Step(2);
        StillVillage.Eye.AddComponent<Leaving>();
        StillVillage.Step(2);
        // The camera is gone by now, so the same calls must also run without one.
        village.Run(AllOn + AllOff + " ScreenEffectManager.RemoveEffect() ScreenEffectManager.SetFlareLayer(true)");
        StillVillage.Step();
    });

    static byte[] Table(Func<Colour, Colour> change)
    {
        const int side = 16;
        var table = new Texture2D(side * side, side, TextureFormat.Rgba32, mipChain: false);
        for (var i = 0; i < side * side * side; i++)
        {
            // The table holds 16 squares side by side: red grows within a square, green upwards
            // and blue from square to square. For i = 805, x is 37 and y is 3, so red is 5 / 15,
            // green 3 / 15 and blue 2 / 15, as 37 / 16 is cut to 2 before the division by 15.
            var (x, y) = (i % (side * side), i / (side * side));
            var colour = change(new Colour(x % side / 15f, y / 15f, x / side / 15f));
            // Takes over three channels only, so what the change did to alpha does not reach the
            // table.
            table.SetPixel(x, y, new Colour(colour.R, colour.G, colour.B));
        }

        return table.EncodePng();
    }

    /// <summary>Ends its camera while that is being drawn.</summary>
    public sealed class Leaving : ScriptComponent
    {
        /// <summary>
        /// Destroys at once, so the rest of the frame has to go on without the camera.
        /// </summary>
        protected internal override void OnBeforeRender() => DestroyNow(SceneObject);
    }
}
