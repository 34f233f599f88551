/*
 * Runs a random script against the effects of one hero, round after round, and checks that nothing
 * is left over. The Lua text keeps a record for each effect it starts and counts how often its
 * release callback came. C# seeds each round, lets script and frames take turns, then winds down
 * in a fixed order: hide, show, wait for the effects that end by themselves, release the rest. The
 * counts of effects must then be zero.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Many effects at once go through all that scripts may do to them, also from functions that effects call.</summary>
public sealed class EffectLivesTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    /// <summary>
    /// The start and release callbacks call anything() too, so deeds also happen in the middle of
    /// other deeds. With an empty playing list only the first five deeds, which start or carry, can
    /// be drawn, because any() would have nothing to return. One call in three does something, so
    /// goOn makes about 13 deeds itself.
    /// </summary>
    const string Game = """
        local r, names = math.random, { 'brief', 'turned', 'heal', 'slow', 'blessing', 'leaving', 'late', 'nowhere' }
        local playing, isQuiet, anything
        local function any() return playing[r(#playing)] end

        local function start(handle)
            local wish, life = SceneEffectParams.New(), { mode = r(0, 3), ends = 0 }
            wish:Reset()
            wish.mEffectName, wish.mPlayMode, wish.mIgnoreBudget = names[r(#names)], life.mode, r(2) == 1
            wish.mOnStart = anything
            wish.mOnRelease = function()
                life.ends = life.ends + 1
                for i = #playing, 1, -1 do if playing[i] == life then table.remove(playing, i) end end
                anything()
            end
            life.effect = handle or SceneEffectPool.Instance():Get()
            life.effect:Play(wish)
            lives[#lives + 1], playing[#playing + 1] = life, life
        end
        local function carry()
            add(hero, names[r(#names)], r(0, 12), { Kind = r(0, 1) * 3, IgnoreBudget = r(2) == 1, Delay = r() / 3 }, 'bind_hand_r')
        end
        local deeds = {
            start, start, start, carry, carry,
            function() start(any().effect) end,
            function() any().effect:SetHidden(true) end,
            function() any().effect:SetHidden(false) end,
            function() any().effect:SetSpeed(r(0, 3)) end,
            function() any().effect:Pause() end,
            function() any().effect:Resume() end,
            function() any().effect:Replay() end,
            function() any().effect:Release() end,
            function() local effect = any().effect effect:ReleaseAll() effect:Release() end,
            function() hero:SetHidden(r(2) == 1) end,
            function() hero:RemoveAllEffects() end,
        }
        function anything()
            if not isQuiet and r(3) == 1 then deeds[#playing > 0 and r(#deeds) or r(5)]() end
        end
        function begin(seed)
            math.randomseed(seed)
            lives, playing, isQuiet = {}, {}, false
        end
        function goOn() for _ = 1, 40 do anything() end end
        function setHidden(hidden)
            isQuiet = true
            for _, life in ipairs(playing) do life.effect:SetHidden(hidden) end
        end
        function isOver()
            for _, life in ipairs(playing) do if life.mode == 0 then return false end end
            return true
        end
        function finish()
            for i = #playing, 1, -1 do playing[i].effect:Release() end
            for _, life in ipairs(lives) do assert(life.ends == 1, 'it ended ' .. life.ends .. ' times') end
        end
        """;

    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    /// <summary>3,000 lives in a long run.</summary>
    [Fact]
    public void Whatever_scripts_do_all_effects_end_once_and_leave_their_place()
    {
        world.Run("spawn('hero')");
        world.RunUntil("#ready == 1");
        // Locals of Game stay inside this chunk. Later calls reach only its globals, such as
        // begin, goOn and lives, and the functions need hero as a global.
        world.Run("hero = ready[1] " + Game);
        for (var seed = 0; seed < Endurance.Choose(15, 3000); seed++)
        {
            // The seed feeds both this generator and Lua's, so a failing round draws the same
            // numbers again.
            var random = new Random(seed);
            // Every fourth round begins with cleared templates, the others with what earlier
            // rounds left.
            if (seed % 4 == 0)
                world.Effects.ClearTemplates(all: true);
            world.Run($"begin({seed})");
            for (var i = 0; i < 15; i++)
            {
                // Now and then on a slow machine.
                GameClock.CaptureFrameRate = random.Next(5) == 0 ? 5 : 50;
                world.Run("goOn()");
                world.Frames(random.Next(20));
            }

            // Effects carried by the hero are not in playing, so they are removed separately.
            // setHidden also sets isQuiet, which keeps release callbacks from starting new effects
            // during the wind-down.
            world.Run("hero:RemoveAllEffects() setHidden(true)");
            Assert.Equal(0, world.Effects.CountActive);
            world.Run("setHidden(false)");
            // Only lives with mode 0 are waited for; the other modes stay until finish releases
            // them.
            world.RunUntil("isOver()");
            // finish goes backwards because each release callback removes its life from playing.
            // It then fails if a life ended twice or not at all.
            world.Run("finish()");
            Assert.Equal((0, 0), (world.Effects.SceneEffects.Count, world.Effects.LiveCount));
        }
    }
}
