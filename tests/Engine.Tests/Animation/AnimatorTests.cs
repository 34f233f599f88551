/*
 * Exercises the Animator, which runs the states of a controller on layers: fades, transitions,
 * clip events, layer weights, copies, deactivation, refused input and allocation. Most tests read
 * the height of a puppet's arms: idle holds the left one at 0, walk lifts both from 0 to 1 and hit
 * from 10 to 20, in one second. Step moves time by a tenth of a second per count. The parameter
 * loop starts as false, so these states play once until a test sets it.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class AnimatorTests : EmptyWorld
{
    const float Near = 1e-4f;

    [Fact]
    public void A_fade_blends_two_states_and_ends_in_the_second()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        puppet.SetBool("loop", true);
        puppet.Play("hit");
        puppet.CrossFade("walk", 0.5f);
        Assert.True(puppet.InTransition(0));
        Assert.Equal((0.5f, 0f), (puppet.Transition(0).Duration, puppet.Transition(0).NormalisedTime));

        // After two tenths hit has risen to 12 and walk to 0.2, and the fade is at two fifths.
        Step(2);
        Assert.Equal(12 * 0.6f + 0.2f * 0.4f, Puppet.Left(puppet), Near);
        Assert.Equal(0.4f, puppet.NextClips(0)[0].Weight, Near);
        Assert.True(puppet.NextState(0).IsName("walk"));

        Step(3);
        Assert.False(puppet.InTransition(0));
        Assert.True(puppet.CurrentState(0).IsName("base.walk"));
        Assert.Equal(0.5f, puppet.CurrentState(0).NormalisedTime, Near);
        Assert.Equal(0.5f, Puppet.Right(puppet), Near);
    }

    [Fact]
    public void A_fade_that_breaks_off_another_starts_from_what_is_seen()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        puppet.SetBool("loop", true);
        puppet.Play("hit", 0, 0.5f);
        puppet.CrossFadeSeconds("walk", 0.4f);
        Step(2);
        var seen = Puppet.Left(puppet);
        puppet.CrossFadeSeconds("idle", 1);
        // Advancing by 0 poses without moving time, which shows that the new fade starts from the
        // blend last seen, here 17 * 0.5 + 0.2 * 0.5 = 8.6.
        puppet.Advance(0);
        Assert.Equal(seen, Puppet.Left(puppet), Near);
        Step(5);
        // The blend that was broken off is frozen: halfway to idle, whose height is 0, half of it
        // is left.
        Assert.Equal(seen / 2, Puppet.Left(puppet), Near);
    }

    [Fact]
    public void What_fades_out_neither_begins_again_nor_stops_because_of_what_comes()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        var ear = puppet.SceneObject.AddComponent<Ear>();
        puppet.Controller!.Clips[2].Events = [new(0.1f, "Hear", "blow")];
        puppet.Play("hit");
        Step(15);
        // Hit has ended at 20 and must stay there although loop is now switched on; the single
        // blow shows that it did not start again.
        Fade("idle", repeats: true, static _ => 20);
        Assert.Equal(["blow"], ear.Heard);

        puppet.Play("walk");
        Step(18);
        // Walk was looping and must go on after loop is switched off: at the third tenth it stands
        // at (18 + 3) % 10 / 10 = 0.1, and the fade leaves 0.7 of that.
        Fade("idle", repeats: false, static tenths => (18 + tenths) % 10 / 10f);

        void Fade(string to, bool repeats, Func<int, float> left)
        {
            puppet.CrossFadeSeconds(to, 1);
            // The parameter changes only after the fade has begun, when the old state is already
            // on its way out.
            puppet.SetBool("loop", repeats);
            for (var tenths = 1; tenths < 10; tenths++)
            {
                Step();
                Assert.Equal(left(tenths) * (1 - tenths / 10f), Puppet.Left(puppet), Near);
            }
        }
    }

    [Fact]
    public void Fades_of_figures_of_different_sizes_allocate_nothing()
    {
        var controllers = Enumerable.Range(1, 3).Select(parts => new Controller([],
        [
            new ControllerLayer("base",
                Puppet.State("stand", Puppet.Clip(0, 1, [.. Enumerable.Range(0, parts).Select(i => $"part{i}")])),
                Puppet.State("sit", Puppet.Clip(1, 0, "part0"))),
        ])).ToArray();
        var puppets = controllers.Select(Puppet.Add).ToArray();
        var round = 0;
        void Frame()
        {
            // A fade takes a second but the next comes after three tenths, so from the second
            // round on each breaks off another.
            foreach (var puppet in puppets)
                puppet.CrossFadeSeconds(round % 2 == 0 ? "sit" : "stand", 1);
            round++;
            Step(3);
        }

        // Two rounds go ahead, one to each state, so that what is set up on first use is not
        // counted.
        Frame();
        Frame();
        Assert.Equal(0, Allocations.OfTenFrames(Frame));
    }

    [Fact]
    public void A_state_that_does_not_repeat_holds_its_end_while_its_time_goes_on()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        puppet.SetBool("loop", true);
        puppet.Play("walk");
        Step(24);
        Assert.Equal(2.4f, puppet.CurrentState(0).NormalisedTime, Near);
        Assert.Equal(0.4f, Puppet.Left(puppet), Near);

        // Fading to something that plays once must not make the running state jump to its end.
        puppet.SetBool("loop", false);
        Step(1);
        Assert.Equal(0.5f, Puppet.Left(puppet), Near);
        // The third round is finished first; from 3.0 on the height stays at 1 while the time goes
        // on to 3.5.
        Step(10);
        Assert.Equal(1, Puppet.Left(puppet), Near);
        Assert.Equal(3.5f, puppet.CurrentState(0).NormalisedTime, Near);

        // What stands still is not drawn or joined anew.
        var arm = puppet.Transform.Find("left")!;
        arm.Changed = false;
        Step();
        Assert.False(arm.Changed);

        // Whoever plays it again from there sees the same.
        puppet.Play("walk", 0, 3.5f);
        Step();
        Assert.Equal(1, Puppet.Left(puppet), Near);
    }

    [Fact]
    public void What_a_state_does_not_move_stands_as_it_did_before()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        puppet.Transform.Find("right")!.LocalPosition = new Vector3(0, 7, 0);
        puppet.Play("hit", 0, 1);
        Step();
        Assert.Equal(20, Puppet.Right(puppet), Near);

        // A copy made in the middle of a movement knows it too.
        var copy = ((Animator)EngineObject.Copy(puppet));
        foreach (var one in (Animator[])[puppet, copy])
        {
            one.Play("idle");
            Step();
            Assert.Equal((0, 7), (Puppet.Left(one), Puppet.Right(one)));
        }

        // The resting heights outlive the controller: the new one moves the left arm only, and the
        // right one still stands at 7.
        copy.Controller = null;
        copy.Controller = new Controller([],
            [new ControllerLayer("only", new ControllerState("left", Puppet.Clip(3, 3, "left")))]);
        Step();
        Assert.Equal((3, 7), (Puppet.Left(copy), Puppet.Right(copy)));
    }

    [Fact]
    public void An_upper_layer_covers_what_its_state_moves_by_its_weight()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        puppet.Play("hit", 0, 1);
        Step();
        Assert.Equal((20, 20), (Puppet.Left(puppet), Puppet.Right(puppet)));
        puppet.Play("wave");
        Assert.True(puppet.CurrentState(1).IsName("wave"));
        // Half the weight takes the right arm from 20 towards 50, to 35; wave has no curve for the
        // left arm, which stays at 20.
        puppet.SetLayerWeight(1, 0.5f);
        Step();
        Assert.Equal((20, 35), (Puppet.Left(puppet), Puppet.Right(puppet)));
    }

    [Fact]
    public void Transitions_take_their_trigger_and_wait_for_their_moment()
    {
        var puppet = Puppet.Add(Puppet.Controller(
            new ControllerTransition("hit")
            {
                Duration = 0,
                Conditions = [new("go"), new("speed", ConditionTest.Above, 2)],
            },
            new ControllerTransition("idle") { From = "hit", Duration = 0, After = 0.5f }));
        // Speed starts at 1, which is not above 2, so the trigger alone changes nothing and stays
        // set until the other condition holds too.
        puppet.SetTrigger("go");
        Step();
        Assert.True(puppet.CurrentState(0).IsName("idle"));
        puppet.SetFloat("speed", 3);
        Step();
        Assert.True(puppet.CurrentState(0).IsName("hit"));
        // Taking the transition uses up the trigger; otherwise hit would be entered again from
        // idle, as speed is still 3.
        Assert.False(puppet.GetBool("go"));
        Step(4);
        Assert.True(puppet.CurrentState(0).IsName("hit"));
        Step();
        Assert.True(puppet.CurrentState(0).IsName("idle"));
    }

    [Fact]
    public void Events_come_once_in_each_round()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        var ear = puppet.SceneObject.AddComponent<Ear>();
        // Listed out of order, the events must still arrive by their time. Where one round passes
        // into the next, the end comes before the start.
        puppet.Controller!.Clips[1].Events = [new(1, "Hear", "end"), new(0, "Hear", "start"),
            new(0.35f, "Hear", "middle")];
        puppet.SetBool("loop", true);
        puppet.Play("walk");
        Step(9);
        Assert.Equal(["start", "middle"], ear.Heard);
        ear.Heard.Clear();
        Step(3);
        Assert.Equal(["end", "start"], ear.Heard);
        ear.Heard.Clear();
        puppet.SetBool("loop", false);
        puppet.Play("walk");
        Step(30);
        Assert.Equal(["start", "middle", "end"], ear.Heard);

        // Who is gone after the first event is not looked for with the next one.
        puppet.Controller.Clips[1].Events = [new(0, "Go", ""), new(0.01f, "Hear", "nothing")];
        puppet.Play("walk");
        Step();
        // The variable still holds a reference; the comparison is the engine's own and is true for
        // a destroyed object.
        Assert.True(puppet == null);
        Assert.Empty(Lines);
    }

    [Fact]
    public void An_object_that_was_inactive_begins_again_unless_it_keeps_its_state()
    {
        var puppet = Puppet.Add(Puppet.Controller());
        foreach (var keeps in (bool[])[false, true])
        {
            puppet.KeepStateOnDisable = keeps;
            puppet.SetBool("loop", true);
            puppet.Play("walk");
            // Switching off only the component keeps the state in both rounds; deactivating the
            // whole object loses state and parameters unless KeepStateOnDisable is set.
            puppet.Enabled = false;
            puppet.Enabled = true;
            Assert.True(puppet.CurrentState(0).IsName("walk"));
            puppet.SceneObject.SetActive(false);
            puppet.SceneObject.SetActive(true);
            Assert.Equal(keeps, puppet.CurrentState(0).IsName("walk"));
            Assert.Equal(keeps, puppet.GetBool("loop"));
        }

        // What is asked of an inactive object is there when it comes back.
        puppet.KeepStateOnDisable = false;
        puppet.SceneObject.SetActive(false);
        puppet.Play("hit");
        puppet.Enabled = false;
        puppet.Enabled = true;
        puppet.SceneObject.SetActive(true);
        Assert.True(puppet.CurrentState(0).IsName("hit"));
    }

    [Fact]
    public void Strange_values_are_refused_and_strange_content_is_reported_once()
    {
        var empty = new AnimationClip { Name = "empty" };
        var lost = Puppet.Clip(0, 1, "tail");
        var controller = new Controller([],
            [new ControllerLayer("base", new ControllerState("empty", empty), new ControllerState("lost", lost))]);
        var puppets = Enumerable.Range(0, 3).Select(_ => Puppet.Add(controller)).ToArray();
        var puppet = puppets[0];
        Action[] refused =
        [
            () => puppet.Speed = float.NaN,
            () => puppet.Advance(float.PositiveInfinity),
            () => puppet.Play("lost", 0, float.NaN),
            () => puppet.CrossFade("lost", float.NaN),
            () => puppet.CurrentState(1),
            () => puppet.SetLayerWeight(-2, 1),
            () => puppet.Play("lost", 5),
            () => puppet.GetParameter(0),
        ];
        Assert.All(refused, action => Assert.Throws<ArgumentOutOfRangeException>(action));

        // The puppets share one controller, and a problem is reported once and not per puppet: two
        // calls for nowhere give one line.
        puppet.Play("nowhere");
        puppets[1].Play("nowhere");
        puppets[2].SetFloat("nothing", 1);
        Step(11);
        // A clip without curves counts as one second long, so 11 steps make 1.1 rounds.
        Assert.Equal(1.1f, puppet.CurrentState(0).NormalisedTime, Near);
        Assert.Equal(3, Lines.Count);
        Assert.All((string[])["nothing", "nowhere", "tail"], name =>
            Assert.Single(Lines, line => line.Text.Contains(name, StringComparison.Ordinal)));

        var bare = new SceneObject("bare").AddComponent<Animator>();
        // Without a controller there are no layers, yet these questions get empty answers instead
        // of an exception, and Play adds no message.
        Assert.Equal((0, 0f, false), (bare.LayerCount, bare.CurrentState(0).Length, bare.GetBool("loop")));
        bare.Play("walk");
        Step();
        Assert.Equal(3, Lines.Count);
    }

    [Fact]
    public void Animators_and_particles_make_no_garbage()
    {
        var controller = Puppet.Controller();
        for (var i = 0; i < 20; i++)
        {
            var puppet = Puppet.Add(controller);
            puppet.SetBool("loop", true);
            // The fade outlasts the 60 steps of warming up and the 20 measured ones, so blending
            // is part of what is measured.
            puppet.CrossFadeSeconds("walk", 100);
            puppet.SceneObject.AddComponent<ParticleSystem>().EmissionRate = 100;
        }

        Step(60);
        Assert.Equal(0, Allocations.OfTenFrames(Runtime.Current.Step));
    }

    /// <summary>
    /// Receives clip events, which reach its methods by name with the event's text: renaming Hear
    /// or Go would break the tests that name them in strings.
    /// </summary>
    sealed class Ear : ScriptComponent
    {
        public List<string> Heard { get; } = [];

        public void Hear(string what) => Heard.Add(what);

        /// <summary>
        /// Destroys the owner at once, while events of the same step are still due.
        /// </summary>
        public void Go(string _) => EngineObject.DestroyNow(SceneObject);
    }
}
