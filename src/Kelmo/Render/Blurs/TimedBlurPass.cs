using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// A <see cref="RadialBlur"/> that holds for a while, fades a little with each frame, and then calls a function of the
/// scripts.
/// </summary>
public sealed class TimedBlurPass
{
    const float Fading = 0.02f, Least = 0.009f;

    float distance = 0.26f;
    float strength = RadialBlur.UsualStrength;
    int divisor = 4;
    float startDistance;
    float holdTime;
    float elapsed;
    bool isFading;
    LuaFunctionRef? ended;

    /// <summary>Also in the middle of a blur; one that fades goes on from there.</summary>
    public void SetParams(float sampleDistance, float sampleStrength) =>
        (distance, strength) = (sampleDistance, sampleStrength);

    /// <summary>A blur that fades already does not hold again.</summary>
    internal void Begin(int divisor, float distance, float strength, float holdTime, LuaFunctionRef? onEnd)
    {
        (this.divisor, this.distance, startDistance) = (divisor, distance, distance);
        this.strength = RadialBlur.StrengthFor(strength);
        (this.holdTime, elapsed, ended) = (holdTime, 0, onEnd);
    }

    internal void Stop() => isFading = false;

    /// <summary>Once a frame.</summary>
    internal void Advance(ScreenEffect effect)
    {
        isFading |= !(elapsed <= holdTime);
        if (!isFading)
        {
            elapsed += GameClock.FrameTime;
            return;
        }

        distance -= Fading;
        if (distance >= Least)
            return;
        (elapsed, distance, isFading) = (0, startDistance, false);
        effect.Enabled = false;
        ended.RunOnce();
    }

    internal void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        RadialBlur.Draw(source, destination, material, distance, strength, divisor);
}
