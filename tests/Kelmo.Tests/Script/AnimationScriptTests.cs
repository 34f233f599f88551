/*
 * Runs Lua scripts against the bound animation classes, with the checks as asserts inside the
 * scripts, so a failed assert surfaces as an error from DoString. Each test gets a fresh Lua state
 * with all bindings registered.
 */
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class AnimationScriptTests : IDisposable
{
    readonly LuaVmState state = new();

    public AnimationScriptTests()
    {
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(state);
    }

    public void Dispose() => state.Dispose();

    /// <summary>
    /// The curve turns the wing from 0 to 90 degrees in 2 seconds, so sampling at 1 gives 45.
    /// Play(1) names no clip and needs the default one, hence it fails until Clip is set. The final
    /// Sample finds the animation at its start and turns the wing back to 0. Arguments that fit no
    /// overload raise a Lua error.
    /// </summary>
    [Fact]
    public void A_script_makes_a_door_clip_and_plays_it() => state.DoString("""
        local curve = Engine.AnimationCurve.Linear(0, 0, 2, 90)
        local clip = Engine.AnimationClip.New()
        clip:SetCurve("wing", Engine.Transform.BoundType(), "LocalEulerAngles.Y", curve)
        clip.WrapMode, clip.IsLegacy = 8, true
        assert(clip.Length == 2 and clip.AverageDuration == 2 and clip.IsLegacy and not clip.IsEmpty)

        local door = Engine.SceneObject.New("door")
        local wing = Engine.SceneObject.New("wing").Transform
        wing:SetParent(door.Transform)
        clip:SampleOn(door, 1)
        assert(math.abs(wing.EulerAngles.y - 45) < 0.01)

        local player = door:AddComponent(Engine.Animation.BoundType())
        player:AddClip(clip, "open")
        assert(player:ClipCount() == 1 and player:GetClip("open") == clip)
        assert(not player:Play(1) and not player.IsPlayingAny)
        player.Clip = player:GetClip("open")
        assert(player:Play(1) and player:Play("open") and player:Play("open", 1))
        assert(player:PlayQueued("open") ~= nil and player.Item["open"] ~= nil)
        player:Sample()
        assert(math.abs(wing.EulerAngles.y) < 0.01)
        assert(not pcall(player.Play, player, true))
        assert(not pcall(player.AddClip, player, clip, "part", 1))
        """);

    /// <summary>
    /// The animator gets no controller, so a parameter that was set still reads false and no clips
    /// are current. An unknown goal reads as zeros, while a speed that is not a number and a
    /// CrossFade without its duration raise errors.
    /// </summary>
    [Fact]
    public void Names_and_their_hashes_reach_the_same_parameters() => state.DoString("""
        local animator = Engine.SceneObject.New("hero"):AddComponent(Engine.Animator.BoundType())
        local hash = Engine.Animator.HashOf("loop")
        assert(hash == Engine.Animator.HashOf("loop") and hash ~= Engine.Animator.HashOf("Loop"))
        animator:SetBool("loop", true)
        animator:SetBool(hash, true)
        assert(animator:GetBool("loop") == false and animator:CurrentState(0) ~= nil)
        local clips, count = animator:CurrentClips(0)
        assert(count == 0 and clips.Length == 0)
        animator:Play("run")
        animator:CrossFade(hash, 0.3, 0, 0.5)
        animator.Speed = 0.5
        assert(animator.Speed == 0.5)
        animator:SetGoalPosition(2, Vector3.New(1, 2, 3))
        assert(animator:GetGoalPosition(2).y == 2 and animator:GetGoalPosition(99).y == 0)
        assert(not pcall(function() animator.Speed = 0 / 0 end))
        assert(not pcall(animator.CrossFade, animator, "run"))
        """);
}
