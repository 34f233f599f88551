/*
 * Plays effects for a set number of frames and checks where their parts are, how far they have
 * faded and whether they are back in the cache afterwards. The expected numbers follow from the
 * frames: the first one after `play` starts the effect, and the others take 0.02 s each unless a
 * test sets the rate. Eleven frames thus bring the mover, at 2 units a second, to 0.4. Several
 * tests play in rounds, since only an effect that comes from the cache shows whether everything
 * was reset.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class MovingEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(20, 1)]
    [InlineData(60, 1)]
    [InlineData(60, 2)]
    public void Curves_and_counts_hold_at_any_frame_rate(int rate, int speed)
    {
        GameClock.CaptureFrameRate = rate;
        world.Load("moving");
        for (var round = 0; round < 2; round++)
        {
            world.Run($"effect = play('moving', {"{"} PlayMode = 2 {"}"})");
            world.Run($"effect:SetSpeed({speed})");
            var root = Node("effect");
            world.Frames(1);
            // The rows are points on straight lines: place is 2t, yaw 90t, size 1 + t and alpha 1
            // - t/2. Copies come at four a second but stop at five, where 1.5 s would give six.
            foreach (var (time, place, yaw, size, alpha, copies) in new[]
            {
                (0.5f, 1f, 45f, 1.5f, 0.75f, 2),
                (1f, 2f, 90f, 2f, 0.5f, 4),
                (1.5f, 3f, 135f, 2.5f, 0.25f, 5),
            })
            {
                // Times count from the start of the effect, so each row waits only for what has
                // passed since the one before. At 60 frames and speed 2 that is 0.5 × 60 / 2 = 15
                // frames.
                var before = time == 0.5f ? 0 : time - 0.5f;
                world.Frames((int)MathF.Round((time - before) * rate / speed));
                var mover = root.Transform.Find("mover")!;
                Assert.Equal(new Vector3(place, 0, 1), Round(mover.LocalPosition));
                Assert.Equal(yaw, MathF.Round(mover.LocalEulerAngles.Y, 2));
                Assert.Equal(new Vector3(size, 1, 1), Round(mover.LocalScale));
                Assert.Equal(alpha, MathF.Round(ColourOf(mover.FindComponent<MeshRenderer>()!).A, 2));
                Assert.Equal(copies, root.Transform.Find("maker")!.ChildCount);
            }

            // This adds one more second of effect time, up to 2.5 s, by which the mover has ended.
            world.Frames(rate / speed);
            Assert.False(root.Transform.Find("mover")!.SceneObject.Active);
            world.Run("effect:Release()");
            Assert.Equal(1, world.Effects.Cache.Count("moving#middle"));
        }
    }

    [Fact]
    public void A_paused_game_and_a_paused_effect_stand_still()
    {
        world.Load("moving");
        world.Run("effect = play('moving', { PlayMode = 2 })");
        world.Frames(11);
        var mover = Node("effect").Transform.Find("mover")!;
        var place = mover.LocalPosition;
        // The clock stands still for ten frames and then, with the clock running again, the effect
        // alone for ten more, so that each kind of halt is tried by itself.
        GameClock.TimeScale = 0;
        world.Frames(10);
        GameClock.TimeScale = 1;
        world.Run("effect:Pause()");
        world.Frames(10);
        Assert.Equal(place, mover.LocalPosition);
        world.Run("effect:Resume()");
        world.Frames(10);
        // Ten frames of 0.02 s at 2 units a second make 0.4. Time caught up from either halt would
        // add to it.
        Assert.Equal(place.X + 0.4f, mover.LocalPosition.X, 3);
    }

    /// <summary>Its glow, which has left it, fades all the same.</summary>
    [Theory]
    [InlineData("Pause()")]
    [InlineData("SetSpeed(0)")]
    public void What_stood_still_when_it_was_released_moves_the_next_time(string halt)
    {
        world.Load("blessing", "moving");
        world.Run("glow, effect = play('blessing', { PlayMode = 3 }), play('moving', { PlayMode = 3 })");
        world.Frames(5);
        world.Run($"glow:{halt} effect:{halt}");
        world.Frames(5);
        world.Run("glow:Release() effect:Release()");
        // The glow has to fade before its effect can be cached, although it was halted when it was
        // released.
        world.Frames(70);
        Assert.Equal((1, 1), (world.Effects.Cache.Count("blessing#middle"), world.Effects.Cache.Count("moving#middle")));
        world.Run("effect = play('moving', { PlayMode = 3 })");
        world.Frames(11);
        Assert.Equal(0.4f, Node("effect").Transform.Find("mover")!.LocalPosition.X, 3);
    }

    [Fact]
    public void What_goes_on_after_a_pause_does_not_begin_again()
    {
        world.Load("hit");
        world.Run("effect = play('hit', { PlayMode = 3 })");
        world.Frames(3);
        var system = Node("effect").FindComponent<ParticleSystem>()!;
        // Once the system has run its duration it throws nothing new, so its count can only fall.
        // A resume that started it again would lift the count above `last`.
        Patience.StepWhile(() => system.Time < system.Duration, () => world.Frames(1));
        var last = system.Count;
        for (var i = 0; i < 3; i++)
        {
            world.Run("effect:Pause()");
            world.Frames(2);
            world.Run("effect:Resume()");
            world.Frames(1);
            Assert.InRange(system.Count, 0, last);
        }
    }

    [Fact]
    public void Copies_share_materials_and_play_again()
    {
        world.Load("shockwave", "firework", "blessing");
        world.Frames(20);
        var (objects, nodes) = (0, new List<SceneObject>());
        for (var round = 0; round < 4; round++)
        {
            world.Run("""
                effects = {}
                for _, name in ipairs { 'shockwave', 'shockwave', 'firework', 'blessing' } do
                    effects[#effects + 1] = play(name, { PlayMode = 2 })
                end
                """);
            // Two copies of one effect must draw with the same material object. A private copy for
            // either would leave two here.
            var materials = new[] { Node("effects[1]"), Node("effects[2]") }
                .Select(node => node.FindComponentBelow<MeshRenderer>(inactive: true)!.SharedMaterial).Distinct();
            Assert.Single(materials);
            world.Frames(100);
            world.Run("for _, effect in ipairs(effects) do effect:Release() end");
            world.Frames(80);
            Assert.Equal(4, world.Effects.Cache.TotalCount - world.Effects.Cache.Count(world.Effects.mPlaceholderName));
            var now = Resources.FindAll(typeof(SceneObject)).Length;
            // The first round has nothing to compare with. Each later one must end with as many
            // objects as the one before.
            Assert.True(round == 0 || now == objects, $"{objects} objects became {now}");
            objects = now;
        }
    }

    [Fact]
    public void A_glow_outlives_its_owner_and_comes_back()
    {
        world.Load("blessing");
        world.Run("spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run("""
            hero = ready[1]
            hero:SetPositionXYZ(3, 0, 0)
            effect = add(hero, 'blessing', 1, { Kind = 1 })
            """);
        world.Frames(3);
        var node = Node("effect");
        var glow = SceneObject.Find("glow")!;
        Assert.NotEqual(node.Transform, glow.Transform.Parent);
        world.Run("hero:SetPositionXYZ(5, 0, 0)");
        world.Frames(1);
        Assert.Equal(5, glow.Transform.Position.X, 3);
        world.Run("hero:Release()");
        world.Frames(25);
        Assert.True(glow.Active);
        Assert.Equal(0.5f, ColourOf(glow.FindComponent<MeshRenderer>()!).A, 1);
        // Half faded after 25 frames, the glow keeps its effect out of the cache. After 30 more it
        // is off and back below its node, and the next play gets that same node.
        Assert.Equal(0, world.Effects.Cache.Count("blessing#middle"));
        world.Frames(30);
        Assert.Equal((false, node.Transform), (glow.Active, glow.Transform.Parent));
        world.Run("again = play('blessing')");
        world.Frames(2);
        Assert.Equal((node, true), (Node("again"), glow.Active));

        // Whether it has faded by then or not, it begins again with its effect.
        foreach (var frames in new[] { 10, 70 })
        {
            // After 10 frames the glow is still fading, after 70 it is done. Both ways must end
            // alike: shown, parted from the node and with no dimming left in its property block.
            world.Run("again:SetHidden(true)");
            world.Frames(frames);
            Assert.Equal(frames == 10, glow.Active);
            world.Run("again:SetHidden(false)");
            world.Frames(2);
            Assert.True(glow.Active && glow.Transform.Parent != node.Transform);
            var renderer = glow.FindComponent<MeshRenderer>()!;
            Assert.False(renderer.HasPropertyBlock() && ColourOf(renderer).A < 1);
        }
    }

    [Fact]
    public void What_has_left_an_effect_moves_ends_and_comes_back_like_any_part()
    {
        world.Load("leaving");
        var objects = 0;
        for (var round = 0; round < 4; round++)
        {
            world.Run("effect = play('leaving', { PlayMode = 2 })");
            world.Frames(11);
            var turned = SceneObject.Find("turns")!.Transform;
            Assert.Equal((1, 20), (turned.Position.X, MathF.Round(turned.EulerAngles.Y)));
            // Count looks through all scene objects, so parts that have left the node are found
            // too. Of the four names only `ends` is already off.
            Assert.Equal((0, 1, 4, 1), (Count("ends"), Count("turns"), Count("doubles"), Count("dot")));

            // What its parts have made goes while they make it anew.
            for (var i = 0; i < 3; i++)
            {
                world.Run("effect:SetHidden(true)");
                world.Frames(2);
                world.Run("effect:SetHidden(false)");
                world.Frames(2);
            }

            // These frames let go what the three rounds of hiding have replaced. Leftovers would
            // show as more than four `doubles`.
            world.Frames(130);
            Assert.Equal((0, 1, 4, 1), (Count("ends"), Count("turns"), Count("doubles"), Count("dot")));
            world.Run("effect:Release()");
            world.Frames(130);
            Assert.Equal((0, 0, 0, 0), (Count("ends"), Count("turns"), Count("doubles"), Count("dot")));
            Assert.Equal(1, world.Effects.Cache.Count("leaving#middle"));
            var now = Resources.FindAll(typeof(SceneObject)).Length;
            // Two rounds may still add objects; from the third on the number has to stay the same.
            Assert.True(round < 2 || now == objects, $"{objects} objects became {now}");
            objects = now;
        }

        static int Count(string name) => Resources.FindAll(typeof(SceneObject)).Cast<SceneObject>()
            .Count(found => found.Name == name && found.Active);
    }

    [Fact]
    public void An_effect_that_plays_again_is_whole_and_begins_at_its_beginning()
    {
        world.Load("lives", "moving", "bursts");
        world.Run("hidden = play('lives', { PlayMode = 1 })");
        world.Frames(2);
        var root = Node("hidden").Transform;
        Patience.StepWhile(() => root.SceneObject.Active, () => world.Frames(1));
        world.Run("hidden:SetHidden(false)");
        world.Frames(2);
        foreach (var part in new[] { "fades", "pales", "falls" })
            Assert.True(root.Find(part)!.SceneObject.Active, part);

        world.Run("moving, bursts = play('moving', { PlayMode = 3 }), play('bursts', { PlayMode = 3 })");
        var thrown = Node("bursts").FindComponent<ParticleSystem>()!;
        // The first replay interrupts the mover, the second comes after it has ended. Either way
        // 20 frames of 0.02 s at 2 units a second lead to 0.8, and the tolerance of 0.1 allows for
        // two frames.
        foreach (var frames in new[] { 50, 150 })
        {
            world.Frames(frames);
            var before = thrown.Count;
            world.Run("moving:Replay() bursts:Replay()");
            world.Frames(20);
            Assert.Equal(0.8f, Node("moving").Transform.Find("mover")!.LocalPosition.X, 0.1f);
            // A replay throws five new particles and leaves those in flight alone.
            Assert.Equal(before + 5, thrown.Count);
        }
    }

    [Fact]
    public void Parts_end_in_their_own_ways_and_come_back()
    {
        world.Load("lives");
        for (var round = 0; round < 2; round++)
        {
            world.Run("effect = play('lives', { PlayMode = 3 })");
            var root = Node("effect").Transform;
            world.Frames(51);
            // This part fades through the colours of its mesh, so the first vertex is read here
            // and not the property block that `fades` uses.
            Assert.Equal(0.5f, VertexAlpha("pales"), 2);
            Assert.Equal((true, false, false), (Part("fades").Active, Part("note").Active, Part("falls").Active));
            Assert.InRange(Part("falls").Transform.Position.X, 0.1f, 2);
            // Four children share this name, so they are gathered by index, as Find gives only
            // one.
            Assert.Equal([0, 1, 1, 1], Named("pair").Select(static part => part.Transform.Position.X));
            world.Frames(25);
            Assert.Equal(0.5f, ColourOf(Part("fades").FindComponent<MeshRenderer>()!).A, 1);
            world.Frames(30);
            Assert.Equal((false, false), (Part("fades").Active, Part("pales").Active));
            Assert.Equal(1, Named("pair").Count(static part => part.Active));
            world.Run("effect:Release()");
            Assert.Equal(1, world.Effects.Cache.Count("lives#middle"));

            SceneObject Part(string name) => root.Find(name)!.SceneObject;
            float VertexAlpha(string name) => Part(name).FindComponent<MeshFilter>()!.SharedMesh!.Colours[0].A / 255f;
            IEnumerable<SceneObject> Named(string name) => Enumerable.Range(0, root.ChildCount)
                .Select(index => root.GetChild(index).SceneObject).Where(part => part.Name == name);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_push_is_as_strong_beside_floating_things(bool floats)
    {
        if (floats)
            new SceneObject("Raft").AddComponent<Raft>();
        world.Load("rocket");
        world.Frames(20);
        world.Run("effect = play('rocket', { PlayMode = 3 })");
        // One frame starts the effect and ten of 0.02 s hold the push. For a mass of 1 kg that
        // makes 300 × 0.2 = 60 m/s, less 9.81 × 0.2 ≈ 2, so about 58.
        world.Frames(11);

        // 300 N for 0.2 s, less the gravity of that time.
        Assert.InRange(Node("effect").FindComponent<Rigidbody>()!.Velocity.Y, 57, 60);
    }

    /// <summary>As docs/effects.md has it.</summary>
    [Fact]
    public void A_coin_jumps_up_and_falls_in_small_steps()
    {
        world.Load("coin");
        world.Run("effect = play('coin', { PlayMode = 3 })");
        var heights = new List<float>();
        for (var i = 0; i < 100; i++)
        {
            world.Frames(1);
            heights.Add(Node("effect").Transform.Position.Y);
        }

        Assert.InRange(heights.Max(), 0.5f, 3.5f);
        Assert.True(heights[^1] < 0);
        // No frame may move the coin by more than 0.4, which is 20 m/s at 50 frames a second. The
        // lower limit catches a coin that never moves.
        Assert.InRange(heights.Zip(heights.Skip(1), static (a, b) => MathF.Abs(b - a)).Max(), 0.01f, 0.4f);
    }

    SceneObject Node(string effect) => world.NodeOf(effect);

    /// <summary>
    /// Reads the tint from the renderer's own property block, where the fading is found; the shared
    /// material would not show it.
    /// </summary>
    static Colour ColourOf(Renderer renderer)
    {
        var block = new PropertyBlock();
        renderer.GetPropertyBlock(block);
        return block.GetColour("_Color");
    }

    static Vector3 Round(Vector3 value) => new(MathF.Round(value.X, 3), MathF.Round(value.Y, 3), MathF.Round(value.Z, 3));

    /// <summary>Physics moves on in small steps beside it.</summary>
    sealed class Raft : ScriptComponent
    {
        /// <summary>
        /// The limit is for the next fixed step only, so each step asks again. The push must add up
        /// to the same over such short steps.
        /// </summary>
        protected internal override void OnFixed() => GameClock.LimitNextFixedStep(0.02f);
    }
}
