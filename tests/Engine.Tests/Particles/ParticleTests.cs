/*
 * Tests particle systems by stepping the engine at a known pace and comparing counts, places and
 * speeds with numbers worked out by hand. Add sets up each system while its object is switched off
 * and then starts it, so the first frame already has the final settings. Other helpers collect the
 * counts frame by frame or the places along X. The later tests check that absurd settings and huge
 * rates stay within limits and that memory is given back.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class ParticleTests : EmptyWorld
{
    [Theory]
    [InlineData(5)]
    [InlineData(60)]
    public void As_many_come_at_any_frame_rate(int frameRate)
    {
        // 40 a second living half a second make 20 at a time. One may be missing, as its end falls
        // right on a step.
        var system = Add(system => (system.EmissionRate, system.StartLifetime, system.Gravity) = (40, 0.5f, 10));
        Run(frameRate, 2);
        Assert.InRange(system.Count, 19, 20);
        Assert.Equal(system.Count, ParticleSystem.TotalCount);

        // Each stands where its age says: thrown sideways and pulled down.
        foreach (var particle in system.Particles)
        {
            // The place must follow the exact formula, half of 10 times the age squared. At 5
            // frames a second, adding speed times step would miss it by far.
            var age = particle.Lifetime - particle.Remaining;
            Assert.Equal(-10 * age, particle.Velocity.Y, 1e-3f);
            Assert.Equal(new Vector2(0, 5 * age), new Vector2(particle.Position.X, particle.Position.Z), new Close());
            Assert.Equal(-5 * age * age, particle.Position.Y, 1e-3f);
        }

        // Neighbours are 1/40 s apart with the oldest first. At 5 frames a second 8 are born in
        // each frame, so their births must be spread within it.
        var ages = system.Particles.ToArray().Select(static particle => particle.Remaining).ToArray();
        Assert.All(ages.Zip(ages.Skip(1)), static pair => Assert.Equal(0.025f, pair.Second - pair.First, 1e-3f));
    }

    [Fact]
    public void A_system_that_does_not_loop_ends_with_its_last_particle()
    {
        var system = Add(system =>
        {
            (system.Loop, system.Duration, system.StartDelay, system.StartLifetime) = (false, 0.5f, 0.2f, 0.4f);
            (system.EmissionRate, system.Bursts) = (0, [new(0, 5), new(0.3f, 2), new(0.5f, 100)]);
        });
        // Steps of 0.1 s: after the delay of 0.2 come 5, which live for four counts. The 2 join at
        // 0.3, which makes 7 for one count. The burst of 100 lies right at the end of the duration
        // and never comes.
        int[] expected = [0, 0, 5, 5, 5, 7, 2, 2, 2, 0, 0];
        Assert.Equal(expected, Counts(system, expected.Length));
        Assert.False(system.IsPlaying);
        // Playing again starts from the beginning, delay included.
        system.Play();
        Assert.Equal(expected, Counts(system, expected.Length));

        system.Loop = true;
        // With this duration only the first burst is left in each round: 5 come at steps 3, 6 and
        // so on to 30. Those of step 27 still live at step 30, which makes 10.
        system.Duration = 0.3f;
        system.Play();
        Step(30);
        Assert.Equal((true, 10), (system.IsPlaying, system.Count));
    }

    [Fact]
    public void Stop_lets_the_living_live_and_clear_does_not()
    {
        var parent = Add(static system => system.StartLifetime = 1);
        var child = Add(static system => system.StartLifetime = 1);
        // An object without a system stands between the two, and pausing and clearing must reach
        // past it.
        child.Transform.SetParent(new SceneObject("between").Transform);
        child.Transform.Parent!.SetParent(parent.Transform);
        Step(5);
        parent.Pause();
        // The particles are a view of the living store, so compare with a copy.
        var before = child.Particles.ToArray();
        Step(5);
        Assert.Equal(before, child.Particles.ToArray());
        parent.Play();
        Step(1);
        parent.Stop(withChildren: false);
        Assert.Equal((false, true), (parent.IsPlaying, child.IsPlaying));
        Assert.True(parent.Count > 0);
        // 1.1 s is longer than the lifetime of 1, so even the youngest particle at the stop is
        // gone.
        Step(11);
        Assert.Equal(0, parent.Count);
        Assert.True(child.Count > 0);
        parent.Clear();
        Assert.Equal(0, child.Count);

        child.SceneObject.SetActive(false);
        parent.SceneObject.SetActive(false);
        parent.SceneObject.SetActive(true);
        Step(5);
        // Play on the parent must not start a child whose object is switched off.
        parent.Play();
        Assert.Equal((true, false), (parent.Count > 0, child.Count > 0));
        Assert.Equal((true, false), (parent.IsPlaying, child.IsPlaying));
    }

    [Fact]
    public void Particles_move_with_the_object_or_stay_in_the_world()
    {
        var own = Add(static system => (system.StartSpeed, system.EmissionRate) = (0, 0));
        var world = Add(static system => (system.StartSpeed, system.EmissionRate, system.InWorldSpace) = (0, 0, true));
        foreach (var system in (ParticleSystem[])[own, world])
        {
            // With no rate and no speed, only these calls make particles, one before and one after
            // the move.
            system.Emit(1);
            system.Transform.Position = new Vector3(3, 0, 0);
            system.Emit(1);
            // Less than one step of 0.1 s, so the second particle dies in the next step and the
            // first stays.
            system.Particles[1].Remaining = 0.05f;
        }

        Assert.Equal([0, 0], Places(own));
        Assert.Equal([0, 3], Places(world));
        Step();
        Assert.Equal((1, 1), (own.Count, world.Count));
    }

    [Fact]
    public void Strange_settings_cost_neither_the_frame_nor_the_memory()
    {
        Action<ParticleSystem>[] settings =
        [
            static system => system.EmissionRate = float.PositiveInfinity,
            static system => system.EmissionRate = float.NaN,
            static system => (system.Duration, system.EmissionRate) = (0, 1e30f),
            static system => system.Duration = float.NaN,
            static system => system.StartLifetime = float.NaN,
            static system => system.StartSpeed = float.NaN,
            static system => system.Angle = float.NaN,
            static system => system.PlaybackSpeed = float.PositiveInfinity,
            static system => system.PlaybackSpeed = 1e30f,
            static system => system.PlaybackSpeed = -1,
            static system => system.MaxParticles = -5,
            static system => system.Bursts = [new(0, int.MaxValue), new(float.NaN, -7)],
            static system => system.StartDelay = float.NegativeInfinity,
        ];
        // The order of the settings counts: further down, number 0 (endless rate) must be full and
        // number 4 (lifetime not a number) empty. Add new ones at the end.
        var systems = settings.Select(Add).ToArray();
        Step(20);
        Assert.All(systems, static system => Assert.InRange(system.Count, 0, 1000));
        Assert.Equal((1000, 0), (systems[0].Count, systems[4].Count));
        Assert.Empty(Lines);
    }

    [Fact]
    public void All_particles_together_have_a_limit_and_their_places_go_with_them()
    {
        var systems = Enumerable.Range(0, 3).Select(static _ => Add(static system =>
            (system.MaxParticles, system.EmissionRate, system.StartLifetime) = (int.MaxValue, 1e9f, 0.5f))).ToArray();
        Step(5);
        Assert.InRange(ParticleSystem.TotalCount, 1000, 1_000_000);
        foreach (var system in systems)
            system.Emitting = false;
        // Ten seconds against a lifetime of half a second. Afterwards the systems must have given
        // up their memory, not just their count.
        Step(100);
        Assert.All(systems, static system => Assert.Equal(0, system.HeldBytes));
    }

    /// <summary>
    /// The angle is set before the caller's settings, so that a caller can still override it.
    /// </summary>
    static ParticleSystem Add(Action<ParticleSystem> set)
    {
        var owner = new SceneObject("particles");
        owner.SetActive(false);
        var system = owner.AddComponent<ParticleSystem>();
        system.Angle = 0;
        set(system);
        owner.SetActive(true);
        return system;
    }

    static void Run(int frameRate, int seconds)
    {
        // Fixes the length of a step at one part in frameRate of a second, so the loop covers the
        // given seconds.
        GameClock.CaptureFrameRate = frameRate;
        for (var i = 0; i < frameRate * seconds; i++)
            Runtime.Current.Step();
    }

    /// <summary>
    /// Each item steps the engine as a side effect. The collection expression walks the sequence
    /// once and at once, so the counts are in the order of the frames.
    /// </summary>
    static int[] Counts(ParticleSystem system, int frames) => [.. Enumerable.Range(0, frames).Select(_ =>
    {
        Step();
        return system.Count;
    })];

    static float[] Places(ParticleSystem system) =>
        [.. system.Particles.ToArray().Select(static particle => particle.Position.X)];

    sealed class Close : IEqualityComparer<Vector2>
    {
        public bool Equals(Vector2 a, Vector2 b) => Vector2.Distance(a, b) < 1e-3f;

        /// <summary>
        /// Places that count as equal need equal hash codes, and a constant is the simple way to
        /// ensure that.
        /// </summary>
        public int GetHashCode(Vector2 place) => 0;
    }
}
