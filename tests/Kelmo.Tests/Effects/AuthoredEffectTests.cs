/*
 * Plays the sample effects and checks at chosen moments what can be seen and heard of them.
 * PlayAll loads the variants of a sample and runs a test's steps on each of them several times in
 * one world, so whatever a round leaves behind is counted in the next. The steps start and steer
 * the effect through Lua, where it is the global "effect", and then look for parts by name with
 * Seen or for playing sounds with Heard. The expected moments work out at 0.02 s a frame, 50
 * frames to the second. Many tests end by checking that the cache holds one copy, ready to be used
 * again.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Each effect plays right the first, the second and the hundredth time, in any order of its components.</summary>
public sealed class AuthoredEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>In the scene, and on somebody.</summary>
    [Theory]
    [InlineData("play('{0}', {{ PlayMode = 0, Position = Vector3.New(5, 0, 7) }})")]
    [InlineData("add(hero, '{0}', 4, {{ Kind = 3 }}, '', Vector3.New(2, 0, 3))")]
    public void Copies_of_a_ring_live_their_own_time_wherever_it_stands(string start)
    {
        // From (3, 0, 4) the offset (2, 0, 3) of the second case leads to (5, 0, 7), where the
        // first case puts its effect. One expected place therefore serves both.
        world.Run("hero = spawn('hero') hero:SetPositionXYZ(3, 0, 4)");
        world.RunUntil("#ready == 1");
        PlayAll("rings", name =>
        {
            world.Run("effect = " + string.Format(start, name));
            var now = 0;
            // Pairs of a frame, counted from the start, and the rings seen then. They fit lives of
            // 0.5 s that begin at 0, 0.1, 0.2 and 0.3 s: at frame 34, 0.68 s, the last two are
            // left, and at frame 45, 0.9 s, none.
            foreach (var (frame, count) in new[] { (12, 3), (22, 4), (34, 2), (39, 1), (45, 0) })
            {
                world.Frames(frame - now);
                now = frame;
                var rings = Seen(name);
                Assert.Equal(count, rings.Length);
                // Scale and height both run from 1 to 2 in the same time, so a ring's height
                // equals its scale at any moment.
                Assert.All(rings, static ring => AssertNear(new(5, ring.LocalScale.X, 7), ring.Position));
                // Rings 0.1 s apart differ by 0.2 in scale. Equal values would mean that copies
                // share one clock.
                Assert.Equal(count, rings.Select(static ring => MathF.Round(ring.LocalScale.X, 1)).Distinct().Count());
            }
        });
    }

    /// <summary>Also when scripts hold something of it, so that it ends for good.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("node = effect:GetNode()")]
    public void What_bursts_at_its_end_glows_for_a_while_and_is_gone(string hold) => PlayAll("farewell", name =>
    {
        // The quoted braces in the holes write the braces of the Lua table, as a bare one would
        // open a hole of the C# string.
        world.Run($"effect = play('{name}', {"{"} PlayMode = 2 {"}"}) {hold}");
        world.Frames(15);
        // At 0.3 s the body has ended, at 0.2 s, and has set off the burst with its glow.
        Assert.Equal((0, 1, 1), (Seen("body").Length, Seen("burst").Length, Seen("glow").Length));
        world.Run("effect:Release()");
        world.Frames(15);
        // At 0.6 s the released effect still shows its burst, which lasts from 0.2 to 0.7 s.
        Assert.Equal((1, 1), (Seen("burst").Length, Seen("glow").Length));
        world.Frames(10);
        // At 0.8 s the burst is over and its glow is halfway through its fade of 0.2 s.
        Assert.Equal((0, 1), (Seen("burst").Length, Seen("glow").Length));
        world.Frames(15);
        Assert.Empty(Seen("glow"));
        // A node that a script holds must not come back in another play, so that effect is not
        // kept for reuse.
        Assert.Equal(hold.Length > 0 ? 0 : 1, world.Effects.Cache.Count(name + "#middle"));
    });

    /// <summary>Unless the effect is hidden, or let go.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("effect:SetHidden(true)")]
    [InlineData("effect:Release()")]
    public void What_a_part_has_left_behind_outlives_it(string end) => PlayAll("lantern", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        world.Frames(14);
        // At 0.28 s everything is there. The names come in the order of the list in Left, not in
        // that of their appearance.
        Assert.Equal("sheet rain free bound splash", Left());
        world.Frames(8);
        // At 0.44 s the sheet and the rain have ended, at 0.3 s. The bound light has gone with its
        // sheet; the free one and the splash go on.
        Assert.Equal("free splash", Left());
        world.Run(end);
        world.Frames(2);
        Assert.Equal(end == "" ? "free splash" : "", Left());
        world.Frames(18);
        // Both began at about 0.1 s and live for 0.6 s, so at 0.84 s they are over in any case.
        Assert.Equal("", Left());
        // In one case this is the second release, and the cache must still hold the effect once.
        world.Run("effect:Release()");
        Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));

        static string Left() =>
            string.Join(' ', new[] { "sheet", "rain", "free", "bound", "splash" }.Where(static part => Seen(part).Length > 0));
    });

    [Theory]
    [InlineData("sheet_pales", 255, 127)]
    [InlineData("sheet_reddens", 127, 255)]
    [InlineData("frames_pale", 255, 127)]
    [InlineData("frames_redden", 127, 255)]
    public void Sprites_have_the_colours_of_their_vertices(string sample, int green, int alpha) => PlayAll(sample, name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        // Half a second, when the change is half done: paling halves alpha and leaves green at
        // 255, while reddening takes green from 255 to about 127 and leaves alpha. The tolerance
        // of 6 covers the step of a frame.
        world.Frames(25);
        var mesh = world.NodeOf("effect").FindComponent<MeshFilter>()!.SharedMesh!;
        Assert.Equal(4, mesh.Colours.Length);
        Assert.All(mesh.Colours, colour =>
        {
            Assert.InRange(colour.G, green - 6, green + 6);
            Assert.InRange(colour.A, alpha - 6, alpha + 6);
        });
        world.Run("effect:Release()");
        Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));
    });

    [Theory]
    [InlineData("factory")]
    [InlineData("spirals")]
    [InlineData("held")]
    [InlineData("splash")]
    [InlineData("streak")]
    public void An_effect_that_plays_once_lasts_as_long_as_its_last_part(string sample) => PlayAll(sample, name =>
    {
        // The log is emptied in each round, so its length counts the releases of this play alone.
        // The samples reach about one second by different sums: spirals spawns its fourth particle
        // at 0.75 s, and that lives for 0.25 s; held waits 0.25 s and then needs 0.5 and 0.25 s;
        // splash falls one metre in about 0.45 s and shows its last part for 0.52 s.
        world.Run($"log = {"{}"} play('{name}', {"{"} PlayMode = 0, OnRelease = note 'over', Position = Vector3.New(0, 1, 0) {"}"})");
        world.Frames(47);
        // At 0.94 s the last part is still seen and nothing has been reported. The next check, at
        // 1.1 s, is past the end.
        Assert.Single(Seen("last"));
        Assert.Equal(0, world.Get<int>("#log"));
        world.Frames(8);
        Assert.Equal(1, world.Get<int>("#log"));
    });

    /// <summary>Also after it was hidden.</summary>
    [Fact]
    public void What_waits_and_changes_its_colour_is_seen_when_all_of_it_has_waited() => PlayAll("flash", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        for (var i = 0; i < 2; i++)
        {
            // Looks at 0.2, 0.4 and 0.6 s. The colour curve waits 0.1 s and the material 0.5 s, so
            // the longer wait decides when the renderer comes on.
            foreach (var isSeen in new[] { false, false, true })
            {
                world.Frames(10);
                Assert.Equal(isSeen, world.NodeOf("effect").FindComponent<MeshRenderer>()!.Enabled);
            }

            // At 0.6 s the curve has run for 0.5 of its 1 s, and grey (0.5, 0.5, 0.5) is halfway
            // to green (0, 1, 0).
            AssertColour(new Colour(0.25f, 0.75f, 0.25f));
            world.Run("effect:SetHidden(true)");
            world.Frames(2);
            world.Run("effect:SetHidden(false)");
        }

        world.Run("effect:Release()");
        Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));
    });

    [Fact]
    public void What_fades_keeps_the_colour_of_its_own_material() => PlayAll("veil", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        for (var i = 0; i < 3; i++)
        {
            world.Frames(25);
            // The material's #40C000 is (0.25, 0.75, 0), and half a second of fading leaves alpha
            // at 0.5. Were a new start to fade from the faded colour, the second look would find
            // 0.25.
            AssertColour(new Colour(0.25f, 0.75f, 0, 0.5f));
            world.Run(i == 0 ? "effect:Replay()" : "effect:SetHidden(true) effect:SetHidden(false)");
        }

        world.Run("effect:Release()");
        Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));
    });

    [Fact]
    public void Clips_begin_anew_with_each_play() => PlayAll("chest", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        world.Frames(11);
        // At 0.22 s an eased curve from 0 to 80 degrees stands at 80 × (3 × 0.22² − 2 × 0.22³),
        // about 9.9. A clip that went on from its last play would be further along.
        Assert.InRange(Assert.Single(Seen("lid")).LocalEulerAngles.X, 9, 11);
        world.Run("effect:Release()");
        Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));
    });

    [Fact]
    public void Sounds_that_repeat_come_back_after_their_effect_was_hidden() => PlayAll("noises", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        world.Frames(2);
        Assert.Equal("click open", Noises());
        // At 0.5 s the first "open" has ended, and the second is due at 1 s.
        world.Frames(23);
        Assert.Equal("click", Noises());
        world.Run("effect:SetHidden(true)");
        world.Frames(60);
        Assert.Equal("", Noises());
        world.Run("effect:SetHidden(false)");
        // Hiding stops the clock of the repeats at 0.5 s, so "open" comes 0.5 and 1.5 s after the
        // effect is shown again. The looks fall at 0.4, 0.6, 1.4, 1.6, 2.4 and 2.8 s, and the last
        // two find "click" alone because the three repeats are used up.
        foreach (var heard in new[] { "click", "click open", "click", "click open", "click", "click" })
        {
            world.Frames(heard == "click" ? 20 : 10);
            Assert.Equal(heard, Noises());
            world.Frames(heard == "click" ? 0 : 20);
        }

        world.Run("effect:Release()");
        // No frame has passed since the release: the sounds must stop at once.
        Assert.Equal("", Noises());

        static string Noises() => string.Join(' ', Heard().Select(static source => source.Clip!.Name).Order());
    });

    /// <summary>With its hero, its effect, or because that has played.</summary>
    [Theory]
    [InlineData("halo", 3, "hero:SetHidden")]
    [InlineData("halo", 3, "effect:SetHidden")]
    [InlineData("puff", 1, "effect:SetHidden")]
    public void Smoke_that_has_faded_rises_and_hisses_again(string sample, int mode, string hide)
    {
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        PlayAll(sample, name =>
        {
            // "hide" holds a Lua method without its arguments. Its start tells whether the effect
            // is worn by the hero or stands in the scene, and so how it is added here and removed
            // at the end.
            world.Run(hide.StartsWith("hero")
                ? $"effect = add(hero, '{name}', 4, {"{"} Kind = 1 {"}"})"
                : $"effect = play('{name}', {"{"} PlayMode = {mode} {"}"})");
            for (var i = 0; i < 3; i++)
            {
                world.Frames(12);
                Assert.NotEqual(0, Assert.Single(Seen("smoke")).FindComponent<ParticleSystem>()!.Count);
                Assert.Single(Heard());
                // In mode 1 the effect plays out by itself within the 40 frames, and the call with
                // false below starts it again without a hide before it.
                if (mode != 1)
                    world.Run(hide + "(true)");
                world.Frames(40);
                Assert.Equal((0, 0), (Seen("smoke").Length, Heard().Length));
                world.Run(hide + "(false)");
            }

            if (mode != 1)
            {
                // A script puts the fire out meanwhile.
                world.Run(hide + "(true)");
                world.Frames(2);
                // Emission is switched off while the effect is hidden, and showing it must not
                // switch it on again: the smoke object returns, but without particles.
                world.Run("effect:SetEmission(false)");
                world.Frames(40);
                world.Run(hide + "(false)");
                world.Frames(12);
                Assert.Equal(0, Assert.Single(Seen("smoke")).FindComponent<ParticleSystem>()!.Count);
            }

            world.Run(hide.StartsWith("hero") ? "hero:RemoveStaticEffect(effect)" : "effect:Release()");
            world.Frames(40);
            Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));
        });
    }

    /// <summary>Shown again while it fades, when it has come to its own end meanwhile, and whenever it has played.</summary>
    [Theory]
    [InlineData("wisp", 3, 2)]
    [InlineData("wisp", 3, 40)]
    [InlineData("wisp", 1, 40)]
    [InlineData("wisps", 3, 2)]
    [InlineData("wisps", 3, 40)]
    [InlineData("nest", 3, 2)]
    public void What_lingers_begins_each_time_as_large_and_in_the_same_place(string sample, int mode, int pause) =>
        PlayAll(sample, name =>
        {
            world.Run($"effect = play('{name}', {"{"} PlayMode = {mode} {"}"})");
            for (var i = 0; i < 4; i++)
            {
                world.Frames(12);
                var glows = Seen("glow");
                // The samples other than "wisp" have a duplicator, so several glows must be there
                // at the same time.
                Assert.Equal(sample != "wisp", glows.Length > 1);
                // The curves move a glow by one metre and double its size, starting from where it
                // stands. If a start did not restore its first state, place and size would drift
                // from round to round.
                Assert.All(glows, static glow => AssertNear(Vector3.UnitX, glow.Position));
                Assert.All(glows, static glow => AssertNear(new(2), glow.LossyScale));
                if (mode != 1)
                    world.Run("effect:SetHidden(true)");
                // Two frames are 0.04 s, well inside the fade of 0.4 s; 40 frames are 0.8 s, long
                // after it.
                world.Frames(pause);
                world.Run("effect:SetHidden(false)");
            }

            world.Run("effect:Release()");
            world.Frames(40);
            Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));
        });

    /// <summary>Without an effect around it, whatever has moved it meanwhile. A script has hung it there.</summary>
    [Theory]
    [InlineData(typeof(NcDetachParent), typeof(NcCurveAnimation))]
    [InlineData(typeof(NcCurveAnimation), typeof(NcDetachParent))]
    public void What_lingers_in_a_scene_begins_again_where_it_began(params Type[] components)
    {
        var owner = new SceneObject("owner");
        var leaf = new SceneObject("leaf");
        // Kept inactive until the components and the curve are in place, so that none of them
        // starts half set up.
        leaf.SetActive(false);
        foreach (var type in components)
            leaf.AddComponent(type);
        leaf.FindComponent<NcCurveAnimation>()!.m_CurveInfoList.Add(new NcInfoCurve
        {
            m_ApplyType = CurveApplyType.SCALE,
            m_AniCurve = new AnimationCurve([new(0, 1)]),
            m_bApplyOption = [true, true, true, false],
        });
        leaf.SetActive(true);
        leaf.Transform.SetParent(owner.Transform);
        // The leaf is hung up and raised after its components have started, so the place to return
        // to is this one and not the one at activation.
        leaf.Transform.LocalPosition = Vector3.UnitY;
        for (var i = 0; i < 4; i++)
        {
            owner.SetActive(false);
            world.Frames(3);
            owner.SetActive(true);
            world.Frames(3);
            AssertNear(Vector3.UnitY, leaf.Transform.Position);
            AssertNear(new(2), leaf.Transform.LossyScale);
            // Moves it away on purpose. The next round must find it at (0, 1, 0) again.
            leaf.Transform.Position += Vector3.UnitX;
        }
    }

    [Fact]
    public void The_shortest_flash_is_seen_as_long_each_time() => PlayAll("flicker", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        var seen = 0;
        for (var i = 0; i < 50; i++)
        {
            world.Frames(1);
            seen += Seen("light").Length;
        }

        // In 50 frames, one second, ten flashes come, and each may be seen for a single frame. A
        // flash that stayed for two would raise the sum.
        Assert.Equal(10, seen);
        world.Run("effect:Release()");
    });

    [Fact]
    public void What_begins_anew_while_it_fades_is_as_it_was_at_first() => PlayAll("gust", name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        for (var i = 0; i < 3; i++)
        {
            // Looks at 0.14, 0.28 and 0.42 s: before the start delay of 0.2 s is over, while it
            // blows, and after its life of 0.3 s has ended.
            foreach (var isBlowing in new[] { false, true, false })
            {
                world.Frames(7);
                Assert.Equal(isBlowing, world.NodeOf("effect").FindComponent<ParticleSystem>()!.Count > 0);
            }

            // At 0.42 s the fade, which lasts until 0.5 s, is still running. The new play must
            // wait out its start delay again all the same.
            world.Run("effect:Replay()");
        }

        world.Run("effect:Release()");
    });

    /// <summary>It fades at once, or with its effect.</summary>
    [Theory]
    [InlineData("streak", 0.63f, 0.23f)]
    [InlineData("wake", 1, 1)]
    public void A_ribbon_that_leaves_its_effect_is_seen_each_time(string sample, float alpha, float later) => PlayAll(sample, name =>
    {
        world.Run($"effect = play('{name}', {"{"} PlayMode = 3 {"}"})");
        // Looks at 0.4 and 0.8 s. "streak" fades over one second and loses about 0.4 between the
        // two; "wake" waits for its effect to end and stays at full alpha.
        foreach (var expected in new[] { alpha, later })
        {
            world.Frames(20);
            var ribbon = Assert.Single(Ribbons());
            Assert.Equal(expected, EffectColours.Read(ribbon).A, 0.05f);

            // As long as two fifths of its circle.
            Assert.InRange(ribbon.Bounds.Size.Length(), 1.5f, 2.5f);
        }

        world.Run("effect:Release()");
        world.Frames(15);
        Assert.Empty(Ribbons());
        Assert.Equal(1, world.Effects.Cache.Count(name + "#middle"));

        static IEnumerable<MeshRenderer> Ribbons() =>
            Seen("Ribbon").Select(static ribbon => ribbon.FindComponent<MeshRenderer>()!).Where(static ribbon => ribbon.Enabled);
    });

    [Fact]
    public void Effects_go_along_to_the_next_scene_with_whoever_bears_them()
    {
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        PlayAll("companions", name =>
        {
            world.Run($"effect = add(hero, '{name}', 4, {"{"} Kind = 1 {"}"})");
            // A second copy that nobody bears, for comparison. Its maker is taken out before it is
            // active, so that it adds no further copy or sound to the counts below.
            var own = (SceneObject)EngineObject.Copy(world.NodeOf("effect"));
            own.Transform.SetParent(null);
            EngineObject.DestroyNow(own.Transform.Find("maker")!.SceneObject);
            own.SetActive(true);
            world.Frames(3);
            Assert.Equal(2, Seen("glow").Length);
            // The next scene has nothing in it, so whatever is found there has come along with the
            // hero.
            Scenes.Provide("elsewhere", static () => { });
            Scenes.Load("elsewhere");
            world.Run("hero:SetPositionXYZ(7, 0, 0)");
            world.Frames(2);
            // One glow is left, the hero's, one metre above the new place; the glow of the unborne
            // copy went with its scene.
            AssertNear(new(7, 1, 0), Assert.Single(Seen("glow")).Position);
            AssertNear(new(7, 0, 0), Assert.Single(Seen("copy")).Position);
            Assert.Single(Heard());
            world.Run("hero:RemoveStaticEffect(effect)");
            world.Frames(2);
            // Two frames after the removal the glow is still fading, which takes 0.2 s.
            AssertNear(new(7, 1, 0), Assert.Single(Seen("glow")).Position);
            world.Frames(130);
            Assert.Equal((0, 0, 0), (Seen("glow").Length, Seen("copy").Length, Heard().Length));
        });
    }

    /// <summary>
    /// The tolerance is a distance over all four channels together, not one for each.
    /// </summary>
    void AssertColour(Colour expected) => Assert.Equal(expected,
        EffectColours.Read(world.NodeOf("effect").FindComponent<MeshRenderer>()!), static (a, b) => Vector4.Distance(a, b) < 0.04f);

    static AudioSource[] Heard() =>
        [.. Resources.FindAll(typeof(AudioSource)).Cast<AudioSource>().Where(static source => source.IsPlaying)];

    static void AssertNear(Vector3 expected, Vector3 place) =>
        Assert.Equal(expected, place, static (a, b) => Vector3.Distance(a, b) < 0.01f);

    /// <summary>
    /// Inactive objects are left out, since parts such as "burst" also exist as switched-off
    /// children that serve as patterns for the copies.
    /// </summary>
    static Transform[] Seen(string name) =>
        [.. Resources.FindAll(typeof(Transform)).Cast<Transform>().Where(found => found.Name == name && found.SceneObject.Active)];

    /// <summary>
    /// Loads all variants at once and lets 20 frames pass before the first play. The rounds, 3 or
    /// 100 as Endurance chooses, follow one another in the same world, which is what lets a later
    /// play reveal what an earlier one has changed.
    /// </summary>
    void PlayAll(string sample, Action<string> play)
    {
        var names = AuthoredSamples.NamesOf(sample);
        world.Load(names);
        world.Frames(20);
        foreach (var name in names)
            for (var i = 0; i < Endurance.Choose(3, 100); i++)
                play(name);
    }
}
