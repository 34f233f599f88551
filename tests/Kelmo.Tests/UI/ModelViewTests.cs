/*
 * Checks ModelView, which shows an entity in an image of the user interface, together with the
 * manager that creates and releases views and the texture size they draw into. Each test runs
 * through engine.Run with a ModelViewWorld of its own, and most of the work is done in Lua, where
 * ready holds the spawned entities and views is the manager. Results are read back as screenshots
 * compared by ModelViewWorld.Changed, as values from world.Get, or as asserts within the scripts.
 * Pictures can be compared only at the same window size, and changes that need time are given
 * frames first.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// The collection keeps these tests from running beside others of the same name, since they change
/// the screen size, the main camera and the pool of entities. The fixture is shared by the tests of
/// this class.
/// </summary>
[Collection("Engine")]
public sealed class ModelViewTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    [Fact]
    public void A_hero_and_a_mount_stand_side_by_side_at_every_size_of_the_window() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero", "stag");
        // The third value is the number of pixels per unit, here the window's width divided by
        // 1280: 1920 / 1280 = 1.5 and 1024 / 1280 = 0.8.
        var sizes = new[] { (1280, 720, 1f), (1920, 1080, 1.5f), (1024, 768, 0.8f) };
        // The plain pictures are taken for all sizes before a view exists, as a later one would
        // already contain the figures. ToArray is needed because Select alone would wait until the
        // views were open.
        var plain = sizes.Select(size => Look(size.Item1, size.Item2)).ToArray();
        world.Run("show(ready[1], -300, 300, 500, 3.5) show(ready[2], 250, 400, 500, 7)");
        for (var i = 0; i < sizes.Length; i++)
        {
            var (width, height, scale) = sizes[i];
            var picture = Look(width, height, $"views-{width}x{height}.png");
            var changed = ModelViewWorld.Changed(plain[i], picture);
            // Dividing by the scale turns pixels into units from the centre. The left image
            // reaches from -300 - 150 = -450 and the right one to 250 + 200 = 450, so the figures
            // must lie within these bounds but need not fill them.
            Assert.InRange((changed.X - width / 2f) / scale, -450, -350);
            Assert.InRange((changed.X + changed.Width - width / 2f) / scale, 260, 450);
            Assert.InRange(changed.Height / scale, 250, 500);
            // Looks at the middle of the left image, for example column 640 - 300 = 340 at the
            // first size and 512 - 240 = 272 at the last.
            Assert.True(ModelViewWorld.Difference(plain[i], picture, (int)(width / 2f - 300 * scale), height / 2) > 20);
        }

        Picture Look(int width, int height, string? file = null)
        {
            ModelViewWorld.SetSize(width, height);
            world.Frames(2);
            return world.Look(file);
        }
    });

    /// <summary>The scene has hills above the place of the views.</summary>
    [Fact]
    public void What_lies_on_the_ground_lies_flat_at_the_feet() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero");
        // The collider is tilted by 30 degrees and lies on the ground layer. If the view let the
        // entity follow that slope, the up vectors of the feet and the shadow disc would lean away
        // from UnitY.
        var hill = new SceneObject("Hill", typeof(BoxCollider)) { Layer = GameDefines.Current.LayerGround };
        (hill.Transform.Position, hill.Transform.EulerAngles) = (new Vector3(0, 30, 0), new Vector3(30, 0, 0));
        hill.FindComponent<BoxCollider>()!.Size = new Vector3(100, 1, 100);
        world.Run("""
            hero = ready[1]
            hero:SetBlobShadow(true)
            hero:SetFollowGroundSlope(true)
            show(hero, 0, 300, 500, 3.5)
            """);
        var (feet, disc) = (world.Get<Transform>("hero:GetModelTransform()"), world.Get<Transform>("hero:GetBlobShadowNode().Transform"));
        Assert.Equal((Vector3.UnitY, Vector3.UnitY), (feet.Up, disc.Up));
        Assert.Equal(feet.Position, disc.Position);
    });

    [Fact]
    public void Nothing_of_the_dark_around_an_entity_shows_at_its_edges() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero");
        world.Run("hero = show(ready[1], 0, 300, 500, 3.5)");
        var white = new Material(Shader.Find("Unlit")!);
        // White figure, white background and a main camera that draws nothing else: any darkness
        // mixed in where the figure's edges are blended would lower a byte below 254.
        foreach (var renderer in EntityManager.Current.GetEntity(1)!.GetModelNode()!.ComponentsBelow<Renderer>())
            renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(_ => white)];
        (Camera.Main!.ClearMode, Camera.Main.BackgroundColour, Camera.Main.CullingMask) = (ClearMode.Colour, Colour.White, 0);
        Assert.All(world.Look().Bytes, static part => Assert.InRange(part, 254, 255));
        // On white a missing figure would pass as well. Against black its white has to turn up,
        // which shows that the view was drawn.
        Camera.Main.BackgroundColour = Colour.Black;
        Assert.Contains((byte)255, world.Look().Bytes);
    });

    [Fact]
    public void A_game_may_give_its_views_a_shape() => engine.Run(() =>
    {
        using var shapes = new PackedGame();
        var shape = new Texture2D(2, 1);
        shape.SetPixels([Colour.Black, Colour.White]);
        shapes.Write("image/model_view.png", shape.EncodePng());
        using var world = new ModelViewWorld(game, "hero");
        world.Install(shapes);
        var plain = world.Look();
        // The image is 300 wide around column 640 and covers 490 to 790. The black left pixel of
        // the shape hides and the white right one shows, so the change begins left of the middle,
        // where the two blend, and runs to the full edge at 790.
        world.Run("""
            view = views:Create(ready[1], 300, 500, 30, false, false, true)
            view:BindRawImage(image(0), false)
            """);
        var changed = ModelViewWorld.Changed(plain, world.Look());
        Assert.InRange(changed.X, 560, 639);
        Assert.Equal(790, changed.X + changed.Width);
    });

    [Fact]
    public void Players_turn_the_entity_and_clips_move_it() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero", "chest");
        world.Run("hero = show(ready[1], 0, 300, 500, 3.5)");
        world.Frames(2);
        var before = Yaw();
        world.MoveTo(640, 360);
        world.Press(true);
        world.MoveTo(660, 360);
        // The angle is taken again after the first movement, because part of that movement may go
        // into starting the drag. For it the test asks merely that the turn is not in the wrong
        // direction.
        var begun = Yaw();
        world.MoveTo(690, 300);
        // From 660 to 690 are 30 pixels, which turn the entity by -30 degrees. The 60 pixels of
        // vertical movement must not count.
        Assert.Equal(-30, MathF.IEEERemainder(Yaw() - begun, 360), 0.01f);
        Assert.True(MathF.IEEERemainder(begun - before, 360) <= 0);
        world.Press(false);
        world.MoveTo(700, 300);
        Assert.Equal(-30, MathF.IEEERemainder(Yaw() - begun, 360), 0.01f);

        var still = world.Look();
        // PlayAnimation returns false for an unknown clip and for an entity that lacks the clip.
        // The second view is removed again, so that the difference found later comes from the
        // running hero.
        world.Run("""
            assert(hero:PlayAnimation('run', 2) and not hero:PlayAnimation('no such clip', 2))
            local thing = show(ready[2], 0, 100, 100, 3)
            assert(not thing:PlayAnimation('run', 2))
            thing:Remove()
            """);
        world.Frames(10);
        Assert.NotEqual(default, ModelViewWorld.Changed(still, world.Look()));

        // What was turned and played is kept for a new start.
        var turned = Yaw();
        // ReleaseAll gives up the camera, and the entity is then turned from outside. RebindEntity
        // has to bring back the angle the view had kept and go on with the clip, which is why the
        // yaw must equal turned and not lie 100 degrees off.
        world.Run("""
            hero:ReleaseAll()
            assert(hero:GetCamera() == nil)
            ready[1]:RotateY(100)
            assert(hero:RebindEntity())
            hero:BindRawImage(image(0), true)
            hero:SetModelOffset(Vector3.New(0, 0.8, 3.5))
            assert(ready[1]:IsPlayingAnimation('run'))
            """);
        Assert.Equal(turned, Yaw(), 0.01f);
        Assert.NotEqual(default, ModelViewWorld.Changed(still, world.Look()));

        float Yaw() => world.Get<float>("ready[1]:GetEulerAngles().y");
    });

    /// <summary>Otherwise a list could not be dragged by the figures in its cells.</summary>
    [Fact]
    public void Only_an_image_whose_figure_can_be_turned_takes_drags() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero");
        // A view adds a DragLuaListener to its image if the figure can be turned, and takes it
        // away again on Remove. There are two exceptions: a former view must not take the listener
        // while a later view uses the same image, and a listener that a script has asked for
        // stays, with or without a function. The script destroys the one it asked for halfway
        // through, so that the next case begins with a bare image.
        world.Run("""
            picture = image(0)
            function takesDrags() return picture:FindComponent('DragLuaListener') ~= nil end
            function bind(canTurn)
                view = views:Create(ready[1], 300, 500, 30, false)
                view:BindRawImage(picture, canTurn)
            end

            bind(false)
            assert(not takesDrags())
            view:Remove()
            bind(true)
            assert(takesDrags())
            view:Remove()
            bind(true)
            local former = view
            bind(true)
            former:Remove()
            assert(takesDrags())
            view:Remove()
            bind(false)
            assert(not takesDrags())
            view:Remove()

            -- Scripts keep what they have asked for, also where players turn the figure.
            bind(true)
            local asked = view:GetDragListener()
            view:Remove()
            assert(takesDrags())
            Engine.EngineObject.DestroyNow(asked)
            bind(false)
            view:GetDragListener().onDrag = function() end
            assert(takesDrags())
            view:Remove()
            assert(takesDrags())

            -- Also while it has no function.
            local own = UI.DragLuaListener.Get(picture)
            own.onDrag = nil
            bind(true)
            view:Remove()
            own.onDrag = function() end
            assert(takesDrags())
            """);
    });

    [Fact]
    public void Images_never_show_the_picture_of_another_view() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero", "stag");
        var plain = world.Look();
        // Binding a second image moves the view's picture there. That image outlives the view,
        // which is the case the next step needs.
        world.Run("first = show(ready[1], 0, 300, 500, 3.5) second = image(200) first:BindRawImage(second, true)");
        Assert.NotEqual(default, ModelViewWorld.Changed(plain, world.Look()));
        // The new view has the size of the removed one, so if the second image had kept its
        // texture, it could come to show the stag. With the third camera off the screen must look
        // plain.
        world.Run("first:Remove() third = show(ready[2], 0, 300, 500, 7) third:SetCameraEnabled(false)");
        Assert.Equal(default, ModelViewWorld.Changed(plain, world.Look()));
        world.Run("assert(second.Texture == nil) third:SetCameraEnabled(true)");
        Assert.NotEqual(default, ModelViewWorld.Changed(plain, world.Look()));
    });

    [Fact]
    public void A_thousand_views_leave_nothing_behind() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero");
        // Views are closed in turn by Remove and by ReleaseAll, so both ways are tested. The first
        // hundred fill caches and pools before anything is counted.
        world.Run("""
            picture = image(0)
            function openAndClose(times)
                for i = 1, times do
                    local view = views:Create(ready[1], 300, 500, 30, false)
                    view:BindRawImage(picture, true)
                    if i % 2 == 0 then view:Remove() else views:ReleaseAll() end
                end
            end

            openAndClose(100)
            """);
        world.Frames(2);
        var counted = world.Count();
        // The count is taken inside the action, so it must hold whenever the action has run; the
        // memory check allows for small growth up to the given limit.
        LostMemory.AssertNone(100_000, () =>
        {
            world.Run("openAndClose(1000)");
            world.Frames(2);
            Assert.Equal(counted, world.Count());
        });
    });

    /// <summary>The texture follows the screen, so that edges are smooth.</summary>
    [Fact]
    public void Views_have_more_pixels_than_the_screen_and_never_too_many() => engine.Run(() =>
    {
        // The tuples hold screen width and height, view width and height, then the expected
        // columns and rows. The usual cases fit a power of two at or above the screen's height,
        // 1024 for 720 and 2048 for 1080, with columns by the view's shape. For 900 x 300 that
        // would be 3072 columns, so both sides shrink: 2048 and 2048 / 3 = 682, rounded down.
        // Extreme shapes keep each side between 1 and 2048.
        using var world = new ModelViewWorld(game);
        (int, int, int, int, int, int)[] cases =
        [
            (1280, 720, 300, 300, 1024, 1024), (1920, 1080, 300, 300, 2048, 2048), (2560, 1440, 300, 300, 2048, 2048),
            (1280, 720, 600, 300, 2048, 1024), (1280, 720, 900, 300, 2048, 682), (1280, 960, 300, 300, 1024, 1024),
            (1280, 720, 400, 800, 512, 1024), (1280, 720, 100_000, 1, 2048, 1), (1280, 720, 1, 100_000, 1, 2048),
        ];
        foreach (var (screenWidth, screenHeight, width, height, columns, rows) in cases)
        {
            Screen.SetResolution(screenWidth, screenHeight, false);
            Assert.Equal((columns, rows), ModelViewTexture.Measure(width, height));
        }
    });

    [Fact]
    public void Each_view_has_a_place_of_its_own() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero", "stag");
        // Views lie 60 apart in height, so that they do not see each other's entities. 400 steps
        // of 60 make 24000, more than the 18000 between -2000 and -20000, so places must be used
        // again, yet never the one the stag still holds. A view made with ModelView.New survives
        // Remove and the manager's ReleaseAll; Clear is what gives up its camera.
        world.Run("""
            local function height(entity) return entity:GetPosition().y end
            assert(views:Create(nil, 1, 1, 30, false) == nil)
            assert(views:Create(SceneEntity.New(), 1, 1, 30, false) == nil)
            local first = views:Create(ready[1], 10, 10, 30, false, false)
            views:Create(ready[2], 10, 10, 30, true, true, true)
            assert(height(ready[1]) == -2060 and height(ready[2]) == -2120)
            assert(first:GetCamera().BackgroundColour.a == 1 and first:GetDragListener() == nil)

            -- Those that scripts make themselves stay when the manager lets go of all.
            local own = ModelView.New(ready[1], Vector3.New(5, -90, 0), 10, 10, 30, false, true)
            own:Remove()
            ModelViewManager.New():Remove(own)
            views:ReleaseAll()
            assert(own:GetCamera() ~= nil and first:GetCamera() == nil and height(ready[1]) == -90)
            own:Clear()
            assert(own:GetCamera() == nil)
            views:Create(ready[2], 10, 10, 30, false)
            for i = 1, 400 do
                views:Create(ready[1], 10, 10, 30, false):Remove()
                assert(height(ready[1]) <= -2000 and height(ready[1]) >= -20000)
                assert(math.abs(height(ready[1]) - height(ready[2])) >= 60)
            end
            """);
    });

    [Fact]
    public void Odd_wishes_and_entities_that_go_do_no_harm() => engine.Run(() =>
    {
        using var world = new ModelViewWorld(game, "hero", "stag");
        foreach (var size in new[] { "0", "-1", "100000", "0 / 0" })
        {
            // Each size is used for the image, the distance, the hit box and the camera alike.
            // Frames follow because such values may cause trouble only once something is drawn.
            world.Run($"""
                local view = show(ready[1], 0, {size}, {size}, {size})
                view:SetHitBox(Vector3.New({size}, 0, 0), Vector3.New({size}, {size}, {size}))
                view:SetCameraTransform(Vector3.New({size}, 0, 0), Vector3.New(0, {size}, 0), {size})
                """);
            world.Frames(2);
            world.Run($"views:ReleaseAll() views:Create(ready[1], 100, 100, {size}, false)");
            world.Frames(2);
            world.Run("views:ReleaseAll()");
        }

        // Creating a view directly without an entity raises an error, whereas the manager returns
        // nil. OnDrag accepts nil as long as no drag has begun; after OnBeginDrag the same call
        // must fail. The entity is then released while the view still refers to it.
        world.Run("""
            view = show(ready[1], 0, 300, 500, 3.5)
            view:BindRawImage(nil, true)
            assert(not pcall(ModelView.New, nil, Vector3.New(0, 0, 0), 1, 1, 30, false, true))
            view:OnDrag(nil)
            view:OnBeginDrag(nil)
            assert(not pcall(view.OnDrag, view, nil))
            ready[1]:Release()
            again = spawn('stag', 2, 3)
            """);

        // The next entity takes the place of the one that has ended, but not in the view.
        world.RunUntil("#ready == 3");
        // The object is the same but its entity is a new one, so the view must treat its own as
        // gone: PlayAnimation and RebindEntity return false. A destroyed listener must read as nil
        // in Lua, and setting the hit box afterwards must still work.
        world.Run("""
            assert(ready[3] == ready[1])
            local yaw = again:GetEulerAngles().y
            view:SetModelOffset(Vector3.New(0, 0, 9))
            view:OnDrag(nil)
            assert(not view:PlayAnimation('run', 2) and not view:RebindEntity())
            Engine.SceneObject.DestroyNow(view:GetDragListener().SceneObject)
            assert(view:GetDragListener() == nil)
            view:SetHitBox(Vector3.New(0, 0, 0), Vector3.New(0, 0, 0))
            """);
        world.Frames(2);
        // Closing twice and calling a closed view must raise no error, as scripts may do so in any
        // order.
        world.Run("view:Remove() view:Remove() view:Clear() view:SetCameraEnabled(true)");
    });
}
