using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <content>
/// Rings that run over the picture from a centre, 0 to 1 from the bottom left. A radius step is for one frame, a delay is in
/// seconds. The function at the end is called once, but not for a ring that was switched off.
/// </content>
public partial class CameraEffectControl
{
    const float UsualStartRadius = 0.1f, ShortestRingDelay = 0.01f;

    /// <summary>Starts after its delay, and never without one.</summary>
    public void SetScreenDistortion(
        bool enable, Vector2 centre, float radiusStep, float maxRadius, float waveSize, float delay, LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<ScreenDistortionEffect>(enable) is not { } ring || !enable)
            return;
        ring.Begin(centre, 0, radiusStep, maxRadius, waveSize, onEnd);
        StartLater(ring, delay, ShortestRingDelay);
    }

    public void SetScreenDistortion2Default(
        bool enable, Vector2 centre, float radiusStep, float maxRadius, float wavePeriod, float delay,
        LuaFunctionRef? onEnd) =>
        SetScreenDistortion2Default(
            enable, centre, UsualStartRadius, radiusStep, maxRadius, wavePeriod, delay, downsample: 2, onEnd);

    /// <param name="delay">This ring and the next two start at once.</param>
    /// <param name="downsample">How much coarser the picture becomes meanwhile.</param>
    public void SetScreenDistortion2Default(
        bool enable, Vector2 centre, float startRadius, float radiusStep, float maxRadius, float wavePeriod, float delay,
        float downsample, LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<ScreenDistortionEffect2>(enable) is not { } ring || !enable)
            return;
        ring.Begin(centre, startRadius, radiusStep, maxRadius, MathF.Tau / wavePeriod, onEnd);
        ring.Divisor = downsample;
    }

    public void SetScreenDistortion3Default(
        bool enable, Vector2 centre, float radiusStep, float maxRadius, float wavePeriod, float delay, float strength,
        float thinning, LuaFunctionRef? onEnd) =>
        SetScreenDistortion3Default(
            enable, centre, UsualStartRadius, radiusStep, maxRadius, wavePeriod, delay, strength, thinning, spare: 2, onEnd);

    public void SetScreenDistortion3Default(
        bool enable, Vector2 centre, float startRadius, float radiusStep, float maxRadius, float wavePeriod, float delay,
        float strength, float thinning, float spare, LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<ScreenDistortionEffect3>(enable) is { } ring && enable)
            ring.Begin(
                centre, startRadius, radiusStep, maxRadius, MathF.Tau / wavePeriod, onEnd,
                new Vector4(strength, thinning, 0, 0));
    }

    /// <param name="stillEdge">Of the picture, in hundredths.</param>
    public void SetScreenDistortion4(
        bool enable, Vector2 centre, float startRadius, float radiusStep, float maxRadius, float waveSize, float delay,
        float strength, float thinning, float stillEdge, LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<ScreenDistortionEffect4>(enable) is { } ring && enable)
            ring.Begin(
                centre, startRadius, radiusStep, maxRadius, waveSize, onEnd,
                new Vector4(strength, thinning, stillEdge * 0.01f, 0));
    }
}
