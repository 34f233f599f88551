using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <content>Waves over the whole picture, and air that shimmers.</content>
public partial class CameraEffectControl
{
    /// <summary>Five seconds; a call meanwhile changes the ripple and its function, not its end.</summary>
    public void StartScreenWaterWave(
        float distanceFactor, float timeFactor, float totalFactor, float waveWidth, float waveSpeed, LuaFunctionRef? onEnd)
    {
        if (SwitchOwn<ScreenWaterWaveEffect>(true) is { } wave)
            wave.Ripple.Set(distanceFactor, timeFactor, totalFactor, waveWidth, waveSpeed, onEnd);
    }

    public void DisableScreenWaterWave() => SwitchOwn<ScreenWaterWaveEffect>(false);

    /// <summary>Until it is switched off, see <see cref="PictureWave"/>.</summary>
    /// <param name="downsample">How much coarser the picture becomes meanwhile.</param>
    public void SetScreenWave(
        bool enable, float downsample, Vector2 centre, float height, float count, float speed, float reach)
    {
        if (SwitchOwn<ScreenWaveEffect>(enable) is { } wave && enable)
            (wave.Divisor, wave.Wave) = (downsample, new PictureWave(centre, new Vector4(height, count, speed, reach)));
    }

    /// <summary>Three more with each call, side by side over the picture; only the first three are set up.</summary>
    public void AddTwirlEffects()
    {
        if (Eye.OrNull() is not { } eye)
            return;
        for (var i = 0; i < 3; i++)
            eye.AddComponent<TwirlEffect>();
        var twirls = eye.Components(typeof(TwirlEffect));
        for (var i = 0; i < 3; i++)
        {
            var twirl = (TwirlEffect)twirls[i];
            (twirl.center.X, twirl.radius.Y, twirl.factor) = (0.25f * (i + 1), 0.8f, i < 2 ? 0.5f : 0.7f);
        }
    }

    /// <summary>Lets the air shimmer around everything on the layer that <see cref="GameDefines"/> names for it.</summary>
    /// <param name="useAlphaMask">Whether the objects' own alpha counts, not their outline.</param>
    /// <param name="noiseTexture">A texture of the effects.</param>
    public void SetMaskScreenDistortion(
        bool enable, float timeFactor, float strength, float delay, float duration, bool useAlphaMask, string? noiseTexture,
        float maskDownsample, float screenDownsample)
    {
        if (enable)
            StartMaskedDistortion(new MaskedDistortion(
                timeFactor, strength, delay, duration, useAlphaMask, noiseTexture, maskDownsample, screenDownsample));
        else
            SwitchOwn<MaskScreenDistortionEffect>(false);
    }

    internal static void StartMaskedDistortion(in MaskedDistortion distortion)
    {
        if (Current.SwitchOwn<MaskScreenDistortionEffect>(true) is { } air)
            air.Begin(distortion);
    }
}
