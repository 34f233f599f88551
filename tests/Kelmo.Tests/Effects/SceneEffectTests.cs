/*
 * Follows effects through the handles that scripts hold, from play to release: how the play modes
 * end, what hiding and showing do, how late arrivals catch up and what happens when callbacks
 * play, release or fail. Tests that call Load first get their effect at once, while those that do
 * not see a placeholder until it arrives. Scripts check their own side with assert, and the tests
 * reach the engine's side through NodeOf and the counters of world.Effects. Functions made by note
 * write their word into log, and spawned characters turn up in ready, which is why tests wait for
 * its length.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

public sealed class SceneEffectTests(EntityGame game) : IClassFixture<EntityGame>, IDisposable
{
    readonly EffectWorld world = new(game);

    public void Dispose() => world.Dispose();

    [Fact]
    public void Each_play_mode_ends_in_its_way()
    {
        world.Load("brief");
        // In this order, mode 0 ends and lets go of its node, mode 1 ends hidden but keeps it, and
        // modes 2 and 3 stay until they are released.
        world.Run("""
            once = play('brief', { PlayMode = 0, OnStart = note 'start', OnRelease = note 'end' })
            hide = play('brief', { PlayMode = 1, OnRelease = note 'hidden end' })
            loop = play('brief', { PlayMode = 2 })
            none = play('brief', { PlayMode = 3 })
            """);
        // The effect lasts half a second, 25 frames. These 20 stop short of its end, and the 10
        // below go past it.
        world.Frames(20);
        world.Run("""
            assert(table.concat(log, ',') == 'start' and not once:IsFinished() and not hide:IsFinished())
            once:Release() -- it ends by itself
            """);
        // The release of the first one has not cut it short: it is still seen, and its end is
        // logged only later.
        Assert.All(["once", "hide", "loop", "none"], effect => Assert.True(world.NodeOf(effect).Active));
        world.Frames(10);
        world.Run("""
            assert(table.concat(log, ',') == 'start,end' and once:GetNode() == nil)
            assert(hide:IsExpired(0) and not hide:IsExpired(60))
            """);
        Assert.Equal([false, true, true], from effect in new[] { "hide", "loop", "none" } select world.NodeOf(effect).Active);
        // Showing it again starts it from the beginning, so it no longer counts as finished.
        world.Run("hide:SetHidden(false)");
        world.Frames(1);
        Assert.True(world.NodeOf("hide").Active);
        world.Run("""
            assert(not hide:IsFinished())
            for _, effect in ipairs { hide, loop, none } do effect:Release() end
            assert(log[3] == 'hidden end' and hide:GetNode() == nil)
            """);
        Assert.Equal((0, 0), (world.Effects.SceneEffects.Count, world.Effects.LiveCount));
        // Released nodes go back to the cache, one for each of the four plays.
        Assert.Equal(4, world.Effects.Cache.Count("brief#middle"));
        Assert.Equal(10, SceneEffectPool.Current.IdleCount);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void A_handle_has_one_owner_whatever_its_function_does(int mode)
    {
        world.Load("brief");
        // Playing on a handle in use ends the old effect, whose function releases that same handle
        // in the middle of Play. If this gave it back to the pool, Get would hand out a handle
        // that the script still holds.
        world.Run($$"""
            effect = play('brief', { PlayMode = {{mode}}, OnRelease = function() effect:Release() end })
            local wish = SceneEffectParams.New()
            wish.mEffectName, wish.mPlayMode = 'brief', {{mode}}
            effect:Play(wish)
            assert(SceneEffectPool.Instance():Get() ~= effect)
            """);
        // The old effect is gone and only the new one lives, in spite of the release from within.
        Assert.Equal((1, 1), (world.Effects.SceneEffects.Count, world.Effects.LiveCount));

        // Also one that plays once can be ended early, and given back.
        world.Run("effect:ReleaseAll() effect:Release()");
        Assert.Equal((0, 0), (world.Effects.SceneEffects.Count, world.Effects.LiveCount));
    }

    [Fact]
    public void An_effect_that_begins_again_whenever_it_ends_gives_way_to_another_on_its_handle()
    {
        world.Load("brief");
        world.Load("heal");
        // To make room for heal, brief ends, and its function asks for brief again on the same
        // handle. Both calls share one wish, so the inner one overwrites the name while the outer
        // Play is still at work. The outer call has to win all the same, or the two would take
        // turns without end.
        world.Run("""
            local wish = SceneEffectParams.New()
            local function begin(name)
                wish.mEffectName = name
                effect:Play(wish)
            end
            effect = play('brief', { OnRelease = function() begin('brief') end })
            begin('heal')
            """);
        Assert.Equal(1, world.Effects.LiveCount);
        Assert.Equal("heal", Assert.Single(world.Effects.SceneEffects).EffectName);
    }

    [Fact]
    public void Hidden_effects_end_and_leave_their_place_to_others()
    {
        world.Load("brief");
        // Each call of some makes 200 effects, half in the scene and half on the hero. They ignore
        // the budget, so that all of them are really played.
        world.Run("""
            spawn('hero')
            function some()
                local effects = {}
                for i = 1, 100 do
                    effects[i] = play('brief', { PlayMode = 0, IgnoreBudget = true })
                    effects[i + 100] = add(ready[1], 'brief', 4, { Kind = 3, IgnoreBudget = true })
                end
                return effects
            end
            function hide(effects) for _, effect in ipairs(effects) do effect:SetHidden(true) end end
            """);
        world.RunUntil("#ready == 1");
        // The first 200 are hidden before any frame has passed, the others only after they have
        // begun.
        world.Run("waiting, begun = some(), some() hide(waiting)");
        world.Frames(2);
        // A play that does respect the budget must find room although 400 hidden effects exist.
        world.Run("hide(begun) assert(not play('brief'):IsPlaceholder())");
        world.Frames(40);
        // The 200 that were hidden after they began have run out unseen. The 200 that never began
        // still wait, and with the one in sight they make 201.
        Assert.Equal((1, 201), (world.Effects.CountActive, world.Effects.LiveCount));

        // What was hidden before it began may have been prepared for later.
        world.Run("waiting[1]:SetHidden(false) waiting[101]:SetHidden(false)");
        // The two that are shown now count at once, together with the one that was there.
        Assert.Equal(3, world.Effects.CountActive);
        world.Frames(2);
        Assert.True(world.NodeOf("waiting[1]").Active && world.NodeOf("waiting[101]").Active);
        // Those in the scene are released by their handles, those on the hero through the hero.
        // The two shown above may run to their end, for which the 40 frames suffice.
        world.Run("""
            for i = 1, 100 do
                waiting[i]:Release()
                ready[1]:RemovePlayOnceEffect(waiting[i + 100])
            end
            """);
        world.Frames(40);
        Assert.Equal(1, world.Effects.LiveCount);
    }

    /// <summary>As the ring where the player has clicked.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    [InlineData(100)]
    public void An_effect_that_hides_is_seen_whole_each_time(int pause)
    {
        world.Load("brief");
        // At speed 5 half a second takes 5 frames, so after 20 the ring has long hidden itself and
        // the clicks start from a finished effect.
        world.Run("ring = play('brief', { PlayMode = 1 }) ring:SetSpeed(5)");
        world.Frames(20);
        world.Run("ring:SetSpeed(1) ring:SetHidden(false)");
        for (var click = 0; click < 3; click++)
        {
            // Each round stops 5 frames before the end. If showing did not set the time back, the
            // ring would vanish early in the next round.
            world.Frames(20);
            world.Run("ring:SetHidden(true)");
            world.Frames(pause);
            world.Run("ring:SetHidden(false)");
        }

        // After the last click it is still there at 20 frames and gone at 30, so it has lasted its
        // full 25 once more.
        world.Frames(20);
        Assert.True(world.NodeOf("ring").Active);
        world.Frames(10);
        Assert.False(world.NodeOf("ring").Active);
    }

    [Theory]
    [InlineData("blast")]
    [InlineData("goal")]
    [InlineData("shockwave")]
    public void Whatever_has_ended_in_an_effect_is_there_again_when_it_is_shown_again(string name)
    {
        world.Load(name);
        world.Run("spawn('hero')");
        world.RunUntil("#ready == 1");
        // One effect stands in the scene and is hidden by its handle, the other hangs on the hero
        // and is hidden along with him.
        world.Run($"effects = {{ play('{name}', {{ PlayMode = 2 }}), add(ready[1], '{name}', 4, {{ Kind = 1 }}) }}");
        world.Frames(3);
        var fresh = CountParts();
        world.Frames(120);
        // Some parts must have ended by now, or showing them again would prove nothing.
        Assert.True(CountParts() < fresh);
        world.Run("effects[1]:SetHidden(true) ready[1]:SetHidden(true)");
        world.Frames(5);
        world.Run("effects[1]:SetHidden(false) ready[1]:SetHidden(false)");
        world.Frames(3);
        Assert.Equal(fresh, CountParts());

        // Counts active nodes only, over both effects together, so a part that has switched itself
        // off lowers the sum.
        int CountParts() => Enumerable.Range(1, 2).Sum(i => world.NodeOf($"effects[{i}]").ComponentsBelow<Transform>(inactive: false).Length);
    }

    [Fact]
    public void An_effect_appears_where_it_should_when_it_arrives()
    {
        // Nothing is loaded beforehand, so all these calls meet placeholders and have to be kept
        // until the effect arrives. The one released in between must never start: the log ends
        // with two entries, not three.
        world.Run("""
            first = play('brief', { PlayMode = 2, Position = Vector3.New(1, 2, 3), OnStart = note 'first' })
            second = play('brief', { PlayMode = 2, OnStart = note 'second' })
            dropped = play('brief', { PlayMode = 2, OnStart = note 'dropped' })
            assert(first:IsPlaceholder() and not first:GetNode().Active)
            second:SetPositionXYZ(4, 5, 6)
            second:SetLayer(7)
            second:SetHidden(true)
            dropped:Release()
            brief = play('brief', { PlayMode = 0 })
            brief:RestartTimer()
            """);
        world.RunUntil("#log == 2");
        // SetPositionXYZ turns the sign of z, so 6 is read back as -6, whereas a position given to
        // play keeps its 3.
        world.Run("""
            local place = first:GetPosition()
            assert(table.concat(log, ',') == 'first,second' and not first:IsPlaceholder())
            assert(first:GetNode().Name == 'brief' and first:GetNode().Active and place.x == 1 and place.z == 3)
            assert(second:GetPosition().z == -6 and second:GetNode().Layer == 7 and not second:GetNode().Active)
            second:SetHidden(false)
            """);
        world.Frames(2);

        // The last one lasts its half second, although somebody asked for its length too early.
        Assert.Equal(3, world.Effects.CountActive);
        Assert.True(world.Get<bool>("second:GetNode().Active"));
    }

    [Fact]
    public void An_effect_that_arrives_late_looks_like_any_other()
    {
        world.Run("spawn('hero')");
        world.RunUntil("#ready == 1");
        // One effect on the head and eleven changes, each made to three effects, give 34. The
        // first call changes placeholders and the second the loaded thing, and both must come to
        // the same look. At scale 4 the hero would show up a scale that is applied twice or not at
        // all.
        world.Run("""
            function some()
                local free = { IgnoreBudget = true }
                local effects = { add(ready[1], 'turned', 1, free, 'bind_head') }
                for _, change in ipairs {
                    function() end,
                    function(effect) effect:SetYaw(30) end,
                    function(effect) effect:RotateY(40) effect:SetYaw(0) end,
                    function(effect) effect:RotateY(40) end,
                    function(effect) effect:SetYaw(10) effect:RotateY(40) end,
                    function(effect) effect:LookAt(Vector3.New(0, 0, 9), true) end,
                    function(effect) effect:LookAt(Vector3.New(3, 2, 1), false) effect:RotateY(40) end,
                    function(effect) effect:SetScale(1) end,
                    function(effect) effect:SetScale(2) effect:SetScale(3) end,
                    function(effect) effect:SetEmission(false) end,
                    function(effect) effect:SetMarkedChildrenActive(true) end,
                } do
                    for _, effect in ipairs { play('turned', free), add(ready[1], 'turned', 0, free), add(ready[1], 'turned', 4, free) } do
                        change(effect)
                        effects[#effects + 1] = effect
                    end
                end
                return effects
            end
            ready[1]:SetScale(4)
            late = some()
            """);
        world.RunUntil("not late[2]:IsPlaceholder()");
        // The template has arrived, so these effects are real when the changes reach them.
        world.Run("soon = some()");
        world.Frames(2);
        // Both lists are built in the same order, so entries with the same index had the same
        // change.
        Assert.Equal(Looks("soon"), Looks("late"));

        string[] Looks(string effects) => [.. Enumerable.Range(1, world.Get<int>($"#{effects}")).Select(i => Look($"{effects}[{i}]"))];

        string Look(string effect)
        {
            var node = world.NodeOf(effect);
            var particles = node.FindComponent<ParticleSystem>()!;
            // Angles and scales are rounded, so that tiny differences from another order of
            // calculation do not count.
            return $"{node.Transform.LocalEulerAngles:F1} {node.Transform.LocalScale:F2} {particles.StartSize} {particles.Emitting} "
                + node.Transform.Find("extra_marked")!.SceneObject.OwnActive;
        }
    }

    [Fact]
    public void The_next_user_finds_an_effect_as_its_author_made_it()
    {
        world.Load("turned");
        world.Run("""
            effect = play('turned', { PlayMode = 2, HideLevel = 2 })
            effect:SetMarkedChildrenActive(true)
            effect:SetEmission(false)
            effect:SetLayer(9)
            effect:SetYaw(10)
            effect:SetSpeed(5)
            """);
        // The node is kept to show below that the next play gets this very one and not a fresh
        // copy, which would be in order anyway.
        var node = world.NodeOf("effect");
        Assert.True(node.Transform.Find("extra_marked")!.SceneObject.OwnActive);
        world.Frames(3);
        world.Run("effect:Release() again = play('turned', { PlayMode = 0, HideLevel = 2 })");
        Assert.Equal(node, world.NodeOf("again"));
        // Layer, angle, scale and the marked child are back at their first values. In the loop
        // brief is not loaded yet, so a layer set on a placeholder must not reach the next user
        // either.
        world.Run("""
            local node = again:GetNode()
            assert(node.Layer == GameDefines.LayerEffect)
            assert(math.abs(node.Transform.EulerAngles.y - 90) < 0.01 and node.Transform.LocalScale.x == 2)
            assert(not node.Transform:Find('extra_marked').SceneObject.OwnActive)
            again:SetScale(3)
            for _, name in ipairs { 'turned', 'brief' } do -- one that is there and one that still loads
                local onPanel = play(name, { PlayMode = 2, HideLevel = 2 })
                onPanel:SetLayer(GameDefines.LayerUI2)
                onPanel:Release()
                assert(play(name, { HideLevel = 2 }):GetNode().Layer == GameDefines.LayerEffect)
            end
            """);
        var particles = Engine.SceneObjectHost.FindComponent<Engine.ParticleSystem>(node)!;
        // Mode 0 switches looping off, emission is on again after the first user stopped it, and
        // the size follows the scale of 3.
        Assert.Equal((false, true, 3f), (particles.Loop, particles.Emitting, particles.StartSize));
        world.Frames(40);
        // The variable still holds its reference, but the engine's comparison treats a destroyed
        // object as null.
        Assert.True(node == null);
    }

    [Fact]
    public void Details_are_left_out_by_level()
    {
        world.Load("turned");
        // Level 0 leaves out glow_high, level 1 also smoke_middle, and level 2 shows everything.
        // The part called middle has to be there at each level. The message names level and part,
        // as one assert serves all nine cases.
        world.Run("""
            for level, seen in pairs { [0] = 'middle/smoke_middle', [1] = 'middle', [2] = 'glow_high middle/smoke_middle' } do
                local root = play('turned', { HideLevel = level }):GetNode().Transform
                for _, part in ipairs { 'glow_high', 'middle', 'middle/smoke_middle' } do
                    assert(root:Find(part).SceneObject.OwnActive == (part == 'middle' or seen:find(part) ~= nil), level .. part)
                end
            end
            """);
        Assert.Equal(3, world.Effects.LiveCount);
    }

    [Fact]
    public void Functions_of_scripts_may_play_release_and_fail()
    {
        // The error is announced beforehand, since these scripts raise it on purpose.
        EngineEar.Expect("broken");
        var errors = new List<string?>();
        ClientLog.ErrorReporter = (_, text) => errors.Add(text);
        world.Load("brief");
        // Three kinds of trouble run side by side: again releases its effect and plays the next
        // from the callback, one effect fails in each of its three functions, and chain starts
        // itself anew whenever it ends.
        world.Run("""
            count = 0
            function again(effect)
                count = count + 1
                effect:Release()
                play('brief', { PlayMode = 2, SuccessCallBack = again })
            end
            play('brief', { PlayMode = 2, SuccessCallBack = again })
            play('brief', { PlayMode = 0, OnStart = function() error 'broken' end, SuccessCallBack = function() error 'broken' end,
                OnRelease = function() log[1] = 'over' error 'broken' end })
            chain = function() play('brief', { PlayMode = 0, OnRelease = chain }) log[2] = 'more' end
            play('brief', { PlayMode = 0, OnRelease = chain })
            """);
        world.Frames(40);
        // One callback runs in each frame, so 40 frames give 40. Called from within play itself,
        // again would never come to an end.
        Assert.Equal(40, world.Get<int>("count"));
        Assert.Equal("over,more", world.Get<string>("table.concat(log, ',')"));
        // One handle belongs to again and one to chain. The effect with the failing functions has
        // ended as usual.
        Assert.Equal(2, world.Effects.SceneEffects.Count);
        // One error each for the start, the success and the release: a failure in one function
        // does not keep the others from being called.
        Assert.Equal(3, errors.Count(static text => text!.Contains("broken")));
    }

    [Fact]
    public void One_function_for_two_effects_is_called_for_the_first()
    {
        world.Load("brief");
        // All three plays get the same params, yet start is logged once. Releasing the first
        // effect at once must not pass its function on to the second.
        world.Run("""
            local params = SceneEffectParams.New()
            params.mEffectName, params.mOnStart = 'brief', note 'start'
            for i = 1, 3 do
                local effect = SceneEffect.New()
                effect:Play(params)
                if i == 1 then effect:ReleaseAll() end
            end
            """);
        world.Frames(40);
        Assert.Equal("start", world.Get<string>("table.concat(log, ',')"));
    }
}
