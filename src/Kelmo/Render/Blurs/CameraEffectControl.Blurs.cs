using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <content>
/// Blurs that start after a delay, never without one, and end by themselves. The function at the end is called once, but not
/// for a blur that was switched off. Times in seconds.
/// </content>
public partial class CameraEffectControl
{
    const float ShortestBlurDelay = 0.0001f;

    /// <param name="downsample">How much smaller the picture is while it is blurred.</param>
    /// <param name="sampleDistance">How far light is smeared; after the hold time a little less with each frame.</param>
    public MotionBlurScreenEffect? SetMotionBlur(
        bool enable, int downsample, float sampleDistance, float sampleStrength, float holdTime, float delay,
        LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<MotionBlurScreenEffect>(enable) is not { } effect)
            return null;
        if (enable)
        {
            effect.Blur.Begin(downsample, sampleDistance, sampleStrength, holdTime, onEnd);
            StartLater(effect, delay, ShortestBlurDelay);
        }
        else
        {
            effect.Blur.Stop();
        }

        return effect;
    }

    /// <summary>On any camera's object, at once.</summary>
    public void SetMotionBlurOn(
        SceneObject target, int downsample, float sampleDistance, float sampleStrength, float holdTime)
    {
        var effect = target.FindOrAdd<MotionBlurScreenEffect>();
        Forget(effect);
        effect.Enabled = true;
        effect.Blur.Begin(downsample, sampleDistance, sampleStrength, holdTime, null);
    }

    public void SetMotionBlurSec(
        bool enable, int downsample, float sampleDistance, float sampleStrength, float fadeIn, float fadeOut, float duration,
        float delay, LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<MotionBlurScreenEffectSec>(enable) is not { } effect || !enable)
            return;
        effect.Begin(downsample, sampleDistance, sampleStrength, fadeIn, fadeOut, duration, onEnd);
        StartLater(effect, delay, ShortestBlurDelay);
    }
}
