/*
 * Follows effect templates from loading to removal: failed loads, preloading, scene changes,
 * expiry, shared textures and the lists of bundles they depend on. Most tests drive EffectManager
 * from Lua, where callbacks add to log, and step the world until the log has the expected length.
 * IsPlaceholder then tells whether an effect had its template at once or still has to wait for it.
 * The last test needs no world and reads dependency lists from JSON.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EffectLoadingTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Fact]
    public void What_fails_ends_and_can_be_tried_again()
    {
        world.Run("""
            for _, name in ipairs { 'nothing', '../../secret', 'far' } do
                local function preloaded() log[#log + 1] = name end
                assert(EffectManager.Instance():PreloadEffect(name, preloaded, 1, 2))
                play(name, { PlayMode = 0, OnRelease = preloaded })
            end
            assert(not EffectManager.Instance():PreloadEffect('', note 'never', 1, 2))
            """);
        // Three names with two callbacks each make six entries: a preload reports back even when
        // it fails, and an effect that cannot load is released.
        world.RunUntil("#log == 6");
        Assert.Equal((0, 0), (world.Effects.SceneEffects.Count, world.Effects.LiveCount));

        // Now the server has it.
        ClientConfig.OnDemandDownload.Value = true;
        // The same name failed a moment ago, so this shows that a failure is not remembered for
        // good.
        game.Serve(world.Files, EffectSamples.Far);
        world.Run("late = play('far', { PlayMode = 2, Position = Vector3.New(7, 0, 0), OnStart = note 'there' })");
        world.RunUntil("#log == 7");
        // The position was given before the template had arrived and must carry over to the real
        // instance.
        Assert.True(world.Get<bool>("not late:IsPlaceholder() and late:GetPosition().x == 7"));
    }

    [Fact]
    public void Preloading_makes_one_instance_ahead()
    {
        // The second request for the same name is refused while the first is under way, and its
        // callback does not run.
        world.Run("""
            manager = EffectManager.Instance()
            assert(manager:PreloadEffect('turned', note 'loaded', 0, 1, 4))
            assert(not manager:PreloadEffect('turned', note 'never', 0, 1))
            """);
        world.RunUntil("#log == 1");
        // Once the template is there, further preloads are refused as well.
        world.Run("""
            assert(not manager:PreloadTemplate('turned', note 'never', 1, false))
            assert(not manager:PreloadEffect('turned', note 'never', 0, true, false))
            first, second = play('turned'), play('turned')
            """);
        var node = world.NodeOf("first");
        Assert.False(node.Transform.Find("glow_high")!.SceneObject.OwnActive);
        world.Run("first:Release() second:Release()");
        // Two instances were released but one stays cached. It is the node that first had, and the
        // next play gets it.
        Assert.Equal(1, world.Effects.Cache.TotalCount);
        Assert.Equal(node, world.NodeOf("play('turned')"));
        world.Run("manager:ClearInstanceSlots()");
        // Still one entry, so no refused preload called its callback later.
        Assert.Equal(1, world.Get<int>("#log"));
    }

    [Fact]
    public void A_change_of_scene_leaves_what_is_kept()
    {
        // The calls differ in the third argument, 0 for hit and 1 for dust, and that decides which
        // template outlives the clearing below.
        world.Run("""
            EffectManager.Instance():PreloadTemplate('hit', note 'hit', 0, false)
            EffectManager.Instance():PreloadTemplate('dust', note 'dust', 1, false)
            """);
        world.RunUntil("#log == 2");
        world.Run("for _, name in ipairs { 'hit', 'dust' } do play(name):Release() end");
        Assert.Equal(2, world.Effects.Cache.TotalCount);
        world.Run("SceneCacheControl.Instance():ClearEffectCache()");
        world.Effects.ReleaseUnusedTextures();
        // The cached instances of both are gone. What remains of hit is its template, so it plays
        // at once while dust has to load again.
        Assert.Equal(0, world.Effects.Cache.TotalCount);
        Assert.False(world.Get<bool>("play('hit'):IsPlaceholder()"));
        Assert.True(world.Get<bool>("play('dust'):IsPlaceholder()"));
    }

    [Fact]
    public void Reloads_leave_nothing_behind()
    {
        var first = default((int, int, int));
        for (var scene = 0; scene < 12; scene++)
        {
            world.Load("goal", "heal", "hit", "firework");
            world.Run("for _, name in ipairs { 'goal', 'heal', 'hit', 'firework' } do play(name, { PlayMode = 0 }) end");
            // Effects with PlayMode 0 end by themselves and get time to do so before the cache is
            // cleared.
            world.Frames(150);
            world.Run("SceneCacheControl.Instance():ClearEffectCache()");
            world.Effects.ReleaseUnusedTextures();
            world.Frames(10);
            world.MeasureMemory();
            var now = (Count<SceneObject>(), Count<Material>(), Count<Texture>());
            // Scenes 0 and 1 may still fill things that are made once. Scene 2 sets the mark, and
            // scenes 3 to 11 must match it exactly, so even one object more per scene fails.
            if (scene == 2)
                first = now;
            Assert.True(scene <= 2 || now == first, $"{first} became {now}");
        }

        static int Count<T>() => Resources.FindAll(typeof(T)).Length;
    }

    [Fact]
    public void Templates_go_when_nobody_asks_for_them()
    {
        var profile = GraphicsQuality.Current.CurrentProfile();
        // The profile outlives this test, so its four times are put back in the finally block.
        var usual = (profile.templateExpireInterval, profile.templateIdleTime, profile.cacheExpireInterval,
            profile.cacheIdleTime);
        try
        {
            world.Load("brief", "turned");
            world.Run("""
                EffectManager.Instance():PreloadTemplate('hit', note 'hit', 0, false)
                playing = play('brief', { PlayMode = 2 })
                """);
            world.RunUntil("#log == 1");
            (profile.templateExpireInterval, profile.templateIdleTime, profile.cacheExpireInterval,
                profile.cacheIdleTime) = (0, 0, 0, 0);
            // With all times at zero, templates would go within a few frames; this switch holds
            // them back, so turned is still ready after three.
            EffectManager.sKeepTemplates = true;
            world.Frames(3);
            Assert.False(world.Get<bool>("play('turned', { PlayMode = 0 }):IsPlaceholder()"));
            EffectManager.sKeepTemplates = false;
            world.Frames(3);
            // Now turned and brief must load again, although one brief is still playing. The
            // template of hit stays, as it was preloaded with 0.
            Assert.Equal("true,true,false", world.Get<string>("""
                tostring(play('turned'):IsPlaceholder()) .. ',' .. tostring(play('brief'):IsPlaceholder()) .. ','
                    .. tostring(play('hit'):IsPlaceholder())
                """));
            // Losing the template does not take the instance from an effect that is already
            // playing.
            Assert.False(world.Get<bool>("playing:IsPlaceholder()"));
        }
        finally
        {
            (profile.templateExpireInterval, profile.templateIdleTime, profile.cacheExpireInterval,
                profile.cacheIdleTime) = usual;
        }
    }

    [Fact]
    public void Effects_that_share_a_texture_share_it()
    {
        world.Load("goal");
        world.Frames(20);
        world.Load("heal");
        world.Run("a, b = play('goal'), play('heal')");
        Assert.Same(RingTexture("a"), RingTexture("b"));
        // Two missing textures would also count as the same, so one has to exist.
        Assert.NotNull(RingTexture("a"));

        Texture? RingTexture(string effect) =>
            world.Get<Transform>($"{effect}:GetNode().Transform:Find('ring')").FindComponent<MeshRenderer>()!.SharedMaterial!.MainTexture;
    }

    [Fact]
    public void Lists_that_go_round_in_circles_end()
    {
        var bundles = new List<string>();
        // From a the way leads to b and on to d, which names b and a again: these two come first,
        // then d. Next is c, then t, which m names as its main, and m itself. Null, empty and
        // repeated names add nothing.
        var config = EffectConfig.Parse(
            """{ "m_info": { "a": ["b", "c", "m"], "b": ["d"], "d": ["b", "a", null, ""], "m": null } }""",
            """{ "m_info": { "m": { "main": "t", "second": "", "third": "d" } } }""");
        Assert.True(config.FindBundles("a", bundles));
        Assert.Equal(["b", "a", "d", "c", "t", "m"], bundles);
        Assert.False(config.FindBundles("x", bundles));
        // Broken JSON does not throw; it gives a config that finds nothing.
        Assert.False(EffectConfig.Parse("{ broken", "").FindBundles("a", bundles));
    }
}
