/*
 * Checks that transforms handed to scripts turn invalid once their entity or effect is released,
 * and that whatever still holds them cannot disturb later ones. The script in Game supplies both
 * sides: belongings fetches a transform from an entity or effect, and holders ties it to a tween,
 * a message, a follower or a bolt. The first test goes through single pairs. The second one fills,
 * holds and releases a crowd over many rounds and compares pictures. Game has to run before any
 * other script that uses its tables.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>Scripts go on holding what entities and effects have put away.</summary>
[Collection("Engine")]
public sealed class PutAwayTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>What belongs to entities and effects, and who holds it for good.</summary>
    const string Game = """
        local tweens, up = Tweening.Tweens.TweenShortcuts, Vector3.New(0, 9, 0)
        function isGone(it) return not pcall(function() return it.Name end) end

        belongings = {
            model = function(e) return e:GetModelTransform() end,
            node = function(e) return e:GetModelNode().Transform end,
            bone = function(e) return e:FindBone('bind_head') end,
            disc = function(e) e:SetBlobShadow(true) return e:GetBlobShadowNode().Transform end,
            effect = function(e) return e:GetNode().Transform end,
        }
        kept = {}
        holders = {
            function(it) tweens.LocalMove(it, up, 1):SetRelative(true) end,
            function(it) tweens.ScaleTo(it, 3, 1) end,
            function(it) tweens.PunchRotation(it, up, 1) end,
            function(it) it:SendMessage('Nobody', nil, 1) kept[#kept + 1] = it end,
            function(it)
                local plate = Engine.SceneObject.New('plate')
                UIFollowTarget.Follow(plate.Transform, it, true)
                return plate
            end,
            function(it)
                local bolt = play('hit', { PlayMode = 2, IgnoreBudget = true, HideLevel = 2 })
                bolt:SetLinkTarget(it, Vector3.New(0, 0, 0))
                return bolt
            end,
        }
        function useKept()
            for _, it in ipairs(kept) do
                pcall(function() it.LocalPosition = it.LocalPosition + up end)
                pcall(function() it.SceneObject:SetActive(false) end)
            end
        end
        """;

    /// <summary>
    /// The first value is a key of belongings, the second a Lua expression that makes the owner.
    /// Model, node, bone and disc call methods of entities, effect one of effects.
    /// </summary>
    [Theory]
    [InlineData("model", "spawn('hero')")]
    [InlineData("node", "spawn('hero')")]
    [InlineData("bone", "spawn('hero')")]
    [InlineData("disc", "spawn('hero')")]
    [InlineData("effect", "play('heal', { PlayMode = 2, HideLevel = 2 })")]
    [InlineData("effect", "play('blessing', { PlayMode = 2, HideLevel = 2 })")]
    [InlineData("effect", "play('far', { PlayMode = 2 })")]
    public void Whoever_holds_what_is_put_away_finds_it_gone(string belonging, string user) => engine.Run(() =>
    {
        using var world = new EffectWorld(game);
        world.Load("heal", "hit", "blessing");
        world.Run(Game);
        world.Run($"one = {user}");
        // An effect has no AddEffect, so the wait ends at once; an entity has it and is waited for
        // until its model is ready.
        world.RunUntil($"one.AddEffect == nil or #ready > 0");
        // Holders are picked by position: 5 returns the plate that follows, 6 the bolt that is
        // linked. Changing their order in Game would break this line.
        world.Run($"it = belongings.{belonging}(one) plate, bolt = holders[5](it), holders[6](it)");
        world.Frames(3);
        // The position is noted while the transform can still be read. The last bolt is linked
        // just before the release, so it never gets a frame with a living target. The transform
        // has to be gone at once, not a frame later.
        world.Run("place = it.Position last = holders[6](it) one:Release() assert(isGone(it))");
        world.Frames(3);
        Assert.True(world.Get<bool>("isGone(plate)"));
        // Both bolts stay, and they aim at the place where their target was last.
        Assert.All(["bolt", "last"], bolt =>
            Assert.Equal(world.Get<Vector3>("place"), world.NodeOf(bolt).FindComponentBelow<ChainLightingFx>(true)!.targetPos));
    });

    /// <summary>A hundred of them in each round; 300 rounds in a long run.</summary>
    [Fact]
    public void Nothing_that_was_meant_for_one_reaches_the_next() => engine.Run(() =>
    {
        using var world = new EffectWorld(game);
        world.Load("hit", "moving", "still", "shockwave", "leaving");
        var pictures = new EntityPictures(240, 160, new(0, 6, -9), new(0, 0.5f, 0));
        world.Run(Game);
        // Even numbers are entities and odd ones effects, 50 of each. For i = 2 the model is 2 / 2
        // % 4 + 1 = 2, the gloomcap. The function hold tells them apart by the same parity, so it
        // has to run while list is complete, since release removes from the middle and shifts the
        // rest. Places follow from i, so that rounds look alike.
        world.Run("""
            models = { 'hero', 'gloomcap', 'stag', 'chest' }
            local r, effects = math.random, { 'moving', 'still', 'shockwave', 'leaving' }
            local ofEntity, ofEffect = { 'model', 'node', 'bone', 'disc' }, { 'effect' }
            function begin()
                list, ready, others = {}, {}, {}
                for i = 1, 100 do
                    local place = Vector3.New(i % 10 - 5, 0, math.floor(i / 10) - 5)
                    if i % 2 == 0 then
                        list[i] = spawn(models[i / 2 % #models + 1], 2, i)
                        list[i]:SetBlobShadow(true)
                        list[i]:SetPositionXYZ(place.x, 0, place.z)
                    else
                        list[i] = play(effects[(i + 1) / 2 % #effects + 1], { PlayMode = 2, HideLevel = 2, IgnoreBudget = true, Position = place })
                    end
                end
            end
            function hold()
                for _ = 1, 60 do
                    local i = r(#list)
                    local names = i % 2 == 0 and ofEntity or ofEffect
                    local it = belongings[names[r(#names)]](list[i])
                    if it and not isGone(it) then others[#others + 1] = holders[r(#holders)](it) end
                end
            end
            function release(count)
                for _ = 1, math.min(count, #list) do table.remove(list, r(#list)):Release() end
            end
            function finish()
                release(#list)
                for _, other in ipairs(others) do
                    if other.Release then other:Release() else Engine.EngineObject.Destroy(other) end
                end
            end
            """);
        // Every model is spawned and released once before the rounds begin, so the first round
        // does not differ from the others by having to load them.
        world.Run("for _, name in ipairs(models) do spawn(name) end");
        world.RunUntil("#ready == #models");
        world.Run("for _, entity in ipairs(ready) do entity:Release(false) end");
        Colour32[]? first = null;
        for (var round = 0; round < Endurance.Choose(8, 300); round++)
        {
            world.Run("begin()");
            // The function begin puts a new table into ready, so this counts the 50 entities of
            // this round alone.
            world.RunUntil("#ready == 50");
            // Tries to lift and switch off whatever earlier rounds kept. Calls on things that are
            // gone fail inside pcall; if one reached an entity of this round, the picture would
            // change.
            world.Run("useKept()");
            world.Frames(2);
            var picture = pictures.Take();
            // Nothing is kept yet in the first round, so its picture is the measure for the rest.
            first ??= picture;
            Assert.Equal(first, picture);
            world.Run("hold()");
            // Between 0 and 4 frames here and 0, 40 or 80 below, so releases meet tweens and
            // messages at different stages. The pairs repeat after 15 rounds.
            world.Frames(round % 5);
            world.Run("finish()");
            world.Frames(round % 3 * 40);
        }
    });
}
