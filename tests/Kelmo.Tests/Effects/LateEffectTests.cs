/*
 * Plays effects in pairs, one in the scene and one on a spawned hero, and checks by counted frames
 * when their parts start, end and return to the cache, and how they lie on sloping ground. The
 * constructor loads the effects, waits for the hero and defines the script function `both`. The
 * tests store its result in the script variable `effects`, from which Nodes fetches the two scene
 * objects.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Effects that start late, lie on a slope or have a play time of their own, in the scene and on somebody.</summary>
public sealed class LateEffectTests : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world;

    public LateEffectTests(EntityGame game)
    {
        world = new EffectWorld(game);
        world.Load("slow", "eruption", "circle");
        world.Run("spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run("""
            function both(name, mode, kind)
                return { play(name, { PlayMode = mode }), add(ready[1], name, 4, { Kind = kind }) }
            end
            """);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void An_effect_starts_late_and_lasts_longer()
    {
        // Released before it starts, an effect is as good as new.
        world.Run("effect = play('slow', { PlayMode = 3 })");
        world.Frames(10);
        world.Run("effect:Release()");
        Assert.Equal(1, world.Effects.Cache.Count("slow#middle"));
        for (var round = 0; round < 2; round++)
        {
            world.Run("effects = both('slow', 0, 3)");
            world.Frames(2);
            // Parts that still wait may be switched off, so inactive ones are searched too. Two
            // effects with two particle systems each make four.
            var parts = Nodes().SelectMany(static node => node.ComponentsBelow<ParticleSystem>(inactive: true)).ToList();
            Assert.Equal(4, parts.Count);
            world.Frames(20);
            Assert.All(parts, static part => Assert.Equal((0, false), (part.Count, part.IsPlaying)));
            world.Frames(8);
            Assert.All(parts, static part => Assert.True(part is { Count: > 0, IsPlaying: true }));

            // Half a second of nothing, one of particles, and one until the last of them is gone.
            world.Frames(90);
            Assert.All(parts, static part => Assert.True(part.SceneObject.Active));
            world.Frames(10);
            Assert.All(parts, static part => Assert.False(part.SceneObject.Active));
            // The pair has gone back by itself, so the second round takes it from the cache and
            // the count stays at two instead of growing.
            Assert.Equal(2, world.Effects.Cache.Count("slow#middle"));
        }
    }

    [Fact]
    public void A_play_time_of_its_own_holds_at_any_speed()
    {
        world.Run("effects = both('eruption', 0, 3) for _, effect in ipairs(effects) do effect:SetSpeed(3) end");
        world.Frames(2);
        // The list holds on to the two objects, as Nodes is lazy and would ask the script anew on
        // each pass.
        var nodes = Nodes().ToList();
        // Tripled speed must not shorten the life: both are still there after 147 frames and gone
        // by 155, where a third of the time would have ended them near frame 50.
        world.Frames(145);
        Assert.All(nodes, static node => Assert.True(node.Active));
        world.Frames(8);
        Assert.All(nodes, static node => Assert.False(node.Active));
    }

    /// <summary>Each of them asks all others how long they last.</summary>
    [Fact]
    public void The_length_of_many_parts_on_one_object_is_known_at_once()
    {
        var part = new SceneObject("part");
        part.SetActive(false);
        for (var i = 0; i < 20; i++)
            part.AddComponent<NcDuplicator>();
        Assert.InRange(EffectInstance.Measure(part, 0), 1, 10);
    }

    [Fact]
    public void An_effect_lies_on_a_slope()
    {
        var ground = new SceneObject("Ground", typeof(BoxCollider)) { Layer = GameDefines.Current.LayerGround };
        ground.Transform.LocalScale = new Vector3(60, 1, 60);
        ground.Transform.EulerAngles = new Vector3(0, 0, 20);
        world.Frames(1);
        world.Run("ready[1]:SetPositionXYZ(5, 2, 0) effects = both('circle', 3, 1)");
        world.Frames(2);
        foreach (var node in Nodes())
        {
            var middle = node.Transform.Position;
            for (var i = 0; i < node.Transform.ChildCount; i++)
            {
                var place = node.Transform.GetChild(i).Position;
                Assert.Equal(Height(place) - Height(middle), place.Y - middle.Y, 3);
                // A child 1 m further along X must lie tan 20° = 0.364 m higher. The check above
                // only compares with the measured ground and would also hold if that were flat.
                Assert.Equal((place.X - middle.X) * MathF.Tan(20 * Maths.DegreesToRadians), place.Y - middle.Y, 3);
            }
        }

        float Height(Vector3 place) => TerrainHelper.Current.GetGroundHeight(place.X, place.Z);
    }

    IEnumerable<SceneObject> Nodes() => Enumerable.Range(1, 2).Select(i => world.NodeOf($"effects[{i}]"));
}
