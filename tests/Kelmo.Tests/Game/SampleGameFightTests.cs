namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameFightTests
{
    [Fact]
    public void Whoever_leaves_a_fight_runs_or_mounts_at_once_and_who_falls_from_the_stag_rises_afoot()
    {
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local crowd, hero, walking = require 'world.crowd', require 'logic.hero', require 'logic.walking'
            local update, places, slides, longest = Game.Update, {}, {}, 0

            local function waitUntil(isSo)
              repeat coroutine.yield() until isSo(crowd.hero)
            end

            local function strike()
              hero.Attack(false)
              waitUntil(function(me) return me.pose == 'attack' end)
            end

            local play = coroutine.wrap(function()
              strike()
              hero.Pause()
              walking.To(crowd.hero.position + Vector3.New(-4, 0, 3))
              waitUntil(function(me) return not me:IsWalking() end)
              strike()
              hero.Ride()
              waitUntil(function(me) return me.isRiding end)
              waitUntil(function(me) return not me.isRiding end)
              local last = crowd.hero:IsAlive() and 'alive' or 'fallen'
              waitUntil(function(me) return me:IsAlive() end)
              print(('Off the stag %s, up %s, longest slide %.1f m'):format(
                last, crowd.hero.isRiding and 'riding' or 'afoot', longest))
              waitUntil(function() end)
            end)

            function Game.Update(seconds)
              update(seconds)
              for _, actor in pairs(crowd.actors) do
                local moved = Vector3.Distance(actor.position, places[actor] or actor.position)
                places[actor], slides[actor] = actor.position, actor.actingFor and (slides[actor] or 0) + moved or 0
                longest = math.max(longest, slides[actor])
              end
              if crowd.hero and crowd.hero.isReady then
                play()
              end
            end
            """), """{ "Ben": { "Scene": "village", "X": 19, "Z": -39.8, "Health": 40, "Bag": {} } }""");
        game.Play("player", SampleGame.LogIn + "wait log Off the stag\nquit", SampleGame.Steady);
        Assert.Matches(@"Off the stag fallen, up afoot, longest slide 0\.[0-6] m", game.Log("player"));
    }
}
