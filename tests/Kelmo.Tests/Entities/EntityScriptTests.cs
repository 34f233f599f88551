/*
 * Drives entities from Lua as game scripts do and checks what scripts and engine can see of them.
 * A test spawns through the helper of EntityWorld, waits with RunUntil until the global table
 * ready has the expected length, then acts and steps frames. Most scripts assert on their own,
 * while others write to a table called log, which C# reads back as one string so that order and
 * number are checked together. The tests cover loading, ready and animation callbacks, animation
 * layers, picking, released entities, creation traces and the login figure. Time advances only
 * with the frames that a test asks for, at 50 a second unless it sets another rate.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

public sealed class EntityScriptTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EntityWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Fact]
    public void A_crowd_of_five_models_loads_each_once()
    {
        // The names are dealt out in turn: i = 1 gives baker, i = 5 gives hero, so each has 300 /
        // 5 = 60 entities. Kinds and urgency vary independently of the names, which shows that
        // they don't split the sharing. None may be ready yet, not even an urgent one.
        world.Run("""
            names = { 'hero', 'baker', 'farmer', 'gloomcap', 'stag' }
            for i = 1, 300 do spawn(names[i % 5 + 1], i % 3 + 1, i, i % 2 == 0) end
            assert(entities:Count() == 300 and #ready == 0)
            """);
        world.RunUntil("#ready == 300");
        var templates = TemplateFactoryManager.Current.Templates;
        // Five templates with 60 users each account for all 300 entities.
        Assert.Equal(5, templates.Count(static template => template.UserCount == 60));
        var loaded = ModelResourceManager.Current.Entries.Keys;
        Assert.Equal(5, loaded.Count(static key => key.resType == ModelResourceType.ObjectType));
        // The id serves as the x position. If two entities shared one model node, the later move
        // would carry the earlier one along. A released entity stays usable as a Lua value, but
        // its id is -1 and its node nil.
        world.Run("""
            for _, entity in ipairs(ready) do
                entity:SetPositionXYZ(entity:GetGameId(), 0, 0)
                assert(entity:GetModelNode() ~= nil and not entity:UsesDefaultModel())
                assert(entity:GetModelTransform().Position.x == entity:GetGameId())
                entity:Release()
            end
            assert(entities:Count() == 0 and ready[1]:GetGameId() == -1 and ready[1]:GetModelNode() == nil)
            """);
    }

    [Fact]
    public void Ready_functions_are_called_once_whatever_others_do()
    {
        // Announces the error that the first callback raises on purpose.
        EngineEar.Expect("on purpose");
        // The first callback does everything that could upset the queue while it is being worked
        // through: it creates entity 4, destroys entity 2 before its turn, queues itself again and
        // then fails. The global ended is set only after the first CreateEntity, which works
        // because callbacks never come within that call.
        world.Run("""
            log = {}
            local function say(text) return function(entity) log[#log + 1] = text .. entity:GetGameId() end end
            entities:CreateEntity(1, 2, 'model/m_hero', function(entity)
                say('made ')(entity)
                entities:CreateEntity(4, 2, 'model/m_hero', say('late '), true)
                entities:DestroyEntity(ended:GetManagerId())
                entities:QueueReadyCallback(entity:GetManagerId())
                error('on purpose')
            end, true)
            ended = entities:CreateEntity(2, 2, 'model/m_hero', say('never '), true)
            entities:CreateEntity(3, 2, 'model/m_hero', say('made '), true)
            """);
        world.RunUntil("#log == 3");
        // Gives a repeated call for entity 1 or a late one for entity 2 time to show up in the
        // log.
        world.Frames(3);
        Assert.Equal("made 1, made 3, late 4", world.Get<string>("table.concat(log, ', ')"));
    }

    [Fact]
    public void Callbacks_that_are_used_again_come_as_the_first_ones_did()
    {
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        // Each call uses its callback up and registers the same function anew from within.
        world.Run("""
            count = 0
            function again()
                count = count + 1
                hero:AddAnimationCallback('attack', again, 1, 0, false)
            end
            hero:AddAnimationCallback('attack', again, 1, 0, false)
            hero:PlayAnimation('attack', 1, 1, 0)
            """);
        world.Frames(12);
        // About one call a frame in twelve frames. Far fewer would mean that callbacks added
        // during a call get lost, more that a new one is called again within the same frame.
        Assert.InRange(world.Get<double>("count"), 10, 12);
    }

    [Fact]
    public void Callbacks_come_at_their_point_of_the_clip()
    {
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        // The log holds the name and the tenth of the clip at which the callback came: 0.5 gives
        // floor(5.01) = 5. The 0.01 keeps a value just below a tenth from falling to the one
        // before. 'gone' must not appear, as 'start' is added with replace set, nor 'removed',
        // which is taken out by its id. A clip that the model lacks and a nil function both give
        // nil instead of an id.
        world.Run("""
            log, frame = {}, 0
            function hear(text, mode, time, replace)
                return hero:AddAnimationCallback('attack', function()
                    log[#log + 1] = text .. math.floor(hero:GetAnimationNormalizedTime() * 10 + 0.01)
                end, mode, time, replace or false)
            end
            assert(hear('gone ', 1, 0.1):match('^attack') and hear('start ', 1, 0, true))
            assert(hear('half ', 2, 0.5) and hear('end ', 0, 1))
            removed = hear('removed ', 1, 0.2)
            assert(hero:RemoveAnimationCallback(removed) and hero:RemoveAnimationCallback('nobody'))
            assert(hero:AddAnimationCallback('fly', print, 1, 0) == nil)
            assert(hero:AddAnimationCallback('attack', nil, 1, 0) == nil)
            hero:AddAnimationCallback('run', function() error('on purpose') end, 1, 0)
            hero:AddAnimationCallback('run', function() log[#log + 1] = 'run' end, 1, 0)
            assert(hero:PlayAnimation('attack', 1, 1, 0) and hero:IsPlayingAnimation('attack'))
            assert(math.abs(hero:GetAnimationLength('attack') - 0.8) < 0.5 and hero:GetAnimationLength('fly') == 0)
            """);
        world.RunUntil("#log == 3");
        Assert.Equal("start 0, half 5, end 10", world.Get<string>("table.concat(log, ', ')"));
        // Plays the clip a second time. Only 'half', added with mode 2, comes again, while those
        // added with modes 1 and 0 were used up by the first play.
        world.Run("assert(hero:PlayAnimationFade('attack', 1, 1, 0.2, 0.1))");
        world.RunUntil("#log == 4");
        // Sixty frames are 1.2 seconds, time for further callbacks of this play to come. Joining
        // from entry 4 on shows that 'half' was the only one.
        world.Frames(60);
        Assert.Equal("half 5", world.Get<string>("table.concat(log, ', ', 4)"));

        // On whichever layer has it.
        world.Run("log[4] = nil assert(hero:PlayAnimation('attack', 1, 0, 0.2, -1))");
        world.RunUntil("#log == 4");

        // Asking for the looping clip that is already playing returns false and doesn't start it
        // again. A clip that the model lacks still counts as played and becomes the current name,
        // so 'run' can start afresh after it. An empty name returns false, whereas a layer that
        // doesn't exist raises an error.
        world.Run("""
            assert(hero:PlayAnimation('run', 2, 1, 0) and not hero:PlayAnimation('run', 2, 1, 0))
            assert(hero:PlayAnimation('fly', 1, 1, 0) and hero:GetCurrentAnimationName() == 'fly')
            assert(hero:PlayAnimation('run', 2, 1, 0) and not hero:PlayAnimation('', 2, 1, 0))
            assert(not pcall(hero.PlayAnimation, hero, 'run', 1, 0, 0, 7))
            """);
        world.RunUntil("#log == 5");
        // 0 / 0 is NaN, which is refused with an error.
        world.Run("assert(not pcall(hero.SetAnimationSpeed, hero, 0 / 0))");
        // The time is compared exactly: a paused clip must not move at all in five frames.
        world.Run("hero:PauseAnimation() before = hero:GetAnimationNormalizedTime()");
        world.Frames(5);
        world.Run("assert(hero:GetAnimationNormalizedTime() == before) hero:ResumeAnimation()");
        world.Frames(5);
        world.Run("assert(hero:GetAnimationNormalizedTime() > before)");
    }

    /// <summary>Whichever of the two is done first, and whether the clip was played before or not.</summary>
    [Theory]
    [InlineData("play() wait()")]
    [InlineData("wait() play()")]
    public void Each_blow_strikes_once(string blow)
    {
        world.Run("hero, log = spawn('hero'), {}");
        world.RunUntil("#ready == 1");
        // The callback is added without a mode for repeating, so each blow has to register its
        // own.
        world.Run("""
            function play() hero:PlayAnimation('attack', 1, 1, 0) end
            function wait()
                hero:AddAnimationCallback('attack', function()
                    log[#log + 1] = math.floor(hero:GetAnimationNormalizedTime() * 10 + 0.01)
                end, 1, 0.4)
            end
            """);
        // Each pass may add just one 4. From the second pass on the clip has already run past 0.4,
        // so with wait() first a stale time could set the new callback off at once, before play()
        // starts the clip over.
        foreach (var struck in (string[])["4", "4 4", "4 4 4"])
        {
            world.Run(blow);
            world.Frames(60);
            Assert.Equal(struck, world.Get<string>("table.concat(log, ' ')"));
        }

        // Not while another clip is played, also one that the model lacks.
        world.Run("play() wait() hero:PlayAnimation('fly', 1, 1, 0)");
        // The callback belongs to 'attack' and 'fly' has taken its place, so the log keeps its
        // three entries.
        world.Frames(60);
        Assert.Equal(3, world.Get<int>("#log"));
    }

    [Fact]
    public void A_strike_lands_however_long_a_frame_takes()
    {
        world.Run("hero, log = spawn('hero'), {}");
        world.RunUntil("#ready == 1");
        // From here on each frame lasts a second, so one frame can jump over all three points of
        // the clip. It is set after loading, and the next EntityWorld puts the rate back to 50.
        GameClock.CaptureFrameRate = 1;
        // The callbacks are added out of order, yet must come by their time in the clip. 'over'
        // starts another clip from within its call, which must not cost the two earlier ones their
        // turn.
        world.Run("""
            local function hear(text, time)
                hero:AddAnimationCallback('attack', function()
                    log[#log + 1] = text
                    if text == 'over' then hero:PlayAnimation('idle', 2, 1, 0) end
                end, 1, time)
            end
            hear('hit', 0.5) hear('swing', 0.1) hear('over', 1)
            hero:PlayAnimation('attack', 1, 0, 0)
            """);
        world.Frames(4);
        Assert.Equal("swing hit over", world.Get<string>("table.concat(log, ' ')"));
    }

    [Fact]
    public void Who_rides_on_something_hidden_goes_on_with_what_he_does()
    {
        world.Run("hero, cart = spawn('hero'), spawn('signpost', 8)");
        world.RunUntil("#ready == 2");
        // Hiding the cart also hides the hero riding on it. An animator that lost its state on
        // being switched off would come back without the ride.
        world.Run("""
            assert(hero:AttachTo(cart, Vector3.New(0, 0, 0), 'm_signpost_board'))
            hero:PlayAnimation('ride', 2, 0, 0)
            cart:SetHidden(true)
            cart:SetHidden(false)
            """);
        var animator = world.ModelOf("hero").FindComponentBelow<Animator>()!;
        Assert.True(animator.CurrentState(0).IsName("ride") && animator.CurrentState(0).IsLooping);

        // The model is given back once switched on and once switched off, since its animator has
        // to be reset in both cases.
        foreach (var isOn in (bool[])[true, false])
        {
            // ready is emptied so that the wait below counts only the new hero.
            world.Run("hero:PlayAnimation('ride', 2, 0, 0) ready = {}");
            world.ModelOf("hero").SetActive(isOn);
            world.Run("hero:Release() hero = spawn('hero')");
            world.RunUntil("#ready == 1");
            // The same animator proves that the model was used again. Without this, the next check
            // would pass for any new model.
            Assert.Same(animator, world.ModelOf("hero").FindComponentBelow<Animator>());
            Assert.False(animator.CurrentState(0).IsName("ride") || animator.CurrentState(0).IsLooping);
        }
    }

    [Fact]
    public void A_strike_leaves_the_legs_running()
    {
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        // The last argument is the layer: 'attack' goes on layer 1 while 'run' stays on layer 0.
        // Mode 2 loops and mode 1 plays once.
        world.Run("hero:PlayAnimation('run', 2, 0, 0) hero:PlayAnimation('attack', 1, 0, 0, 1)");
        var animator = world.ModelOf("hero").FindComponentBelow<Animator>()!;
        Assert.Equal((true, false), (animator.CurrentState(0).IsLooping, animator.CurrentState(1).IsLooping));
        world.Run("hero:PlayAnimation('fly', 1, 0, 0, 1)");
        Assert.True(animator.CurrentState(0).IsLooping);
        // The roles are swapped. 'run' looped before and now doesn't, so looping follows the mode
        // given for that layer and not the clip.
        world.Run("hero:PlayAnimation('idle', 2, 0, 0, 1) hero:PlayAnimation('run', 1, 0, 0)");
        Assert.Equal((false, true), (animator.CurrentState(0).IsLooping, animator.CurrentState(1).IsLooping));
    }

    [Fact]
    public void A_click_names_who_is_under_it()
    {
        // The tag is what lets the script reach this camera as Engine.Camera.Main.
        var camera = new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" };
        camera.Transform.Position = new(0, 1, -8);
        // The second baker stands exactly behind the first as the camera sees it: the line from x
        // = 0, z = -8 through x = 2, z = 0 reaches x = 2 * 11 / 8 = 2.75 at z = 3. The stag, of
        // kind 8, stands in front of the hero.
        world.Run("""
            spawn('hero', 1, 11):SetPositionXYZ(-2, 0, 0)
            spawn('baker', 2, 12):SetPositionXYZ(2, 0, 0)
            spawn('baker', 2, 13):SetPositionXYZ(2.75, 0, 3)
            spawn('stag', 8, 14):SetPositionXYZ(-2, 0, -2)
            spawn('knight', 2, 15):SetPositionXYZ(4, 0, 0)
            """);
        world.RunUntil("#ready == 5");
        // pickAt turns a point at z = 0 into a screen position and joins the ids found there. The
        // knight is hit at arms, head and feet but not above them. Both bakers are found and the
        // stag is not. Layers passed as further arguments are left out of the search. An unknown
        // node gives false and the id -100100000, and registering a known node again keeps its
        // first entity.
        world.Run("""
            function pickAt(x, y, ...)
                local eye = Engine.Camera.Main:WorldToScreen(Vector3.New(x, y, 0))
                local found, count = entities:PickEntities(eye, {...})
                local names = {}
                for i = 0, count - 1 do names[#names + 1] = found:Get(i) end
                return table.concat(names, ' ')
            end
            function pick(x, ...) return pickAt(x, 0.8, ...) end
            local arms, head, feet = pickAt(3.5, 1) .. pickAt(4.5, 1), pickAt(4, 1.7), pickAt(4, 0.1)
            assert(arms == '1515' and head == '15' and feet == '15' and pickAt(4, 2.4) == '')
            assert(pick(-2) == '11', pick(-2))
            assert(pick(2) == '12 13', pick(2)) assert(pick(0) == '', pick(0))
            assert(pick(2, entities:GetEntity(2):GetModelNode().Layer) == '')
            local node = ready[1]:GetModelNode()
            local known, id = entities:TryGetGameId(node, 0)
            assert(known and id == ready[1]:GetGameId() and entities:GetEntityByNode(node) == ready[1])
            known, id = entities:TryGetGameId(Engine.SceneObject.New('ground'), 0)
            assert(not known and id == -100100000 and not pcall(entities.RegisterNode, entities, nil, 1))
            entities:RegisterNode(node, ready[2]:GetManagerId())
            assert(entities:GetEntityByNode(node) == ready[1])
            assert(not pcall(entities.PickEntities, entities, Vector3.New(0, 0, 0), nil))
            """);
    }

    /// <summary>
    /// Three entities without a model take the same calls: one released before its model came, one
    /// made without the manager and one spawned with no model name. Setters do nothing visible and
    /// queries give neutral answers such as nil, false or an aspect of 1. Releasing repeatedly is
    /// allowed.
    /// </summary>
    [Fact]
    public void Released_and_empty_entities_do_no_harm() => world.Run("""
        local hero = spawn('hero')
        hero:Release()
        for _, entity in ipairs { hero, SceneEntity.New(), spawn(nil) } do
            entity:SetPositionXYZ(1, 2, 3)
            entity:SetScale(0)
            entity:SetDirection(Vector3.New(1, 0, 0))
            entity:SetHidden(true)
            entity:SetAlpha(0.5)
            entity:SetTimedShaderFloat(1)
            entity:Detach()
            entity:ResetAttachOffset()
            entity:PauseAnimation()
            assert(not entity:SetBlobShadow(true) and not entity:PlayAnimation('run', 1, 0, 0))
            assert(entity:GetModelNode() == nil and entity:FindBone('seat') == nil and entity:GetAspect() == 1)
            assert(not entity:AttachTo(nil, Vector3.New(0, 0, 0)) and not entity:HasMaterialProperty('_Color'))
            assert(entity:AddAnimationCallback('run', print, 1, 0) == nil and not entity:RemoveAnimationCallback('x'))
            assert(entity:AddComponentByName('MonoVisible', false) == nil and entity:GetForward().z == 0)
            entity:Release(false)
            entity:Release(false)
        end
        assert(entities:Count() == 0 and not entities:DestroyEntity(1) and entities:GetEntity(1) == nil)
        """);

    [Fact]
    public void Entities_remember_who_made_them_when_asked_to()
    {
        // The second spawn has error as its trace function, so a report that names it is expected.
        EngineEar.Expect("Game.TraceEntity");
        world.Run("""
            GameDefines.TrackEntityCreation = true
            Game = { TraceEntity = function(text) return text .. 'by the gate' end }
            spawn('hero')
            Game.TraceEntity = error
            spawn('hero')
            GameDefines.TrackEntityCreation = false
            assert(entities:GetEntities() ~= nil)
            """);
        // The failed trace leaves an empty string, and the entity is created all the same.
        var traces = EntityManager.Current.GetEntities().Values.Select(static entity => entity.Trace);
        Assert.Equal(["by the gate", ""], traces);
    }

    [Fact]
    public void The_figure_of_the_login_moves_every_twenty_seconds()
    {
        // Moves the figure from x = 0 to 1 within one second, so that playing leaves a mark that
        // can be read.
        var clip = new AnimationClip { WrapMode = AnimationWrapMode.Once, IsLegacy = true };
        clip.SetCurve("", typeof(Transform), "LocalPosition.X", AnimationCurve.Linear(0, 0, 1, 1));
        var figure = new SceneObject("Figure", typeof(LoginLong));
        // LoginLong goes through two frames before there is an Animation to play.
        world.Frames(2);
        var player = figure.AddComponent<Animation>();
        player.AddClip(clip, "wave");
        player.Clip = player.GetClip("wave");
        GameClock.CaptureFrameRate = 1;
        // With one second a frame this comes to about 17 seconds, still short of twenty.
        world.Frames(17);
        Assert.False(player.IsPlayingAny);
        world.Frames(4);
        // Four more frames pass the twenty seconds. The clip lasts only one of them and may be
        // over again, so a moved figure counts as well.
        Assert.True(player.IsPlayingAny || figure.Transform.LocalPosition.X > 0);
    }
}
