/*
 * Checks how far actors slide and how long their poses last, with Lua that runs inside the client.
 * Each script wraps Game.Update and, once the hero is ready, resumes a coroutine every frame, so
 * that the steps of a fight can be written one after another with waits between them. The script
 * prints its measurements to the log; the input script waits for that line before it quits, and
 * the test then matches the numbers.
 */
namespace Kelmo.Tests;

[LongTests]
public sealed class SampleGameFightTests
{
    [Fact]
    public void Whoever_leaves_a_fight_runs_or_mounts_at_once_and_who_falls_from_the_stag_rises_afoot()
    {
        // An actor's slide adds up what it moves from frame to frame while actingFor is set, and
        // goes back to 0 otherwise: 0.3 m and then 0.4 m in one act make 0.7 m. The longest of all
        // actors is kept. The last waitUntil has a condition that never holds, because a function
        // made by coroutine.wrap raises an error when called after its end, and Update goes on
        // calling it.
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
        // With one decimal, a slide of 0.6 m passes and one of 0.7 m fails.
        Assert.Matches(@"Off the stag fallen, up afoot, longest slide 0\.[0-6] m", game.Log("player"));
    }

    [Fact]
    public void Whoever_still_walks_stands_for_a_blow_or_a_greeting()
    {
        // Ana is added in the client alone. Her blow comes from calling the handler of the Strike
        // message directly, with server.Read replaced for that one call and then put back for real
        // messages. Both actors are caught walking: Ana strikes right after Walk, and the farmer
        // is chosen only once he is on his way.
        using var game = new SampleGame(static changes => SampleGame.AddToMain(changes, """
            local crowd, hero = require 'world.crowd', require 'logic.hero'
            local messages, server = require 'logic.messages', require 'logic.server'
            local update, ana = Game.Update, 999999

            local function timeOf(actor, pose)
              local start = Engine.Time.Time
              repeat coroutine.yield() until actor.pose ~= pose
              return Engine.Time.Time - start
            end

            local function strike(striker, victim)
              local read = server.Read
              function server.Read() return striker, victim, 0, 0, 100 end
              server.on[messages.Strike]()
              server.Read = read
            end

            local play = coroutine.wrap(function()
              local me = crowd.hero
              local other = crowd.Add {
                number = ana, kind = 2, model = 'hero', name = 'Ana', x = me.x + 3, z = me.z, health = 100, fullHealth = 100,
              }
              repeat coroutine.yield() until other.isReady
              other:Walk({ me.position }, 5)
              strike(ana, me.number)
              print(('Ana strikes for %.1f s'):format(timeOf(other, 'attack')))

              local fen
              repeat
                coroutine.yield()
                for _, actor in pairs(crowd.actors) do
                  fen = actor.model == 'farmer' and actor or fen
                end
              until fen and fen.isReady and fen:IsWalking()
              hero.Choose(fen)
              repeat coroutine.yield() until fen.pose == 'wave'
              print(('Fen waves for %.1f s'):format(timeOf(fen, 'wave')))
              repeat coroutine.yield() until false
            end)

            function Game.Update(seconds)
              update(seconds)
              if crowd.hero and crowd.hero.isReady then
                play()
              end
            end
            """), """{ "Ben": { "Scene": "village", "X": 30, "Z": -12, "Health": 100, "Bag": {} } }""");
        game.Play("player", SampleGame.LogIn + "wait log Fen waves\nquit", SampleGame.Steady);
        Assert.Matches(@"Ana strikes for (0\.[4-9]|1)", game.Log("player"));
        // timeOf measures game time until the pose changes, so a pose that walking cuts short
        // gives too small a number: 0.5 s fails here, while 0.6 s to 2.9 s pass.
        Assert.Matches(@"Fen waves for (0\.[6-9]|[12]\.)", game.Log("player"));
    }
}
