/*
 * Drives entities through Lua scripts and checks where their models, shadows, riders, carried
 * things and ground rings end up. xUnit builds the class anew for each test, so the constructor
 * spawns a fresh hero and stag and waits for both before the test body starts. Globals set by one
 * Run, such as hero and near, serve the later ones. Frames lets time pass where a change is not
 * immediate, and the checks are Lua asserts in the scripts or xUnit asserts on engine objects.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EntityPlaceTests : IClassFixture<EntityGame>, IDisposable
{
    readonly EntityWorld world;

    public EntityPlaceTests(EntityGame game)
    {
        world = new EntityWorld(game);
        // These stay global because later scripts call them. yaw and place read the model's
        // transform, which can lag behind what the entity itself reports, and near allows an error
        // below 0.01.
        world.Run("""
            hero, stag = spawn('hero', 0), spawn('stag', 8, 2)
            function near(a, b) return math.abs(a - b) < 0.01 end
            function yaw(entity) return entity:GetModelTransform().EulerAngles.y end
            function place(entity) return entity:GetModelTransform().Position end
            """);
        // Models are not ready as soon as spawn returns, so the tests wait for both entries.
        world.RunUntil("#ready == 2");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Lays a thin slab, 100 units wide, on the ground layer with its centre at height 2. Being
    /// 0.01 thick, its top lies only about 0.005 above that, within what near allows.
    /// </summary>
    static void AddGround(Vector3 angles)
    {
        var ground = new SceneObject("Ground", typeof(BoxCollider)) { Layer = GameDefines.Current.LayerGround };
        ground.Transform.Position = new Vector3(0, 2, 0);
        ground.Transform.EulerAngles = angles;
        ground.FindComponent<BoxCollider>()!.Size = new Vector3(100, 0.01f, 100);
    }

    /// <summary>
    /// A frame turns the model by at most 15 degrees. From 10 to 350 the short way is 20 degrees
    /// back, so it passes 355, reaches 350 and stays. Targets wrap, so 730 means 10, and an exact
    /// half turn goes downwards: 345, then 330.
    /// </summary>
    [Theory]
    [InlineData(10, 350, new[] { 355f, 350, 350 })]
    [InlineData(0, 370, new[] { 10f, 10 })]
    [InlineData(0, 180, new[] { 345f, 330 })]
    [InlineData(90, 91, new[] { 91f, 91 })]
    [InlineData(0, 730, new[] { 10f, 10 })]
    public void Turning_takes_the_short_way_in_steps(float from, float to, float[] yaws)
    {
        // SetMoveDirection turns the model at once, which gives the starting yaw. The height of 7
        // must not affect it.
        world.Run($"hero:SetMoveDirection(Vector3.New(math.sin(math.rad({from})), 7, math.cos(math.rad({from}))))");
        world.Run($"hero:SetDirection({to})");
        // The entity reports the new direction straight away while its model still faces the old
        // one; only frames bring the model round.
        world.Run($"assert(near(hero:GetEulerAngles().y % 360, {to} % 360) and near(yaw(hero), {from}))");
        foreach (var yaw in yaws)
        {
            world.Frames(1);
            Assert.Equal(yaw, world.Get<float>("yaw(hero)"), 0.01f);
        }
    }

    [Fact]
    public void What_is_no_number_moves_nobody()
    {
        // Valid values come first, then calls with NaN or infinity. The later ones must leave
        // position 3, yaw 90 and scale 2 as they were, also after two frames in which a bad
        // direction or turn speed could have spread.
        world.Run("""
            local none, endless = 0 / 0, 1 / 0
            hero:SetPositionXYZ(3, 0, 4)
            hero:SetMoveDirection(Vector3.New(1, 0, 0))
            hero:SetScale(2)
            hero:SetPositionXYZ(none, 0, 0)
            hero:MoveBy(Vector3.New(0, endless, 0))
            hero:SetDirection(none)
            hero:SetTurnSpeed(none)
            hero:SetScale(endless)
            """);
        world.Frames(2);
        world.Run("assert(place(hero).x == 3 and near(yaw(hero), 90) and hero:GetModelTransform().LocalScale.x == 2)");
    }

    [Fact]
    public void Models_tilt_with_the_ground_and_shadows_stay_on_it()
    {
        AddGround(new Vector3(20, 0, 0));
        // The slope runs about the x axis, so a hero with yaw 0 takes it as pitch 20, and one with
        // yaw 90 as roll 20. Zero moves ease the tilt by one degree a call: 17.5, 16.5, 15.5. The
        // shadow floats 0.1 divided by the scale above the slab, so scale 4 gives 2.025. At x 500
        // the slab is out of reach: the tilt drops to zero and the shadow lies at the hero's own
        // height, 1.
        world.Run("""
            hero:SetFollowGroundSlope(true)
            hero:SetBlobShadow(true)
            hero:SetPositionXYZ(0, 9, 0)
            assert(near(place(hero).y, 9) and near(hero:GetEulerAngles().x, 20) and near(hero:GetEulerAngles().z, 0))
            assert(near(hero:GetBlobShadowNode().Transform.Position.y, 2.1))
            hero:SetScale(4)
            assert(near(hero:GetBlobShadowNode().Transform.Position.y, 2.025))
            hero:SetScale(1)
            hero:SetEulerAngles(Vector3.New(17.5, 90, 0))
            for _, expected in ipairs { 16.5, 15.5, 14.5 } do
                hero:MoveBy(Vector3.New(0, 0, 0))
                assert(near(hero:GetEulerAngles().x, expected))
            end
            for _ = 1, 30 do hero:MoveBy(Vector3.New(0, 0, 0)) end
            assert(near(hero:GetEulerAngles().x, 0) and near(hero:GetEulerAngles().z, 20))
            hero:SetPositionXYZ(500, 1, 0)
            assert(hero:GetEulerAngles().z == 0 and near(hero:GetBlobShadowNode().Transform.Position.y, 1))
            """);
    }

    [Fact]
    public void A_rider_steers_what_carries_it()
    {
        // An unknown bone, oneself, nil and one's own rider are refused as mounts. Attaching
        // brings the stag to the hero's place and yaw, overriding the turn to 180 it was just
        // given. From then on moving the hero moves the stag. Hiding the stag's skinned renderers
        // must spare the rider's cape, and the rider's shadow lies near the ground, not at the
        // seat.
        world.Run("""
            seat = Vector3.New(0, 0, 0)
            hero:SetPositionXYZ(3, 0, 4)
            hero:SetMoveDirection(Vector3.New(1, 0, 0))
            assert(not hero:AttachTo(stag, seat, 'wheel') and not hero:AttachTo(hero, seat))
            stag:SetDirection(180)
            assert(hero:AttachTo(stag, seat))
            assert(near(place(stag).x, 3) and near(yaw(stag), 90) and place(hero).y > 0.8)
            assert(hero:GetModelTransform().Up.y > 0.99 and hero:GetForward().x > 0.99)
            assert(stag:GetModelNode().Layer == hero:GetModelNode().Layer)
            assert(not stag:AttachTo(hero, seat, 'bind_head') and not hero:AttachTo(nil, seat))
            stag:SetSkinnedRenderersHidden(true)
            assert(hero:FindBone('m_hero_cape', true):FindComponent('SkinnedMeshRenderer').Enabled)
            hero:SetBlobShadow(true)
            assert(near(hero:GetBlobShadowNode().Transform.Position.y, 0.1))
            hero:SetPositionXYZ(5, 0, 5)
            hero:SetDirection(100)
            """);
        world.Frames(1);
        // With separate turning, RotateY takes the hero alone from 100 to 120 degrees, where
        // forward x is about 0.87, while the stag keeps 100. Detaching drops that extra turn, and
        // the two then move independently.
        world.Run("""
            assert(near(place(stag).x, 5) and near(yaw(stag), 100) and math.abs(place(hero).x - 5) < 0.2)
            stag:SetRidersTurnSeparately(true)
            hero:RotateY(20)
            assert(near(yaw(stag), 100) and hero:GetForward().x < 0.9)
            hero:Detach()
            hero:SetPositionXYZ(1, 0, 1)
            assert(near(place(stag).x, 5) and near(place(hero).x, 1) and near(yaw(hero), 100))
            stag:SetDirection(110)
            """);
        world.Frames(1);
        // Releasing the mount must leave its rider active and in place.
        world.Run("""
            assert(near(yaw(stag), 110))
            hero:AttachTo(stag, seat)
            stag:Release()
            assert(near(place(hero).x, 1) and hero:GetModelNode().Active)
            other = spawn('stag', 8, 3)
            """);
        world.RunUntil("#ready == 3");
        // The former rider's moves must not carry along a stag spawned afterwards.
        world.Run("hero:SetPositionXYZ(7, 0, 7) assert(place(other).x == 0)");
    }

    [Fact]
    public void A_shadow_comes_back_from_a_ride_as_it_was()
    {
        // The stag is scaled and tilted during the ride, so a shadow that kept anything from its
        // mount would come back too large or slanted.
        world.Run("""
            hero:SetBlobShadow(true)
            hero:AttachTo(stag, Vector3.New(0, 0, 0))
            stag:SetScale(2)
            stag:SetEulerAngles(Vector3.New(20, 0, 0))
            hero:Detach()
            local shadow = hero:GetBlobShadowNode().Transform
            assert(near(shadow.LossyScale.x, 1) and near(shadow.Up.y, 1))
            """);
    }

    /// <summary>A game's own disc need not be round.</summary>
    [Fact]
    public void A_shadow_stays_on_the_ground_and_keeps_its_shape_while_its_owner_falls()
    {
        var disc = new SceneObject("Oval");
        disc.Transform.LocalScale = new Vector3(2, 1, 4);
        TemplateFactoryManager.Current.Add("model/oval", disc);
        // Yaw 90 points the disc's forward along x. The tween then tips the model until it faces
        // straight up, which the disc must not follow.
        world.Run("""
            entities:SetBlobShadowTemplate('model/oval')
            hero:SetPositionXYZ(3, 0, 0)
            hero:SetMoveDirection(Vector3.New(1, 0, 0))
            hero:SetBlobShadow(true)
            Tweening.Tweens.TweenShortcuts.RotateTo(hero:GetModelTransform(), Vector3.New(270, 90, 0), 0.1)
            """);
        for (var i = 0; i < 8; i++)
        {
            world.Frames(1);
            world.Run("""
                local shadow = hero:GetBlobShadowNode().Transform
                assert(near(shadow.Up.y, 1) and near(shadow.Forward.x, 1), tostring(shadow.EulerAngles))
                assert(near(shadow.Position.x, 3) and near(shadow.Position.y, 0.1), tostring(shadow.Position))
                assert(near(shadow.LossyScale.x, 2) and near(shadow.LossyScale.z, 4), tostring(shadow.LossyScale))
                """);
        }

        // Shows that the model really did tip over; otherwise the checks in the loop would prove
        // nothing.
        world.Run("assert(hero:GetForward().y > 0.99)");
    }

    /// <summary>The same whoever is large or turned first, and for a rider's.</summary>
    [Theory]
    [InlineData("hero:SetScale(3) hero:SetBlobShadowScale(2) hero:SetDirection(90) hero:SetBlobShadow(true)")]
    [InlineData("hero:SetBlobShadow(true) hero:SetDirection(90) hero:SetBlobShadowScale(2) hero:SetScale(3)")]
    [InlineData("hero:SetScale(3) hero:SetBlobShadowScale(2) hero:SetBlobShadow(true) hero:AttachTo(stag, Vector3.New(0, 0, 0)) stag:SetScale(3) hero:SetDirection(90)")]
    public void A_shadow_lies_on_a_slope_as_large_as_its_owner(string calls)
    {
        AddGround(new Vector3(20, 0, 0));
        world.Run("hero:SetPositionXYZ(0, 2, 0) " + calls);
        // The turn of 90 degrees needs six frames at 15 each, so ten are enough.
        world.Frames(10);
        // The size is the hero's 3 times the shadow's 2; the stag's own 3 must not multiply it to
        // 18. On the slope the shadow's up has z of about 0.34, the sine of 20 degrees.
        world.Run("""
            local shadow = hero:GetBlobShadowNode().Transform
            assert(near(shadow.LossyScale.x, 6), tostring(shadow.LossyScale))
            assert(near(shadow.Up.y, math.cos(math.rad(20))) and shadow.Up.z > 0.3, tostring(shadow.Up))
            """);
    }

    [Fact]
    public void A_sword_in_the_hand_follows_and_survives()
    {
        world.Run("sword = spawn('sword', 7, 3)");
        world.RunUntil("#ready == 3");
        // An entity cannot hang on its own bone, nor can its own model node. The hand is off the
        // hero's centre, hence the tolerance of 1. Resetting the offset takes the sword out of the
        // hand, back to x 0, and releasing its holder does the same without switching it off.
        world.Run("""
            hand = EffectAttachInfo.New()
            hand:Set(1, 'bind_hand_r', Vector3.New(0, 0, 0))
            assert(sword:AttachToBone(hand, hero) and not hero:AttachToBone(hand, hero))
            assert(not sword:AttachToBone(nil, hero))
            assert(not hero:AttachNode(hand, hero:GetModelNode()))
            hero:SetPositionXYZ(5, 0, 0)
            assert(math.abs(place(sword).x - 5) < 1 and sword:GetModelNode().Layer == hero:GetModelNode().Layer)
            sword:ResetAttachOffset()
            assert(place(sword).x == 0)
            sword:AttachToBone(hand, hero)
            hero:Release(false)
            assert(sword:GetModelNode().Active and place(sword).x == 0)
            """);
    }

    [Fact]
    public void Clothes_on_a_bone_outlive_the_model()
    {
        var (cape, badge) = (new SceneObject("Cape", typeof(SkinnedMeshRenderer)), new SceneObject("Badge"));
        world.Run("""
            local chest = EffectAttachInfo.New()
            chest:Set(1, 'bind_chest', Vector3.New(0, 0, 0))
            for _, name in ipairs { 'Cape', 'Badge' } do
                assert(hero:AttachNode(chest, Engine.SceneObject.Find(name)))
            end
            hero:InitFromTemplate(hero:GetManagerId(), nil)
            """);
        // Replacing the model destroys the badge, which has no skinned renderer, but sets the cape
        // free without a parent. The badge variable still holds a reference; the engine's ==
        // treats a destroyed object as null.
        Assert.True(badge == null && cape != null && cape.Transform.Parent == null);
    }

    [Fact]
    public void The_ring_on_the_ground_goes_along_to_the_next_scene()
    {
        // The last vector is an offset from the hero, so moving to x 4 puts the ring at (4, 3, 0).
        // The ring must outlive the scene change but not the hero's release.
        world.Run("hero:ShowGroundProjector(2, 1, 5, 0, Colour.New(1, 1, 1, 1), 1, Vector3.New(0, 3, 0))");
        Scenes.Provide("elsewhere", static () => { });
        Scenes.Load("elsewhere");
        world.Run("hero:SetPositionXYZ(4, 0, 0)");
        Assert.Equal(new Vector3(4, 3, 0), Assert.Single(Runtime.Current.Objects.All<Projector>()).Transform.Position);
        world.Run("hero:Release()");
        Assert.Empty(Runtime.Current.Objects.All<Projector>());
    }

    [Fact]
    public void The_ring_on_the_ground_shows_what_was_asked_for_last()
    {
        // Its picture comes later.
        var picture = ClientPaths.StreamingAssetsPath(PackageLayout.Bundle("effect/ground_ring.tex"));
        // The picture is away only during the first request, and goes back at once so that the
        // second can find it.
        File.Move(picture, picture + ".later");
        world.Run("hero:ShowGroundProjector(1, 1, 5, 0, Colour.New(1, 1, 1, 1), 1, Vector3.New(0, 3, 0))");
        File.Move(picture + ".later", picture);
        // The hero moves while the ring is hidden and switched off, yet the ring shown later must
        // stand at the new place. The switch is global, so the next script turns it back.
        world.Run("hero:HideGroundProjector() GameDefines.GroundProjectorsOff = true hero:SetPositionXYZ(4, 0, 0)");
        world.Run("""
            GameDefines.GroundProjectorsOff = false
            hero:ShowGroundProjector(3, 1, 6, 4, Colour.New(1, 1, 1, 1), 2, Vector3.New(0, 2, 0))
            """);
        var ring = Assert.Single(Runtime.Current.Objects.All<Projector>());
        Assert.Equal((3, 6, 4, 2), (ring.OrthographicSize, ring.FarClip, ring.IgnoreLayers, ring.Aspect));
        Assert.NotNull(ring.Material!.GetTexture(ShaderRegistry.BlitSourceId));
        Assert.Equal(new Vector3(4, 2, 0), ring.Transform.Position);
    }

    /// <summary>
    /// A bone that does not exist has height 0 rather than raising an error. Bounds set by hand
    /// replace the model's measured size, and the aspect of 3 comes from their 3 by 1 shape.
    /// </summary>
    [Fact]
    public void Models_have_their_sizes() => world.Run("""
        assert(hero:GetMountHeight() > 1.2 and hero:GetMountHeight() < 2.2, hero:GetMountHeight())
        assert(hero:GetAspect() > 1 and near(stag:GetMountHeight(), 1.1))
        assert(hero:GetBoneHeight('bind_head') > 1 and hero:GetBoneHeight('nothing') == 0)
        local box = hero:GetModelNode():FindComponent('BoxCollider')
        hero:SetScale(2)
        assert(near(place(hero).x, 0) and hero:GetModelTransform().LocalScale.x == 2)
        hero:SetLocalBounds(Vector3.New(0, 0, 0), Vector3.New(3, 1, 1))
        assert(hero:GetMountHeight() == 3 and hero:GetAspect() == 3 and box ~= nil)
        """);
}
