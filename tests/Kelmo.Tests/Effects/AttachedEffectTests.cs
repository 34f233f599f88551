/*
 * Plays effects that attach other effects, broken ones as well as sound ones, and checks how many
 * objects they leave, what they log and when they end. Lua text starts the effects, Frames lets
 * time pass in steps of 0.02 s, and the results are read back through Lua, the engine's object
 * list or the log file.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class AttachedEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>Nothing hangs, grows or fails, and the log says once what is wrong.</summary>
    [Fact]
    public void Damaged_effects_end_cleanly()
    {
        ClientLog.Init(0);
        // Taken before loading, so the limit of 300 below also covers what the loaded files
        // themselves bring.
        var before = Resources.FindAll(typeof(SceneObject)).Length;
        world.Load("damaged", "damaged_parts", "damaged_sheets", "ring_a");
        world.Run("""
            function all()
                once = play('damaged_sheets', { PlayMode = 0 })
                effects = { play('damaged', { PlayMode = 2 }), play('ring_a', { PlayMode = 2 }), play('damaged_parts', { PlayMode = 3 }) }
            end
            all()
            """);
        world.Frames(100);
        Assert.True(world.Get<bool>("once:GetNode() == nil"));
        var count = Resources.FindAll(typeof(SceneObject)).Length;
        Assert.True(count - before < 300, $"{before} objects became {count}");
        world.Run("for _, effect in ipairs(effects) do effect:Release() end");
        world.Frames(10);
        // A second round after a full release. It may end with at most five objects more than the
        // first, so a leak in each play would show.
        world.Run("all()");
        world.Frames(100);
        Assert.InRange(Resources.FindAll(typeof(SceneObject)).Length, 1, count + 5);
        var faults = File.ReadAllLines(ClientPaths.PersistentPath("client.log"))
            .Where(static line => line.Contains(": Nc") || line.Contains(": EffectMat")).ToList();
        foreach (var name in new[]
        {
            "self", "no template", "no pause", "no keys", "ring_b", "no tiles", "no frames", "no rate", "back", "too fast",
            "no factory", "no renderer", "odd flow", "no particles", "no rates", "attaches itself", "empty template", "no ribbon",
            "no width", "no sound", "no frame",
        })
            Assert.Contains(faults, line => line.Contains(name + ": "));
        // The effects were played twice, yet no fault may stand in the log a second time.
        Assert.Equal(faults.Count, faults.Distinct().Count());
    }

    [Fact]
    public void A_copy_counts_in_the_length_and_the_details_of_its_effect()
    {
        world.Load("firework", "late");
        world.Run("""
            once = play('firework', { PlayMode = 0 })
            fine, coarse = play('late', { PlayMode = 2, HideLevel = 2 }), play('late', { PlayMode = 2, HideLevel = 1 })
            """);
        world.Frames(40);
        world.Run("""
            for effect, on in pairs { [fine] = true, [coarse] = false } do
                assert(effect:GetNode().Transform:Find('turned/middle/smoke_middle').SceneObject.OwnActive == on)
                assert(not effect:GetNode().Transform:Find('turned/extra_marked').SceneObject.OwnActive)
            end
            """);

        // Four embers in 0.75 s, the last of which flies for 0.7 s and bursts for 0.5 s.
        world.Frames(54);
        // The times above add up to 1.95 s. After 94 frames, 1.88 s, the effect must still be
        // there; after 102 frames, 2.04 s, it must be gone.
        Assert.True(world.Get<bool>("once:GetNode() ~= nil"));
        world.Frames(8);
        Assert.True(world.Get<bool>("once:GetNode() == nil"));
    }
}
