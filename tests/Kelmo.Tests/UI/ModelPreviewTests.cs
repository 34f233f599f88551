/*
 * Checks ModelPreview, which draws models and pictures over a part of the screen, mostly by
 * driving it from Lua and comparing screenshots. Each test runs its body through engine.Run and
 * gets a world from Begin, which loads the Lua helpers open and add. Scripts and C# share the Lua
 * globals: ready holds the spawned entities, and add works on the global preview, so a test must
 * assign preview before it calls add. A typical test takes a plain picture, changes one thing,
 * looks again and asks ModelViewWorld.Changed for the rectangle that differs, where default means
 * no difference.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// Tests in one xunit collection do not run in parallel with each other, which matters because they
/// share the engine's static state such as Camera.Main, Screen and EntityManager.Current. The
/// EntityGame fixture is made once for the class and serves all its tests.
/// </summary>
[Collection("Engine")]
public sealed class ModelPreviewTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>A preview of 400 x 600 units, 200 to the left of the middle.</summary>
    const string Open = """
        function open(distance)
            local object = Engine.SceneObject.New('preview')
            object.Transform.Position = Vector3.New(500, 0, 0)
            local preview = object:AddComponent(ModelPreview.BoundType())
            preview:SetCameraParams(false, 0.1, 50, 90, Vector3.New(0, 1.5, distance), Vector3.New(10, 180, 0), 30, 2,
                Vector3.New(-200, 0, 0), Vector3.New(400, 600, 0))
            return preview
        end

        function add(entity)
            assert(preview:AddModel(entity) == entity)
            entity:SetLocalPosition(0, 0, 0)
        end
        """;

    [Fact]
    public void Models_with_shadow_and_glow_stand_before_pictures_over_the_village() => engine.Run(() =>
    {
        using var world = Begin("hero", "stag", "farmer");
        // The third entity stays outside the preview and gets a plane shadow of its own, so the
        // later steps can tell whether the preview's shadow settings leak into the scene.
        world.Run("ready[3]:SetPositionXYZ(2, 0, -5)");
        var withoutShadow = world.Look();
        world.Run("""
            CharacterPlaneShadow.Instance():Enable(true, Colour.New(0, 0, 0.1, 0.6), Vector4.New(3, -4, -1, 0),
                2 ^ ready[3]:GetModelNode().Layer, ready[3])
            """);
        world.Frames(3);
        var plain = world.Look();
        // The outer shadow has to be visible here. Otherwise the comparison with plain at the end
        // could not notice that it had been lost.
        Assert.NotEqual(default, ModelViewWorld.Changed(withoutShadow, plain));
        world.Run("""
            preview = open(5)
            paper = preview:CreateRawImage(nil, Vector3.New(300, 400, 0), Vector3.New(-200, 0, 0))
            local card = Engine.Texture2D.New(1, 1)
            card:SetPixel(0, 0, Colour.New(0.9, 0.8, 0.6, 1))
            card:Apply()
            paper.Texture = card
            """);
        var picture = world.Look();
        // On a screen of 1280 x 720 the centre is (640, 360). Shifted by -200 the picture's centre
        // is at 440, so 300 x 400 units begin at 440 - 150 = 290 and 360 - 200 = 160.
        Assert.Equal(new Rect(290, 160, 300, 400), ModelViewWorld.Changed(plain, picture));

        // The shadow is switched off explicitly first, so that the next two pictures differ by the
        // shadow alone. The model is then expected around column 440, the centre of the preview.
        world.Run("add(ready[1]) preview:SetShadow(false, Colour.New(0, 0, 0, 0.5), Vector4.New(1, 2, 1, 0))");
        var model = world.Look();
        var hero = ModelViewWorld.Changed(picture, model);
        Assert.InRange(hero.X + hero.Width / 2, 420, 460);
        world.Run("preview:SetShadow(true, Colour.New(0, 0, 0, 0.5), Vector4.New(1, 2, 1, 0))");
        world.Frames(1);
        var shadow = world.Look();
        var shade = ModelViewWorld.Changed(model, shadow);
        Assert.True(shade.Width > 30 && shade.Y + shade.Height < hero.Y + hero.Height / 2, $"{shade}");
        world.Run("""
            preview:SetBloomParams(8, 0.4, 0.2, 0, 7, Colour.New(0, 0, 0, 0), false)
            preview:SetCameraBloomEnabled(true)
            """);
        var all = world.Look("preview.png");
        Assert.True(ModelViewWorld.Changed(shadow, all).Width > 40);

        // The scene and the shadow out there stay as they are.
        var changed = ModelViewWorld.Changed(plain, all);
        // The preview is 400 units wide around column 440 and so covers 240 to 640. A change
        // outside these columns would mean that the preview's shadow or glow had touched the
        // scene.
        Assert.True(changed.X >= 240 && changed.X + changed.Width <= 640, $"{changed}");
        // With both cameras off the screen must equal plain, which was taken before the preview
        // existed. This also shows that nothing was left altered in the scene or its shadow.
        world.Run("preview:SetCamerasEnabled(false, false)");
        Assert.Equal(default, ModelViewWorld.Changed(plain, world.Look()));
    });

    [Fact]
    public void Edges_fade_into_what_lies_beneath() => engine.Run(() =>
    {
        // The main camera draws no layers and clears to white, so the background is even and a
        // difference at a pixel depends on how strongly the preview covers it.
        using var world = Begin("hero");
        (Camera.Main!.ClearMode, Camera.Main.BackgroundColour, Camera.Main.CullingMask) = (ClearMode.Colour, Colour.White, 0);
        var plain = world.Look();
        world.Run("""
            preview = open(5)
            preview:SetShadow(false, Colour.New(0, 0, 0, 0), Vector4.New(0, 1, 0, 0))
            add(ready[1])
            ready[1]:SetScale(40)
            ready[1]:SetLocalPosition(0, -20, -30)
            """);
        // Each material is replaced by an unlit one of a single colour, since light and texture
        // would otherwise make the differences along the row uneven. The number of materials per
        // renderer stays the same.
        foreach (var renderer in EntityManager.Current.GetEntity(1)!.GetModelNode()!.ComponentsBelow<Renderer>())
            renderer.SharedMaterials =
                [.. renderer.SharedMaterials.Select(_ => new Material(Shader.Find("Unlit")!) { Colour = new Colour(1, 0, 1) })];
        var picture = world.Look();
        // The local function captures the variable picture and not its value, so after the
        // assignment further down it measures the new picture. Row 360 is the middle of the
        // screen.
        int At(int x) => ModelViewWorld.Difference(plain, picture, x, 360);
        Assert.InRange(At(240), 0, 3);
        Assert.InRange(At(639), 0, 3);
        // The preview spans columns 240 to 639 and its centre is at 440. Cover grows from almost
        // nothing at the edge towards the centre, even though the script has set no fadeout.
        Assert.True(At(265) < At(290) && At(290) < At(320) && At(320) < At(440));

        // With the fadeout off the edge is hard: column 241 is clearly covered, while 239, just
        // outside the preview, keeps its exact background.
        world.Run("preview:SetCameraFadeout(false, 100)");
        picture = world.Look();
        Assert.True(At(241) > 50 && At(239) == 0);
    });

    /// <summary>
    /// Expected values are fractions of the screen. At 1280 x 720 the left edge is (640 + 100 -
    /// 200) / 1280 = 0.421875 and the lower bound of y is (360 - 300) / 720 = 0.083333. At 1920 x
    /// 1080 units grow by 1.5 and the fractions stay. At 1280 x 960 units do not grow, so the
    /// height becomes 600 / 960 = 0.625.
    /// </summary>
    [Theory]
    [InlineData(1280, 720, 0.421875f, 0.083333f, 0.3125f, 0.833333f)]
    [InlineData(1920, 1080, 0.421875f, 0.083333f, 0.3125f, 0.833333f)]
    [InlineData(1280, 960, 0.421875f, 0.1875f, 0.3125f, 0.625f)]
    public void It_keeps_its_part_of_the_screen(int width, int height, float x, float y, float w, float h) => engine.Run(() =>
    {
        using var world = Begin();
        var preview = new SceneObject("preview").AddComponent<ModelPreview>();
        preview.SetCameraParams(false, 0.1f, 50, 90, default, default, 30, 2, new(100, 0, 0), new(400, 600, 0));
        ModelViewWorld.SetSize(width, height);
        world.Frames(1);
        foreach (var camera in preview.GetModelRoot()!.ComponentsBelow<Camera>())
        {
            var part = camera.ViewportRect;
            Assert.Equal((x, y, w, h), (part.X, part.Y, part.Width, part.Height), Near);
        }

        static bool Near((float, float, float, float) one, (float, float, float, float) other) =>
            MathF.Abs(one.Item1 - other.Item1) + MathF.Abs(one.Item2 - other.Item2)
                + MathF.Abs(one.Item3 - other.Item3) + MathF.Abs(one.Item4 - other.Item4) < 1e-5f;
    });

    [Fact]
    public void Players_turn_models_and_wheels_turn_them_by_themselves() => engine.Run(() =>
    {
        using var world = Begin("hero");
        // The drag settings are given before the model is added, so AddModel has to pass them on
        // to the ModelDragRotate it puts on the model's node. Assigning a number to a boolean
        // field must raise an error in Lua.
        world.Run("""
            preview = open(5)
            preview:SetDragRotate(false, 3, false)
            add(ready[1])
            node = ready[1]:GetModelNode()
            turning = node:FindComponent('ModelDragRotate')
            assert(turning.rotationSpeed == 3 and turning.isRotateYAxis == false)
            assert(not pcall(function() turning.isRotateYAxis = 1 end))
            """);
        world.Frames(2);
        world.MoveTo(440, 330);
        world.Press(true);
        var before = Yaw();
        world.MoveTo(460, 330);
        // Dragging 20 pixels at speed 3 turns by -6 degrees, a tenth of a degree per pixel and
        // unit of speed. IEEERemainder brings the difference into -180 to 180, so a step across 0
        // or 360 does no harm.
        Assert.Equal(-6, MathF.IEEERemainder(Yaw() - before, 360), 0.01f);
        // Setting the drag again while the button is held ends the drag under way: 20 more pixels
        // leave the angle at -6.
        world.Run("preview:SetDragRotate(false, 3, false)");
        world.MoveTo(480, 330);
        Assert.Equal(-6, MathF.IEEERemainder(Yaw() - before, 360), 0.01f);
        world.Press(false);

        // The wheel turns by its speed once per frame, so three frames at the default of 2 give 6
        // degrees. Once switched off it must stand still, whatever its new speed is.
        world.Run("wheel = node:AddComponent(ModelRotateHelp.BoundType()) assert(wheel.mSwitch and wheel.mRotateSpeed == 2)");
        before = Yaw();
        world.Frames(3);
        Assert.Equal(6, MathF.IEEERemainder(Yaw() - before, 360), 0.01f);
        world.Run("wheel:SetRotateSpeed(-10) wheel:SetSwitch(false)");
        world.Frames(3);
        Assert.Equal(6, MathF.IEEERemainder(Yaw() - before, 360), 0.01f);

        float Yaw() => world.Get<float>("ready[1]:GetEulerAngles().y");    });

    [Fact]
    public void Mirrored_cameras_see_the_other_side_of_faces() => engine.Run(() =>
    {
        using var world = Begin();
        var plain = world.Look();
        var helper = Camera.Main!.SceneObject.AddComponent<AvatarReflectionCamHelper>();
        Assert.NotEqual(default, ModelViewWorld.Changed(plain, world.Look()));
        // InvertCulling is global to the engine. If the helper left it set after its camera had
        // drawn, whatever is drawn next would show the wrong side of its faces.
        Assert.False(Graphics.InvertCulling);
        helper.Enabled = false;
        Assert.Equal(default, ModelViewWorld.Changed(plain, world.Look()));
    });

    [Fact]
    public void Pictures_come_from_bundles_and_files() => engine.Run(() =>
    {
        // Declared before the world, so it is disposed after it: the files must outlast the world
        // that loads from them.
        using var more = new PackedGame();
        var card = new Texture2D(2, 2);
        card.SetPixels(Enumerable.Repeat(new Colour(1, 0, 0), 4).ToArray());
        more.Write("ui/texture/cards/red.png", card.EncodePng());
        more.Write("image/card.png", card.EncodePng());
        using var world = Begin();
        world.Install(more);
        // Loading takes time, so the texture is still nil right after the call. The images gone
        // and late are removed while they wait; they must leave rawImages at once, and the
        // callback of gone would raise an error if it were still called.
        world.Run("""
            preview, size, place = open(5), Vector3.New(100, 100, 0), Vector3.New(0, 0, 0)
            one = preview:CreateRawImageByName('cards', 'red', size, place, function() come = true end)
            two = preview:CreateDownloadedRawImage('card', size, place)
            gone = preview:CreateRawImageByName('cards', 'red', size, place, function() error('nobody waits for it') end)
            late = preview:CreateDownloadedRawImage('card', size, place)
            preview:RemoveRawImage(gone)
            preview:RemoveRawImage(late)
            assert(one.Texture == nil and preview.rawImages.Count == 2)
            """);
        world.RunUntil("come and one.Texture ~= nil and two.Texture ~= nil");
        // The images are cleared first and given two frames to go, then the clock passed to Expire
        // is set 1000 ahead so that resources no longer in use can run out.
        world.Run("preview:Clear() preview = nil");
        world.Frames(2);
        UIResManager.Current.Expire(GameClock.RealTime + 1000);
    });

    [Fact]
    public void A_cleared_preview_leaves_nothing_behind_and_says_so() => engine.Run(() =>
    {
        using var world = Begin("hero");
        world.Run("""
            done = true
            function openAndClose()
                local preview = open(5)
                preview:SetCameraBloomEnabled(true)
                preview:CreateRawImage(nil, Vector3.New(10, 10, 0), Vector3.New(0, 0, 0))
                assert(preview:AddModel(nil) == nil and preview:AddModel(SceneEntity.New()) == nil)
                preview:AddModel(ready[#ready])
                preview:Clear()
                assert(preview.models == nil and preview.rawImages == nil and preview:GetModelRoot() == nil)
                for _, call in ipairs {
                    function() preview:AddModel(ready[1]) end,
                    function() preview:CreateRawImage(nil, Vector3.New(1, 1, 0), Vector3.New(0, 0, 0)) end,
                    function() preview:SetCamerasEnabled(true, true) end,
                    function() preview:Clear() end } do
                    local ok, message = pcall(call)
                    assert(not ok and message:match('preview'), message)
                end
                Engine.SceneObject.DestroyNow(preview.SceneObject)
            end
            """);
        // The first ten rounds fill pools and caches, so that their growth is not taken for a
        // leak. Each round ends one hero and spawns another, hence a hundred more rounds must give
        // the same count.
        var before = Round(10);
        Assert.Equal(before, Round(100));

        (int, int, int, int) Round(int times)
        {
            for (var i = 0; i < times; i++)
            {
                var used = Model();
                // Clear ends the entity that was added, and its model node is reused for the next
                // hero. The spawn finishes later, so the script stores the length of ready before
                // it and the test waits for the list to grow.
                world.Run("openAndClose() count = #ready spawn('hero', 2, 5)");
                world.RunUntil("#ready > count");

                // As good as new, for no script has held it.
                Assert.Same(used, Model());
            }

            return world.Count();
        }

        SceneObject? Model() => world.Get<SceneEntity>("ready[#ready]").GetModelNode();
    });

    [Fact]
    public void Odd_wishes_and_entities_that_go_do_no_harm() => engine.Run(() =>
    {
        using var world = Begin("hero", "stag");
        world.Run("preview = open(5) add(ready[1]) preview:SetCameraBloomEnabled(true)");
        // The sizes are pasted into the script as text, so Lua works out 0 / 0 itself and passes
        // on a value that is not a number.
        foreach (var size in new[] { "0", "-1", "100000", "0 / 0" })
        {
            world.Run($"""
                local odd, none = Vector3.New({size}, {size}, {size}), Colour.New(0, 0, 0, 0)
                preview:SetCameraParams(false, {size}, {size}, 90, odd, odd, {size}, {size}, odd, odd)
                preview:SetBloomParams({size}, {size}, {size}, {size}, {size}, none, false)
                preview:SetCameraFadeout(true, {size})
                preview:SetShadow(true, none, Vector4.New({size}, 0, 0, 0))
                preview:CreateRawImage(nil, odd, odd)
                """);
            world.Frames(2);
            // The other parameters are sensible here, so that the odd value in the eighth place
            // reaches the drawing without being hidden by an equally odd screen area.
            world.Run("preview:SetCameraParams(true, 0.1, 9, 90, Vector3.New(0, 0, 0), Vector3.New(0, 0, 0), 30, "
                + $"{size}, Vector3.New(0, 0, 0), Vector3.New(100, 100, 0))");
            world.Frames(2);
        }

        // Who ends meanwhile is not ended again, nor whoever has its place then.
        world.Run("ready[1]:Release() again = spawn('stag', 2, 3)");
        world.RunUntil("#ready == 3");
        // The spawn has reused the very object that was released, so the preview still refers to
        // it although it now stands for someone else. ClearModels must spare it, and RemoveModel
        // must spare an entity that was never added. After a proper add, RemoveModel does end it.
        world.Run("""
            assert(ready[3] == ready[1])
            preview:SetDragRotate(true, 2, true)
            preview:RemoveModel(nil)
            preview:RemoveModel(ready[2])
            preview:ClearModels()
            assert(again:GetModelNode() ~= nil and ready[2]:GetModelNode() ~= nil)
            add(again)
            preview:RemoveModel(again)
            assert(again:GetModelNode() == nil)
            """);
        world.Frames(2);
    });

    /// <summary>
    /// The caller owns the returned world and must dispose it, as the tests do with using.
    /// </summary>
    ModelViewWorld Begin(params string[] models)
    {
        var world = new ModelViewWorld(game, models);
        world.Run(Open);
        return world;
    }
}
