/*
 * Drives two puppets with the same random fades on the base layer and gives only one of them fades
 * and weights on the upper layer. Since no clip up there moves the left arm, both left arms must
 * agree after each step. Right after a fade begins, the heights must be those seen just before.
 */
namespace Kelmo.Engine.Tests;

/// <summary>Random fades on two layers: a fade never jumps, and an upper layer leaves alone what its clips do not move.</summary>
public sealed class RandomLayerTests : EmptyWorld
{
    static readonly int Steps = Endurance.Choose(3000, 300_000);

    [Fact]
    public void Fades_start_from_what_is_seen_and_keep_to_their_layer()
    {
        // The fixed seed makes a failure repeatable.
        var random = new Random(3);
        var controller = Puppet.Controller();
        var (puppet, walker) = (Puppet.Add(controller), Puppet.Add(controller));
        for (var step = 0; step < Steps; step++)
        {
            var seen = (Left: Puppet.Left(puppet), Right: Puppet.Right(puppet));
            var seconds = random.Next(1, 8) / 10f;
            switch (random.Next(4))
            {
                case 0:
                    var state = random.Next(3) switch { 0 => "idle", 1 => "walk", _ => "hit" };
                    var repeats = random.Next(2) == 0;
                    foreach (var one in (Animator[])[puppet, walker])
                    {
                        one.CrossFadeSeconds(state, seconds);
                        one.SetBool("loop", repeats);
                    }

                    CheckStill();
                    break;
                case 1:
                    puppet.CrossFadeSeconds(random.Next(2) == 0 ? "none" : "wave", seconds, 1);
                    CheckStill();
                    break;
                // A new weight may move the right arm at once, so nothing is checked to stand
                // still here.
                case 2 when random.Next(5) == 0:
                    puppet.SetLayerWeight(1, random.Next(5) / 4f);
                    break;
            }

            seconds = random.Next(3) / 10f;
            puppet.Advance(seconds);
            walker.Advance(seconds);
            Assert.Equal(Puppet.Left(walker), Puppet.Left(puppet), 1e-3f);

            void CheckStill()
            {
                // Advancing by 0 shows the new pose alone; with time moving, the clips would
                // change the heights themselves.
                puppet.Advance(0);
                walker.Advance(0);
                Assert.Equal(seen.Left, Puppet.Left(puppet), 1e-3f);
                Assert.Equal(seen.Right, Puppet.Right(puppet), 1e-3f);
            }
        }
    }
}
