/*
 * Checks how entities get their models: what they show while files are missing, when the ready
 * callback comes, and what is given back after their release. Scripts run in an EntityWorld, where
 * spawn creates an entity and ready collects those whose callback has come. Loading takes frames,
 * so the tests start something, let frames pass or wait on the length of ready, and then assert in
 * Lua. Two tests drive random or repeated rounds and count what is left at the end.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>
/// xUnit makes a new instance for each test, so each has a world of its own, while the packed game
/// is shared by all of them.
/// </summary>
public sealed class EntityLoadingTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EntityWorld world = new(game);

    static TemplateFactoryManager Factory => TemplateFactoryManager.Current;

    public void Dispose() => world.Dispose();

    [Fact]
    public void Until_its_files_are_there_an_entity_shows_the_default_model()
    {
        game.ServePotion(world.Files);
        ClientConfig.OnDemandDownload.Value = true;
        // The server's answers wait until answer.Set(), so the potions are sure to be without
        // their file in the lines between.
        using var answer = world.Files.HoldAnswers();
        world.Run("""
            potions = { spawn('potion', 5, 1), spawn('potion', 5, 2, true) }
            potions[1]:SetPositionXYZ(4, 0, 0)
            """);
        world.Frames(5);
        // The third potion comes while the download is already on its way. Position, shadow and
        // directions are set on the default model and have to carry over to the real one.
        world.Run("""
            potions[3] = spawn('potion', 5, 3)
            for _, potion in ipairs(potions) do
                assert(potion:UsesDefaultModel() and potion:GetModelNode() == nil and potion:GetModelTransform() ~= nil)
            end
            assert(potions[1]:SetBlobShadow(true) and #ready == 0 and potions[1]:GetModelTransform().Position.x == 4)
            potions[1]:SetDirection(90)
            potions[2]:SetMoveDirection(Vector3.New(0, 0, -1))
            """);
        world.Frames(7);
        answer.Set();
        world.RunUntil("#ready == 3");
        // Yaw follows the stored direction: 90 as set, 180 for a move towards -z, 0 for the potion
        // that was told nothing. The loop runs twice because ApplyDirectionYaw must set the angle
        // and not add to it, and after the angles are zeroed it brings back the 90. Rounding takes
        // care of float errors.
        world.Run("""
            local function yaw(entity) return math.floor(entity:GetModelTransform().EulerAngles.y + 0.5) end
            for _ = 1, 2 do
                assert(yaw(potions[1]) == 90 and yaw(potions[2]) == 180 and yaw(potions[3]) == 0)
                potions[1]:ApplyDirectionYaw()
            end
            potions[1]:SetEulerAngles(Vector3.New(0, 0, 0))
            potions[1]:ApplyDirectionYaw()
            assert(yaw(potions[1]) == 90)
            assert(not potions[1]:UsesDefaultModel() and potions[1]:GetModelTransform().Position.x == 4)
            assert(potions[1]:GetBlobShadowNode().Transform.Parent == potions[1]:GetModelTransform())
            """);
    }

    [Fact]
    public void A_model_that_exists_nowhere_stops_nobody()
    {
        world.Run("""
            ghosts = { spawn('ghost', 3, 1), spawn('ghost', 3, 2, true), spawn('ghost', 2, 3) }
            spawn('hero')
            """);
        // Only the hero's callback comes. A ghost whose model does not exist keeps the default one
        // and stays out of ready, so ready stops at 1.
        foreach (var number in new[] { 1, 2, 3 })
            world.RunUntil($"#ready == 1 and ghosts[{number}]:UsesDefaultModel()");
        // Reinit takes effect on the ghost, which has the default model and gets id 9 at once. The
        // hero has his own model already, so the same call leaves him with id 1 and adds nothing
        // to ready.
        world.Run("""
            function become(entity, name)
                entity:Reinit(9, 2, 'model/m_' .. name, function(e) ready[#ready + 1] = e end, false)
            end
            become(ghosts[1], 'baker')
            become(ready[1], 'baker')
            assert(not ghosts[1]:UsesDefaultModel() and ghosts[1]:GetGameId() == 9 and ready[1]:GetGameId() == 1)
            """);
        world.RunUntil("#ready == 2");
        world.Run("assert(ready[2] == ghosts[1] and ghosts[1]:GetModelNode() ~= nil)");
    }

    [Fact]
    public void What_stands_in_for_a_character_can_be_clicked_like_one()
    {
        world.Run("""
            function box(entity)
                return entity:GetModelTransform().SceneObject:FindComponent('BoxCollider')
            end
            entities:CreateEntityFromTemplate(function(entity) made = entity end)
            hero, coin = spawn('hero'), spawn('coin', 5)
            assert(box(made) == nil)
            made:Reinit(9, 3, 'model/m_ghost', nil, false)
            """);
        // Only hero and coin count here, since made is given no callback.
        world.RunUntil("#ready == 2 and made:UsesDefaultModel()");
        world.Run("""
            assert(box(made).Size.y == 2 and box(coin).Enabled)
            hero:InitFromTemplate(coin:GetManagerId(), nil)
            assert(entities:GetEntity(hero:GetManagerId()) == hero and hero ~= coin)
            assert(hero:UsesDefaultModel() and hero:GetModelNode() == nil and box(hero) ~= nil)
            coin:Release()
            coin = spawn('coin', 6)
            """);
        world.RunUntil("#ready == 3");
        // This coin is of kind 6. The one before, with the same model but of kind 5, had a box,
        // which must not come along.
        world.Run("assert(box(coin) == nil)");
    }

    [Fact]
    public void Scripts_get_an_entity_with_the_default_model_at_once()
    {
        EngineEar.Expect("on purpose");
        // The callback runs inside CreateEntityFromTemplate, so made can be used in the next line.
        // A missing shadow template, a callback that throws and no callback at all still leave an
        // entity each, which makes four.
        world.Run("""
            entities:SetBlobShadowTemplate('model/shadow')
            entities:CreateEntityFromTemplate(function(entity) made = entity end)
            assert(made:UsesDefaultModel() and made:GetKind() == -1 and entities:GetEntity(made:GetManagerId()) == made)
            assert(made:GetModelTransform() ~= nil and #ready == 0)
            entities:SetBlobShadowTemplate('model/nothing')
            entities:CreateEntityFromTemplate(function(entity) made = entity end)
            assert(made:UsesDefaultModel() and made:GetModelTransform() ~= nil)
            entities:CreateEntityFromTemplate(function() error('on purpose') end)
            entities:CreateEntityFromTemplate(nil)
            assert(entities:Count() == 4)
            """);
    }

    [Fact]
    public void Templates_outlive_their_users_for_a_while()
    {
        world.Run("hero, coin = spawn('hero'), spawn('coin', 5)");
        world.RunUntil("#ready == 2");
        world.Run("hero:Release() coin:Release() coin = spawn('coin', 5)");
        // At this rate one frame counts as a whole second.
        GameClock.CaptureFrameRate = 1;
        var idle = Factory.Templates.Single(static template => template.Name == "model/m_hero");
        // Setting the start of the idle time back saves the waiting. After 39 seconds the template
        // is still kept; with 2 more and one frame, which does the ageing itself, it is gone.
        idle.IdleSince -= 39;
        Factory.AgeIdleTemplates();
        Assert.Contains(idle, Factory.Templates);
        Factory.AgeIdleTemplates();
        idle.IdleSince -= 2;
        world.Frames(1);
        Assert.DoesNotContain(idle, Factory.Templates);
        // Entries of the hero have lost their last user, while the coin in use holds one reference
        // to each of the others.
        Assert.All(ModelResourceManager.Current.Entries, static entry =>
            Assert.Equal(entry.Key.resName.Contains("hero") ? 0 : 1, entry.Value.RefCount));

        // Even with no time allowed, a sweep spares the template that the living coin uses.
        Factory.Sweep(0);
        Assert.Single(Factory.Templates);
        world.Run("coin:Release()");
        Factory.Sweep(0);
        Assert.Empty(Factory.Templates);
    }

    [Fact]
    public void Animations_in_the_cache_wait_for_their_model()
    {
        var cache = ModelResourceManager.Current;
        world.Run("hero = spawn('hero')");
        world.RunUntil("#ready == 1");
        world.Run("hero:Release()");
        Factory.Sweep(0);
        // Enough rounds for the entries to expire: the model goes, its animations stay.
        for (var i = 0; i < 1000; i++)
            cache.AgeIdleEntries();
        cache.UnloadExpiredObjects();
        Assert.Null(cache.GetObject("model/m_hero"));
        Assert.NotNull(cache.GetAssets("model/m_hero_anim"));
        var clips = Clips();

        world.Run("hero = spawn('hero')");
        // Nobody uses the animations while the model is still loading, so this is the moment at
        // which they could be lost.
        cache.UnloadAllUnused();
        world.RunUntil("#ready == 2");
        world.Run("assert(hero:GetAnimationLength('run') > 0)");
        Assert.DoesNotContain(EngineEar.Lines, static line => line.Text.Contains("not open"));
        // The same number means that no clip was lost or loaded a second time.
        Assert.Equal(clips, Clips());

        static int Clips() => Runtime.Current.Objects.All(typeof(AnimationClip)).Count;
    }

    /// <summary>How many come, how many of them appear in one frame at most, and after how many frames all are there.</summary>
    [Theory]
    [InlineData(25, 10, 3)]
    [InlineData(300, 30, 22)]
    public void A_crowd_appears_over_some_frames_in_the_order_in_which_it_came(int count, int most, int frames)
    {
        // With this coin the model is loaded, so the frames counted below are spent on appearing
        // alone.
        world.Run("first = spawn('coin', 5)");
        world.RunUntil("#ready == 1");
        world.Run($$"""
            ready, crowd = {}, {}
            for i = 1, {{count}} do crowd[i] = spawn('coin', 5, i) end
            crowd[2]:Release()
            crowd[{{count}}]:SetPositionXYZ(4, 0, 0)
            """);
        for (var (frame, before) = (0, 0); frame < frames; frame++)
        {
            world.Frames(1);
            var now = world.Get<int>("#ready");
            // With 25 coins, 24 are to appear: at 10 a frame that takes at least 3 frames.
            Assert.InRange(now - before, 0, most);
            before = now;
        }

        // The second coin was released before its turn and gets no callback, so from the second
        // place on, the id is one higher than the place.
        world.Run($$"""
            assert(#ready == {{count}} - 1 and crowd[{{count}}]:GetModelTransform().Position.x == 4)
            for i = 2, #ready do assert(ready[i]:GetGameId() == i + 1) end
            """);
    }

    /// <summary>2,000 crowds in a long run.</summary>
    [Fact]
    public void Whatever_happens_to_a_crowd_on_its_way_all_who_stay_appear_once_where_they_were_sent()
    {
        // Files come in their own time, crowds then within some frames.
        world.Run("for name, kind in pairs { hero = 1, stag = 8, sword = 7, coin = 5 } do spawn(name, kind) end");
        world.RunUntil("#ready == 4");
        // The four leave again so that finish can expect a count of 0.
        world.Run("for _, entity in ipairs(ready) do entity:Release() end");
        // Each member notes where it was sent and how often its callback came. finish wants
        // exactly one call for those still there, and none for nobody, whose model does not exist.
        // Only coins are checked for their place, because heroes and swords may hang on others by
        // then.
        world.Run("""
            local r, hand = math.random, EffectAttachInfo.New()
            hand:Set(1, 'bind_hand_r', Vector3.New(0, 0, 0))
            local names, kinds = { 'hero', 'stag', 'sword', 'coin', 'nobody' }, { 1, 8, 7, 5, 2 }
            local crowd, calls = {}, {}
            local function come()
                local i = r(#names)
                local id = #crowd + 1
                crowd[id] = { name = names[i], x = r(9) }
                local function done(entity)
                    calls[id] = (calls[id] or 0) + 1
                    if r(5) == 1 then entity:SetBlobShadow(true) end
                end
                local entity = entities:CreateEntity(id, kinds[i], 'model/m_' .. names[i], done, r(2) == 1)
                entity:SetPositionXYZ(crowd[id].x, 0, 0)
                crowd[id].entity = entity
            end
            local events = {
                function(it) it.entity:Release(r(2) == 1) it.entity = nil end,
                function(it) it.x = r(9) it.entity:SetPositionXYZ(it.x, 0, 0) end,
                function(it) it.entity:SetHidden(r(2) == 1) end,
                function(it, other) if it.name == 'hero' and other.name == 'stag' then it.entity:AttachTo(other.entity, Vector3.New(0, 0, 0)) end end,
                function(it, other) if it.name == 'sword' then it.entity:AttachToBone(hand, other.entity) end end,
                function(it) it.entity:SetBlobShadow(r(2) == 1) end,
                function(it) it.entity:SetDirection(r(360)) end,
                come,
            }
            function begin(seed)
                math.randomseed(seed)
                crowd, calls = {}, {}
                for _ = 1, r(80) do come() end
            end
            function goOn()
                for _ = 1, r(20) do
                    local it, other = crowd[r(#crowd)], crowd[r(#crowd)]
                    if it.entity and other.entity then events[r(#events)](it, other) end
                end
            end
            function finish()
                for id, it in ipairs(crowd) do
                    if it.entity then
                        assert((calls[id] or 0) == (it.name == 'nobody' and 0 or 1), it.name .. id .. ' ' .. tostring(calls[id]))
                        if it.name == 'coin' then assert(it.entity:GetModelTransform().Position.x == it.x) end
                        it.entity:Release(true)
                    end
                end
                assert(entities:Count() == 0)
            end
            """);
        for (var round = 0; round < Endurance.Choose(20, 2000); round++)
        {
            world.Run($"begin({round})");
            for (var i = 0; i < 5; i++)
            {
                world.Run("goOn()");
                world.Frames(1);
            }

            // Latecomers from the last goOn need time to appear before finish counts their
            // callbacks.
            world.Frames(20);
            world.Run("finish()");
        }
    }

    /// <summary>10,000 entities in a long run.</summary>
    [Fact]
    public void After_many_spawns_nothing_is_left()
    {
        const string Round = """
            local kinds = { hero = 1, gloomcap = 3, coin = 5, stag = 8, ghost = 2 }
            for name, kind in pairs(kinds) do
                for i = 1, 4 do
                    spawn(name, kind, i, i == 1)
                end
            end
            """;
        const string End = """
            for i, entity in ipairs(ready) do
                entity:SetBlobShadow(true)
                entity:PlayAnimation('run', 2, 1, 0)
                entity:AddAnimationCallback('run', print, 2, 1)
                entity:SetMaterialColor('_Color', Colour.New(1, 0, 0, 1))
            end
            for _, entity in pairs(all()) do entity:Release(entity:GetGameId() % 2 == 0) end
            ready = {}
            """;
        // Walks up the manager ids from the last one of the round before until it has as many
        // entities as there are. Ids without an entity add nothing to the list.
        world.Run("""
            function all()
                local list = {}
                for i = 1, 1000000 do
                    if #list == entities:Count() then return list end
                    list[#list + 1] = entities:GetEntity(first + i)
                end
            end
            """);
        var rounds = Endurance.Choose(15, 500);
        var counts = new List<(int Objects, int Textures, int Materials)>();
        var memory = 0L;
        for (var i = 0; i <= rounds; i++)
        {
            world.Run("first = last or 0");
            world.Run(Round);
            // Of the 20 entities in a round the 4 ghosts have no model and never report, so 16 is
            // the full number.
            world.RunUntil("#ready == 16");
            world.Frames(1);
            world.Run("local list = all() last = list[#list]:GetManagerId()");
            world.Run(End);
            world.Frames(2);
            // No camera does it here.
            Runtime.Current.Rendering.Scene.Refresh();
            // The first rounds fill caches and pools, so counting starts with round 2 and is
            // repeated only in the last one.
            if (i != 2 && i != rounds)
                continue;
            // The first time this stores the total, as memory is still 0; the second time it
            // subtracts that total and leaves the growth.
            memory = GC.GetTotalMemory(forceFullCollection: true) - memory;
            var objects = Runtime.Current.Objects;
            counts.Add((objects.All<SceneObject>().Count, objects.All<Texture>().Count, objects.All<Material>().Count));
        }

        Assert.Equal(counts[0], counts[1]);
        Assert.True(memory < 1_000_000, $"{memory} bytes more");
        Assert.Equal(0, world.Get<int>("entities:Count()"));
    }
}
