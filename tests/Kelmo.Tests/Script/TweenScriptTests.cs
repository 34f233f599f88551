/*
 * Drives the tween library from Lua through the registered bindings. Tweens are set to manual
 * updates, so time passes just when a script calls ManualUpdate and values can be compared
 * exactly. The tween manager is static, so it is cleared before and after each test, the second
 * time while the Lua state that its callbacks belong to is still open.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class TweenScriptTests : IDisposable
{
    readonly LuaVmState state = new();

    public TweenScriptTests()
    {
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(state);
        TweenManager.Clear(true);
        TweenManager.DefaultUpdate = TweenUpdate.Manual;
    }

    public void Dispose()
    {
        TweenManager.Clear(true);
        state.Dispose();
    }

    [Fact]
    public void Scripts_chain_settings_and_build_sequences()
    {
        // The box is halfway to 4 at 0.5 s, so x is 2; the second loop runs backwards and ends at
        // 0 after 2 s, when OnComplete fires. The sequence takes value from 1 to 3, thus 2 at half
        // time. Plain functions are refused where a getter, setter or ease is wanted and must be
        // wrapped first. The fixed ease of 0.25 scales from 1 towards 2 as 1.25.
        state.DoString("""
            local Tweens = Tweening.Tweens
            local Manager = Tweens.TweenManager
            local box = Engine.SceneObject.New("box").Transform
            log = {}
            local move = box:Move(Vector3.New(4, 0, 0), 1):SetEase(1):SetLoops(2, 1):SetId("move")
            assert(move:OnComplete(function() log[#log + 1] = "done" end) == move)
            Manager.ManualUpdate(0.5, 0.5)
            assert(box.Position.x == 2 and move.IsActive and Manager.IsTweening("move"))
            Manager.ManualUpdate(1.5, 1.5)
            assert(box.Position.x == 0 and not move.IsActive and log[1] == "done")
            assert(Tweens.Tween.SetDelay(nil, 1) == nil)

            local value = 1
            local get = Tweens.Core.GetFloat(function() return value end)
            local set = Tweens.Core.SetFloat(function(next) value = next end)
            assert(not pcall(Manager.To, function() end, function() end, 3, 1))
            Manager.TweenSequence()
                :Append(Manager.To(get, set, 3, 1):SetEase(1))
                :AppendCallback(function() log[#log + 1] = "end" end)
            Manager.ManualUpdate(0.5, 0.5)
            assert(value == 2)
            Manager.ManualUpdate(0.5, 0.5)
            assert(value == 3 and log[2] == "end")

            local slow = box:ScaleTo(2, 1)
            assert(not pcall(slow.SetEase, slow, function() return 1 end))
            slow:SetEase(Tweens.EaseFunction(function(time, duration) return 0.25 end))
            Manager.ManualUpdate(0.5, 0.5)
            assert(box.LocalScale.x == 1.25 and box:Kill() == 1 and box:Kill() == 0)
            """);
    }

    [Fact]
    public void A_script_that_fails_ends_its_tween_only()
    {
        EngineEar.Expect("oops");
        // The failing tween is made before the good one, and both are due in the same update. A
        // count of 1 shows that the error did not stop the update.
        state.DoString("""
            local Manager = Tweening.Tweens.TweenManager
            calls = 0
            bad = Tweening.Tweens.VirtualTween.Value(0, 1, 1, function() error("oops") end)
            good = Tweening.Tweens.VirtualTween.Value(0, 1, 1, function() calls = calls + 1 end)
            Manager.ManualUpdate(0.5, 0.5)
            assert(calls == 1 and not bad.IsActive and good.IsActive)
            """);
    }
}
