/*
 * Lets a script change playing effects at random, releases them, and checks that the next ones
 * look untouched. Each round plays the same list of names, describes their nodes as text and
 * compares that with the text of round 0, before the script spoils them again. Describe walks a
 * node and its children and writes down what scripts could have changed. A set of the nodes seen
 * proves at the end that instances really were used again, without which the comparison would mean
 * nothing.
 */
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class EffectReuseTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    /// <summary>Scripts do what they like with effects and everything in them.</summary>
    const string Game = """
        local r = math.random
        local function any() return Vector3.New(r(-3, 3), r(0, 2), r(-3, 3)) end
        local function part(change)
            return function(effect)
                local found = effect:GetNode() and effect:GetNode().Transform
                while found and found.ChildCount > 0 and r(3) > 1 do found = found:GetChild(r(0, found.ChildCount - 1)) end
                if found then change(found, found.SceneObject) end
            end
        end
        local function component(kind, change)
            return part(function(_, it)
                local found = it:FindComponentBelow(Engine[kind].BoundType(), true)
                if found then change(found) end
            end)
        end
        local changes = {
            function(e) e:SetSpeed(r() * 3) end,
            function(e) e:SetSpeed(r(-1, 0)) end,
            function(e) e:SetEmission(r(2) == 1) end,
            function(e) e:SetLayer(r(8, 20)) end,
            function(e) e:SetLayer(GameDefines.LayerUI2) end,
            function(e) e:Pause() end,
            function(e) e:Resume() end,
            function(e) e:SetMarkedChildrenActive(r(2) == 1) end,
            function(e) e:SetHidden(r(2) == 1) end,
            function(e) e:Rotate(any(), r(360), r(0, 1)) end,
            function(e) e:LookAt(any(), r(2) == 1) end,
            function(e) e:SetScale(r(3)) end,
            function(e) e:SetPositionXYZ(10 ^ r(0, 30), 0, 0) end,
            function(e) e:SetLinkTarget(any()) end,
            function(e) e:Replay() end,
            part(function(it) it.LocalScale = any() end),
            part(function(it) it.LocalPosition = any() end),
            part(function(_, it) it:SetActive(r(2) == 1) end),
            part(function(_, it) it.Name = 'renamed' end),
            part(function(_, it) it:AddComponent(MonoVisible.BoundType()) end),
            part(function(it) Engine.SceneObject.New('Name plate').Transform:SetParent(it) end),
            part(function(it) if it.ChildCount > 0 then Engine.EngineObject.Destroy(it:GetChild(0).SceneObject) end end),
            component('Renderer', function(it) it.Enabled = false end),
            component('Renderer', function(it) it.SortingOrder = r(9) end),
            component('Renderer', function(it) if it.Material then it.Material.RenderQueue = r(3000) end end),
        }
        function begin()
            list = {}
            for i, name in ipairs(names) do list[i] = play(name, { PlayMode = 2, HideLevel = 2, IgnoreBudget = true }) end
        end
        function change()
            for _ = 1, r(40) do changes[r(#changes)](list[r(#list)]) end
        end
        function finish() for _, effect in ipairs(list) do effect:ReleaseAll() end end
        """;

    /// <summary>The first two leave something to chance.</summary>
    static readonly string[] names =
    [
        "firework", "heal", "turned", "moving", "blessing", "late", "shockwave", "sprites", "tiles", "scroll", "orbit", "galaxy",
        "bursts", "waves", "shower", "slow", "still", "hum", "ribbon",
    ];

    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>5,000 rounds in a long run.</summary>
    [Fact]
    public void Nothing_that_scripts_did_reaches_the_next_effect()
    {
        world.Load(names);
        // Lua's begin reads this global table, so it has to be there before the first round. It
        // keeps the order of the C# array.
        world.Run($"names = {{ '{string.Join("', '", names)}' }}");
        // To change a part, the script starts at the effect's node and goes down to a random child
        // with a chance of two in three per level, so both the root and deep parts are hit. An
        // effect without a node is skipped. Each call of change makes 1 to 40 such changes, among
        // them absurd ones such as a position of 10 to the power of 30.
        world.Run(Game);
        var rounds = Endurance.Choose(150, 5_000);
        var (first, later) = ("", "");
        var nodes = new HashSet<SceneObject>();
        for (var round = 0; round < rounds; round++)
        {
            world.Run("begin()");
            // All effects of a round play at the same time, so their nodes differ from one
            // another; only later rounds can bring a node back.
            nodes.UnionWith(Enumerable.Range(1, names.Length).Select(i => world.NodeOf($"list[{i}]")));
            // Round 0 sets the standard while its instances have not been changed by the script.
            // It is taken right after begin, before a frame has passed.
            first = round == 0 ? Describe(0) : first;
            Assert.Equal(first, Describe(0));
            if (round % 5 == 0)
            {
                world.Frames(40);
                later = round == 0 ? Describe(2) : later;
                // After 40 frames the first two names are left out, since chance makes them differ
                // from round to round.
                Assert.Equal(later, Describe(2));
            }

            // The remainders 7 and 30 vary the age at which effects are changed and released, so
            // changes also meet effects that have just started.
            world.Frames(round % 7);
            world.Run("change()");
            world.Frames(round % 30);
            // finish gives the instances back in their spoilt state, for the next begin to pick
            // up.
            world.Run("change() finish()");
        }

        // With 150 rounds of 19 names there are 2,850 plays, and at most 2,565 different nodes may
        // serve them: at least a tenth must be reuse.
        Assert.InRange(nodes.Count, names.Length, rounds * names.Length * 9 / 10);
    }

    string Describe(int from)
    {
        var text = new StringBuilder();
        // Lua lists count from 1, hence i + 1.
        for (var i = from; i < names.Length; i++)
            Describe(text, world.NodeOf($"list[{i + 1}]"));
        return text.ToString();
    }

    /// <summary>
    /// Goes depth first in the order of the children, one line per part, so an added, lost or moved
    /// child changes the text as much as a changed value does.
    /// </summary>
    static void Describe(StringBuilder text, SceneObject part)
    {
        text.Append($"{part.Name} {part.OwnActive} {part.Layer} {part.Transform.LocalScale:0.00}");
        text.Append($" {part.Transform.LocalPosition:0.00} {part.Transform.LocalEulerAngles:0}");
        // Type names reveal components that a script added.
        foreach (var component in part.Components<Component>())
            text.Append($" {component.GetType().Name}");
        if (part.FindComponent<ParticleSystem>() is { } system)
            text.Append($" {system.Loop} {system.Emitting} {system.PlaybackSpeed} {system.StartSize} {system.Count}");
        // The material is compared by its id, not its values, so a private copy left on the
        // renderer shows up. A missing one leaves the place blank.
        if (part.FindComponent<Renderer>() is { } renderer)
            text.Append($" {renderer.Enabled} {renderer.HasPropertyBlock()} {renderer.SortingOrder}")
                .Append($" {renderer.SharedMaterial.OrNull()?.InstanceId()}");
        text.AppendLine();
        for (var i = 0; i < part.Transform.ChildCount; i++)
            Describe(text, part.Transform.GetChild(i).SceneObject);
    }
}
