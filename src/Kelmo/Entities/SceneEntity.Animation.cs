using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// Clips by name. Fades count in lengths of the clip that plays, times in lengths of the clip that is meant.
public partial class SceneEntity
{
    const float UsualFade = 0.3f;

    EntityAnimator Animations => Use<EntityAnimator>();

    /// <summary>False when it changes nothing: the same loop already runs, or there is no model yet.</summary>
    public bool PlayAnimation(
        string? name, AnimationWrapMode wrapMode, CrossFadeMode fade, float startTime, int layer = 0) =>
        PlayAnimationFade(name, wrapMode, fade, startTime, UsualFade, layer);

    public bool PlayAnimationFade(
        string? name, AnimationWrapMode wrapMode, CrossFadeMode fade, float startTime, float fadeTime, int layer = 0) =>
        Animations.Play(name, startTime, wrapMode, fade, fadeTime, layer);

    /// <summary>From its start, in the mode of the animation before.</summary>
    public void PlayAnimationDirect(string? name) => Animations.PlayDirect(name);

    public void CrossFade(string? name, float fadeTime) => Animations.CrossFade(name, fadeTime);

    public void PauseAnimation() => Animations.Pause();

    public void ResumeAnimation() => Animations.Resume();

    public void SetAnimationSpeed(float speed) => Animations.SetSpeed(speed);

    public bool IsPlayingAnimation(string? name) => Animations.CurrentName.Length > 0 && Animations.CurrentName == name;

    public string GetCurrentAnimationName() => Animations.CurrentName;

    /// <summary>In seconds; 0 for an unknown animation.</summary>
    public float GetAnimationLength(string? name) => Animations.GetClipLength(name);

    public float GetAnimationNormalizedTime() => Animations.NormalizedTime;

    public void SetAnimatorEnabled(bool on) => Animations.SetEnabled(on);

    /// <summary>
    /// The key by which the callback can be removed; null when there is no such animation or no function.
    /// </summary>
    /// <param name="replace">Takes the place of all others that the animation has.</param>
    public string? AddAnimationCallback(
        string? name, LuaFunctionRef? function, AnimCallbackMode mode, AnimCallbackPoint point, bool replace = false)
    {
        if (point is AnimCallbackPoint.AnimStart or AnimCallbackPoint.AnimEnd)
            return AddAnimationCallback(name, function, mode, (float)point, replace);
        function?.Dispose();
        return null;
    }

    public string? AddAnimationCallback(
        string? name, LuaFunctionRef? function, AnimCallbackMode mode, float time, bool replace = false)
    {
        if (string.IsNullOrEmpty(name) || !LuaReference.IsSet(function) || !NeedsModel())
        {
            function?.Dispose();
            return null;
        }

        return Animations.AddCallback(name, time, mode, function!, replace);
    }

    /// <summary>False without a model; a key that is not in use any more does no harm.</summary>
    public bool RemoveAnimationCallback(string? key)
    {
        if (IsModelLoaded)
            Animations.RemoveCallback(key);
        return IsModelLoaded;
    }
}
