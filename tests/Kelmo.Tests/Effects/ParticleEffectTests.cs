/*
 * Plays effects by script in a simulated world, steps it by a counted number of frames and
 * compares particles, splashes and playing sounds with values worked out beforehand. A test loads
 * its effect files, starts them through script variables, lets frames pass and then reads the
 * engine's own objects. Particles leads from a script variable to its particle system, and Shared
 * to the node whose children serve several effects at once. The world is made anew for each test
 * and disposed after it, while the game is shared by the whole class.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class ParticleEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(20, 1)]
    [InlineData(60, 1)]
    [InlineData(60, 2)]
    public void Bursts_and_pauses_come_when_the_fields_say(int rate, int speed)
    {
        // With a fixed frame rate a number of frames stands for a known time, so the same table of
        // counts has to hold at 20 and at 60 frames a second.
        GameClock.CaptureFrameRate = rate;
        world.Load("bursts", "waves");
        // The second round plays what the first gave back: the cache holds one of each after both
        // rounds. A clock or burst counter that was not reset would spoil the counts here.
        for (var round = 0; round < 2; round++)
        {
            world.Run($"""
                bursts, waves = play('bursts', {"{"} PlayMode = 3 {"}"}), play('waves', {"{"} PlayMode = 3 {"}"})
                bursts:SetSpeed({speed})
                waves:SetSpeed({speed})
                """);
            var (burst, wave) = (Particles("bursts"), Particles("waves"));
            world.Frames(1);
            var now = 0f;
            foreach (var (time, bursts, waves) in new[] { (0.1f, 0, 4), (0.3f, 5, 12), (0.8f, 10, 20), (1.3f, 15, 32), (3, 15, 60) })
            {
                // The table is in seconds of the effect, so a faster effect gets fewer frames:
                // from 0.3 to 0.8 at rate 60 and speed 2 that is 0.5 * 60 / 2 = 15.
                world.Frames((int)MathF.Round((time - now) * rate / speed));
                now = time;
                Assert.Equal(bursts, burst.Count);
                Assert.InRange(wave.Count, waves - 4, waves + 4);
            }

            // Particles live for 10 seconds, longer than the 3 that are watched, so none dies and
            // the counts above can only grow.
            Assert.Equal((2, 10), (burst.Particles[0].Size, burst.Particles[0].Lifetime));
            world.Run("bursts:Release() waves:Release()");
            Assert.Equal((1, 1), (world.Effects.Cache.Count("bursts#middle"), world.Effects.Cache.Count("waves#middle")));
        }
    }

    [Fact]
    public void What_comes_down_bursts_there()
    {
        world.Load("shower");
        world.Run("effect = play('shower', { PlayMode = 3, Position = Vector3.New(3, 5, 0) })");
        world.Frames(45);
        Assert.Equal((3, 0), (Particles("effect").Count, Splashes().Count()));
        world.Frames(10);
        // Between frames 45 and 55 all three particles die, and each leaves one splash.
        Assert.Equal(0, Particles("effect").Count);
        Assert.Equal(3, Splashes().Count());
        Assert.All(Splashes(), static splash =>
        {
            Assert.Equal(new Vector3(2), splash.LocalScale);
            Assert.Equal(3, splash.Position.X, 3);
            // Particles move in steps of whole frames, so one may already be a little below zero
            // when it is caught.
            Assert.InRange(splash.Position.Y, -0.3f, 0);
        });
        world.Frames(30);
        Assert.Empty(Splashes());

        // No script variable leads to a splash, so it is sought by name among all scene objects.
        // Inactive ones do not count.
        static IEnumerable<Transform> Splashes() => Resources.FindAll(typeof(SceneObject)).Cast<SceneObject>()
            .Where(static found => found is { Name: "splash", Active: true }).Select(static found => found.Transform);
    }

    [Fact]
    public void Particles_in_the_world_grow_with_their_object()
    {
        var made = new SceneObject("Cloud", typeof(ParticleRenderer));
        made.Transform.Position = new Vector3(10, 0, 0);
        var cloud = made.AddComponent<ParticleSystem>();
        (cloud.InWorldSpace, cloud.StartSize, cloud.StartSpeed) = (true, 1, 0);
        made.AddComponent<NcParticleSystem>().m_bScaleWithTransform = true;
        // Off and on again enables the components anew, now with the fields set above.
        made.SetActive(false);
        made.SetActive(true);
        world.Frames(20);
        made.Transform.LocalScale = new Vector3(3);
        world.Frames(1);
        // The particles were made at scale 1, so this box shows that living ones take the new
        // scale too. Its centre stays at x = 10: they grow without being pushed away.
        Assert.Equal(new Bounds(new Vector3(10, 0, 0), new Vector3(6)), made.FindComponent<ParticleRenderer>()!.Bounds);
    }

    [Fact]
    public void The_arms_of_a_spiral_grow_and_turn()
    {
        world.Load("galaxy");
        world.Run("effect = play('galaxy', { PlayMode = 3 })");
        world.Frames(3);
        var stars = Particles("effect", "star");
        Assert.Equal(100, stars.Count);
        Assert.Equal(0.1f, stars.Particles[0].Position.Length(), 3);
        // Neighbours in the list lie opposite each other, so there are two arms of 50 and the last
        // star is number 49 of its arm: 0.1 + 1.47 = 1.57.
        Assert.Equal(0.1f + 49 * 0.03f, stars.Particles[99].Position.Length(), 3);
        Assert.Equal(0, (stars.Particles[0].Position + stars.Particles[1].Position).Length(), 3);
        var before = stars.Transform.EulerAngles.Y;
        world.Frames(50);
        // Adding 360 before the remainder keeps the angle from being negative when it has passed
        // zero: from 350 to 290 gives -60 + 360 = 300.
        Assert.Equal(300, (stars.Transform.EulerAngles.Y - before + 360) % 360, 0.1f);
        world.Frames(50);
        Assert.Equal(200, stars.Count);
    }

    [Fact]
    public void As_many_particle_systems_and_sources_are_shared_as_there_are_kinds()
    {
        world.Load("leaves", "alarm", "hum");
        world.Run("for i = 1, 5 do play('leaves', { PlayMode = 3 }) play('alarm', { PlayMode = 3 }) end");
        world.Frames(2);
        var shared = Shared;
        // Ten plays make two children, one for each kind, and a single system holds the particles
        // of all five plays of the leaves.
        Assert.Equal((2, 10), (shared.ChildCount, shared.FindComponentBelow<ParticleSystem>()!.Count));

        // Heard at once, after one second and after two.
        Assert.Equal("open", Heard());
        foreach (var heard in new[] { "", "open", "", "open", "", "", "" })
        {
            world.Frames(25);
            Assert.Equal(heard, Heard());
        }

        Assert.Equal(2, shared.ChildCount);
        world.Run("first, second = play('hum', { PlayMode = 3 }), play('hum', { PlayMode = 3 })");
        world.Frames(100);
        // The sound goes on for the second user and ends only with the last release. It needs no
        // third child.
        world.Run("first:Release()");
        Assert.Equal("click", Heard());
        world.Run("second:Release()");
        Assert.Equal("", Heard());
        Assert.Equal(2, shared.ChildCount);

        static string Heard() => string.Join(' ', Resources.FindAll(typeof(AudioSource)).Cast<AudioSource>()
            .Where(static source => source.IsPlaying).Select(static source => source.Clip!.Name));
    }

    [Fact]
    public void Nothing_holds_a_sound_that_is_loaded_again()
    {
        for (var i = 0; i < 3; i++)
        {
            world.Load("hum");
            world.Run("effect = play('hum', { PlayMode = 3 })");
            world.Frames(3);
            world.Run("effect:Release()");
            world.Effects.ClearTemplates(all: false);
            // If anything kept the source of an earlier load, the second round would count two.
            Assert.Equal(1, Shared.ChildCount);
        }
    }

    [Fact]
    public void What_was_thrown_out_goes_with_the_scene()
    {
        world.Load("leaves");
        world.Run("effect = play('leaves', { PlayMode = 3 })");
        world.Frames(3);
        Assert.Equal(1, Shared.ChildCount);
        world.Run("effect:Release()");
        world.Effects.ClearTemplates(all: false);
        world.Frames(1);
        Assert.Equal(0, Shared.ChildCount);
    }

    Transform Shared => NsSharedManager.Of(world.Effects.ParkedRoot.SceneObject).Transform;

    /// <summary>
    /// Without a part the system sits on the effect's own node. With one, the last node of that
    /// name counts, and Last throws if there is none.
    /// </summary>
    ParticleSystem Particles(string effect, string? part = null)
    {
        var node = world.NodeOf(effect);
        return (part == null ? node.Transform : node.ComponentsBelow<Transform>().Last(found => found.Name == part))
            .FindComponent<ParticleSystem>()!;
    }
}
