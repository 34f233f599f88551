using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Scripts go on holding what entities and effects have put away.</summary>
public sealed class PutAwayTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    /// <summary>Everything that can be held, by what it belongs to, and everybody who can hold it.</summary>
    const string Game = """
        local tweens = Tweening.Tweens.TweenShortcuts
        up = Vector3.New(0, 9, 0)
        user = Engine.SceneObject.New('Camera')
        user:AddComponent(Engine.Camera.BoundType())
        user.Tag = 'MainCamera'
        user.Transform.Position = Vector3.New(0, 1, -30)
        function isGone(it) return not pcall(function() return it.Name end) end

        belongings = {
            model = function(e) return e:GetModelTransform() end,
            node = function(e) return e:GetModelNode().Transform end,
            bone = function(e) return e:FindBone('bind_head') end,
            disc = function(e) e:SetBlobShadow(true) return e:GetBlobShadowNode().Transform end,
            effect = function(e) return e:GetNode().Transform end,
        }
        function hold(it)
            local plate = Engine.SceneObject.New('plate')
            UIFollowTarget.Follow(plate.Transform, it, true)
            local bolt = play('hit', { PlayMode = 2, IgnoreBudget = true, HideLevel = 2 })
            bolt:SetLinkTarget(it, Vector3.New(0, 0, 0))
            tweens.LocalMove(it, up, 1)
            tweens.ScaleTo(it, 3, 1)
            return { plate = plate, bolt = bolt, it = it, place = it.Position }
        end
        """;

    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("model", "spawn('hero')")]
    [InlineData("node", "spawn('hero')")]
    [InlineData("bone", "spawn('hero')")]
    [InlineData("disc", "spawn('hero')")]
    [InlineData("effect", "play('heal', { PlayMode = 2, HideLevel = 2 })")]
    [InlineData("effect", "play('far', { PlayMode = 2 })")]
    public void Whoever_holds_what_is_put_away_finds_it_gone(string belonging, string user)
    {
        var isThere = user.StartsWith("spawn") ? "#ready > 0" : "true";
        world.Load("heal", "hit");
        world.Run(Game);
        world.Run($"function new() return {user} end one = new()");
        world.RunUntil(isThere);
        world.Run($"held = hold(belongings.{belonging}(one))");
        world.Frames(3);
        world.Run("place = held.it.Position one:Release() assert(isGone(held.it)) ready = {} two = new()");
        world.RunUntil(isThere);
        world.Frames(2);
        world.Run($$"""
            local it = belongings.{{belonging}}(two)
            assert(Vector3.Distance(it.LocalPosition, Vector3.New(0, 0, 0)) < 2, tostring(it.LocalPosition))
            assert(it.LocalScale.x == 1, tostring(it.LocalScale))
            assert(isGone(held.plate), 'the plate follows the next one')
            """);
        Assert.Equal(world.Get<System.Numerics.Vector3>("place"),
            world.NodeOf("held.bolt").FindComponentBelow<ChainLightingFx>(true)!.targetPos);
    }
}
