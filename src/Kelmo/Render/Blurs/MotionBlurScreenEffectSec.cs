/*
 * Runs a radial blur along a timed curve. Begin stores the settings and resets the clock, OnFrame
 * turns the elapsed time into a part between 0 and 1, and Draw multiplies the distance by it.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>A <see cref="RadialBlur"/> that comes, holds and goes. Times in seconds.</summary>
public sealed class MotionBlurScreenEffectSec : ImageEffectBase
{
    int divisor;
    float distance;
    float strength;
    float fadeIn;
    float fadeOut;
    float duration;
    float elapsed;
    float part;
    LuaFunctionRef? ended;

    private protected override string ShaderFile => RadialBlur.ShaderFile;

    /// <summary>Its strength changes only while it comes and goes: without a fade-in it shows from the fade-out on.</summary>
    internal void Begin(
        int divisor, float distance, float strength, float fadeIn, float fadeOut, float duration, LuaFunctionRef? onEnd)
    {
        (this.divisor, this.distance, this.strength) = (divisor, distance, RadialBlur.StrengthFor(strength));
        (this.fadeIn, this.fadeOut, this.duration, ended) = (fadeIn, fadeOut, duration, onEnd);
        (elapsed, part) = (0, 0);
    }

    protected override void OnStart() => StopOnWeakDevice();

    protected override void OnFrame()
    {
        // Written as a negation so that a duration that is not a number ends the blur, too.
        if (!(elapsed < duration))
        {
            // Comes before the callback, so that one which enables this effect again is not
            // undone.
            Enabled = false;
            ended.RunOnce();
            return;
        }

        // The fade-out is tested first and wins where the two overlap. With duration 2 and fadeOut
        // 0.5, an elapsed time of 1.75 gives 1 - 0.25 / 0.5 = 0.5. Between the fades, part keeps
        // its last value.
        if (fadeOut > 0 && elapsed > duration - fadeOut)
            part = 1 - (elapsed - (duration - fadeOut)) / fadeOut;
        else if (fadeIn > 0 && elapsed <= fadeIn)
            part = elapsed / fadeIn;
        elapsed += GameClock.FrameTime;
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        RadialBlur.Draw(source, destination, material, distance * part, strength, divisor);
}
