/*
 * Puts one entity through random chains of effects, takes them all back and demands the same
 * pictures as before, pixel by pixel. The Lua script in Game holds the events and the functions
 * that drive them; the C# loop calls begin, then goOn ten times, then finish, and lets frames pass
 * between them. Look calls stand for a fixed pose and takes the two pictures that are compared.
 * The same entity lives all lives of a run, so a mark left by one life also shows in the next.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>Whoever has gone through a lot, and has put it behind him, looks as on his first day.</summary>
[Collection("Engine")]
public sealed class EntityLivesTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    /// <summary>What happens to somebody, and what takes it back where it does not pass by itself.</summary>
    const string Game = """
        local r, nowhere = math.random, Vector3.New(0, 0, 0)
        local edge, hand = Vector4.New(0.15, 1, 0.6, 0.2), EffectAttachInfo.New()
        local function hasHand()
            for _, name in ipairs { 'bind_hand_r', 'bone_arm_r', 'bone_orb', 'bone_bee7', 'bind_head' } do
                if hero:FindBone(name) then hand:Set(1, name, nowhere) return true end
            end
        end
        local function eachBelow(it, change)
            for i = 0, it.ChildCount - 1 do
                change(it:GetChild(i))
                eachBelow(it:GetChild(i), change)
            end
        end
        local function parts()
            local found = {}
            eachBelow(hero:GetModelTransform(), function(it)
                if it.Name ~= 'Outline' and not it.Name:find('shadow') and it:FindComponent('Renderer') then found[#found + 1] = it end
            end)
            return found
        end
        local function any(change) local all = parts() if #all > 0 then change(all[r(#all)]) end end
        local function showAll() eachBelow(hero:GetModelTransform(), function(it) it.SceneObject:SetActive(true) end) end
        local function become(name)
            hero:InitFromTemplate(hero:GetManagerId(), nil)
            hero:Reinit(1, 2, 'model/m_' .. name, nil, true)
        end
        local function angles() return Vector3.New(r(360), r(360), r(360)) end
        local function colour() return Colour.New(r(), r(), r(), 1) end
        local function whole() hero:RestoreMaterials() end
        local function nothing() end
        local events = {
            hide = { function() hero:SetHidden(true) end, function() hero:SetHidden(false) end },
            crumble = { function() hero:StartDissolve(r() / 10, 0, 1, edge, 'effect/crumble.mat.ab', nil) end, whole },
            grow = { function() hero:StartDissolve(-r() / 10, 1, 0, edge, 'effect/crumble.mat.ab', nil) end, whole },
            fade = { function() hero:StartFadeOut(1, 0, r(), nil) end, function() hero:StartFadeOut(0, 1, r(), nil) end },
            wave = { function() hero:StartWaveFade(0.1, 2, r(), nil) end, nothing },
            thin = { function() hero:SetAlphaByPropertyBlock(r()) end, function() hero:SetAlphaByPropertyBlock(1) end },
            paint = { function() hero:SetMaterialColor('_Color', colour()) end, whole },
            flash = { function() hero:StartColorFlash(r(), 1, colour(), colour()) end, nothing },
            glow = { function() hero:StartFlash(colour(), colour(), 2) end, function() hero:StopFlash() end },
            pulse = { function() hero:StartMaterialPulse(r(), 1, 4) end, nothing },
            line = { function() hero:EnableHighlight(colour(), colour(), r(3)) end, function() hero:DisableHighlight() end },
            undress = { function() hero:SetSkinnedRenderersHidden(true) end, function() hero:SetSkinnedRenderersHidden(false) end },
            copies = { function() hero:SetMotionGhost(true, colour(), 0.03, 5, 0.5) end, function() hero:StopMotionGhost() end },
            ride = { function() stag:SetDirection(r(360)) hero:AttachTo(stag, nowhere) end, function() hero:Detach() end },
            arm = { function() if hasHand() then sword:AttachToBone(hand, hero) end end,
                function() sword:ResetAttachOffset() end },
            fight = { function() hero:PlayAnimation('attack', 1, 0, 0) hero:EnableWeaponTrail() end, function() hero:StopWeaponTrail() end },
            lift = { function() hero:SetBlobShadow(false) end, function() hero:SetBlobShadow(true) end },
            swell = { function() hero:SetBlobShadowScale(r() * 3) end, function() hero:SetBlobShadowScale(1) end },
            enlarge = { function() hero:SetScale(r() * 3 + 0.1) end, function() hero:SetScale(1) end },
            fall = { function() Tweening.Tweens.TweenShortcuts.RotateTo(hero:GetModelTransform(), angles(), 0.1) end, nothing },
            carry = { function()
                local bag = Engine.SceneObject.CreatePrimitive(3)
                bag.Name = 'bag'
                if not (hasHand() and hero:AttachNode(hand, bag)) then Engine.EngineObject.Destroy(bag) end
            end, function()
                local bag = hero:FindBone('bag', true)
                if bag then bag.Name = 'nothing' Engine.EngineObject.Destroy(bag.SceneObject) end
            end },
            bear = { function() if hasHand() then coin:AttachTo(hero, nowhere, hand.mBoneName) end end,
                function() coin:Detach() end },
            strip = { function() any(function(it) it:FindComponent('Renderer').Enabled = false end) end, function()
                for _, it in ipairs(parts()) do it:FindComponent('Renderer').Enabled = true end
            end },
            lose = { function() any(function(it) it.SceneObject:SetActive(false) end) end, showAll },
            vanish = { function() hero:ShowOnlyChild('helmet') end, showAll },
            become = { function() become(r(2) == 1 and 'knight' or 'stag') end, function() become(model) end },
            strike = { function() hero:StartSkillGhost(1, 3, r(), r(), r() / 9, r()) end, nothing },
            layer = { function() hero:SetLayer(r(8, 20)) end, function() hero:SetLayer(GameDefines.LayerNpc) end },
            blink = { function() hero:StartBlink() end, nothing },
            turn = { function() hero:SetDirection(r(360)) end, nothing },
            walk = { function() hero:SetPositionXYZ(r(-2, 2), r(0, 1), r(-2, 2)) end, nothing },
        }
        if not hero:FindInstanceMaterial('') then events.thin, events.paint = nil, nil end -- for good without a skin
        local names, open = {}, {}
        for name in pairs(events) do names[#names + 1] = name end
        table.sort(names)

        local function takeBack()
            local name = table.remove(open, r(#open))
            log[#log + 1] = '-' .. name
            events[name][2]()
        end
        function begin(seed)
            math.randomseed(seed)
            log = {}
            hero:SetAnimationSpeed(1)
        end
        function goOn()
            if #open > 0 and r(3) == 1 then return takeBack() end
            local name = names[r(#names)]
            log[#log + 1], open[#open + 1] = name, name
            events[name][1]()
        end
        function finish() while #open > 0 do takeBack() end end
        function stand()
            hero:SetPositionXYZ(0, 0, 0)
            hero:SetMoveDirection(Vector3.New(0.8, 0, -0.6))
            hero:SetEulerAngles(nowhere)
            hero:ApplyDirectionYaw()
            hero:PlayAnimation('run', 2, 0, 0)
            hero:PlayAnimation('idle', 2, 0, 0) -- a loop that runs already would go on
            hero:SetAnimationSpeed(0)
            hero:SetBlobShadow(true)
            coin:SetPositionXYZ(50, 0, 50)
            stag:SetPositionXYZ(50, 0, 50)
            sword:SetPositionXYZ(50, 0, 50)
        end
        """;

    /// <summary>1,000 lives in a long run.</summary>
    [Theory]
    [InlineData("hero")]
    [InlineData("knight")]
    [InlineData("mage")]
    [InlineData("swarm")]
    [InlineData("cart")]
    [InlineData("chest")]
    public void Whatever_somebody_has_gone_through_leaves_no_mark(string model) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var pictures = new EntityPictures(200, 160, new(-0.4f, 3, -4), new(0, 0.7f, 0));
        SettingsScripts.LoadSettings();
        world.Run($"model = '{model}' hero = spawn(model)");
        // These three are partners in some events: ride sits on the stag, arm attaches the sword
        // and bear hangs the coin on a bone.
        world.Run("stag, sword, coin = spawn('stag', 8), spawn('sword', 7), spawn('coin', 5)");
        // The script asks for the hero's materials while it loads and drops thin and paint if he
        // has no skin, so the models must be there first.
        world.RunUntil("#ready == 4");
        // Each event is a pair: the first function does something, the second takes it back, or is
        // nothing where the effect ends by itself. goOn takes back a random open event in one of
        // three cases, otherwise it starts one and puts it on the open list; finish empties that
        // list in random order. A new event therefore needs a second function that undoes it
        // completely, or an effect that runs out in the frames after finish.
        world.Run(Game);
        // Taken before the first life, as the measure for all of them. It needs stand, which the
        // script has just defined.
        var (plain, lined) = Look();
        for (var life = 0; life < Endurance.Choose(5, 1000); life++)
        {
            // The number of the life is the seed, and the script sorts the event names because
            // pairs promises no order. So life 3 draws the same events in each run. begin also
            // sets the animation speed back to 1, which stand has left at 0.
            world.Run($"begin({life})");
            for (var i = 0; i < 10; i++)
            {
                world.Run("goOn()");
                // The pauses are 0, 2, 4, 1, 3 and the same again, 20 frames in all. Where the
                // pause is 0, the next event follows in the same frame.
                world.Frames(i * 7 % 5);
            }

            world.Run("finish()");
            // Taking back become loads the first model anew, and until it is there the entity has
            // no model node.
            world.RunUntil("hero:GetModelNode() ~= nil");
            // Effects without an undo, such as flash, wave and pulse, need this time to run out.
            world.Frames(55);
            var (plainNow, linedNow) = Look();
            var isAsBefore = plain.SequenceEqual(plainNow) && lined.SequenceEqual(linedNow);
            // The message names the life and its steps, with a minus before those taken back, such
            // as "3: hide wave -hide".
            Assert.True(isAsBefore, $"{life}: {world.Get<string>("table.concat(log, ' ')")}");
        }

        // As he is, and with a line around him.
        (Colour32[] Plain, Colour32[] Lined) Look()
        {
            // A comparison of pixels needs the same pose, so stand resets place and direction,
            // starts idle afresh, stops the animation and sends the partners 50 away.
            world.Run("stand()");
            world.Frames(3);
            var alone = pictures.Take();
            // The second picture shows damage that the plain one hides, such as a part that no
            // longer gets its line.
            world.Run("hero:SetHighlightColor(Colour.New(1, 0, 0, 1))");
            var chosen = pictures.Take();
            // Without this the line would still be there when the next life begins.
            world.Run("hero:DisableHighlight()");
            return (alone, chosen);
        }
    });
}
