/*
 * Plays effects in waves of 40, in the scene and on a hero, and compares the object count and
 * memory at the end with figures from the first half of the run. A leak in either would show as a
 * rise. Endurance.Choose picks between 10 and 250 waves.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class ManyEffectsTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>Effects of all kinds come and go in waves, some of them changed so that nobody can use them again.</summary>
    [Fact]
    public void Caches_objects_and_memory_stay_level()
    {
        world.Load("brief", "turned", "hit", "dust", "heal");
        // The total runs on from wave to wave, and its remainders mix name, level, place and
        // changes. Number 7, for instance, puts 'hit' on the hero at level 1 and doubles its
        // speed.
        world.Run("""
            spawn('hero')
            names, total = { 'brief', 'turned', 'hit', 'dust', 'heal' }, 0
            function wave(count)
                for i = 1, count do
                    total = total + 1
                    local name, level = names[total % 5 + 1], total % 3
                    local effect = total % 2 == 0
                        and play(name, { PlayMode = 0, HideLevel = level, OnRelease = function() end, IgnoreBudget = total % 3 == 0 })
                        or add(ready[1], name, total % 5, { Kind = 3, HideLevel = level }, 'bind_head')
                    if total % 7 == 0 then effect:SetSpeed(2) end
                    if total % 11 == 0 then effect:SetLinkTarget(Vector3.New(0, 5, 0)) end
                end
            end
            """);
        world.RunUntil("#ready == 1");
        var waves = Endurance.Choose(10, 250);
        var early = default((int Objects, long Bytes));
        for (var wave = 0; wave < waves; wave++)
        {
            world.Run("wave(40)");
            world.Frames(25);
            Assert.InRange(world.Effects.Cache.TotalCount, 1, 80);
            if (wave % 10 != 4)
                continue;

            // Regularly, else the tables grow with what the scripts have not collected yet.
            var now = Figures();
            // Ten waves leave the figures of wave 4 here, 250 those of wave 124. Fewer than five
            // would leave zeros to compare with.
            if (wave <= waves / 2)
                early = now;
        }

        world.Frames(200);
        var late = Figures();
        Assert.Equal((0, 0, 0), (world.Effects.LiveCount, world.Effects.SceneEffects.Count, world.Effects.DestroyCount));
        Assert.InRange(late.Objects, 1, early.Objects);
        Assert.InRange(late.Bytes, 1, early.Bytes + 200_000);
    }

    (int Objects, long Bytes) Figures() => (Resources.FindAll(typeof(EngineObject)).Length, world.MeasureMemory());
}
