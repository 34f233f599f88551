using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <content>
/// Blurs and waves. The function at the end is called once, but not for what was switched off; what is started again in the
/// middle only calls the newer one.
/// </content>
public partial class ScreenEffectManager
{
    /// <param name="downsample">How much smaller the picture is while it is blurred.</param>
    /// <param name="sampleDistance">How far light is smeared; after the hold time a little less with each frame.</param>
    /// <param name="holdTime">Seconds.</param>
    /// <returns>Always the same one, if there was any before.</returns>
    public static TimedBlurPass? StartTimedBlur(
        bool enable, int downsample, float sampleDistance, float strength, float holdTime, float spare,
        LuaFunctionRef? onEnd)
    {
        if ((enable ? MainPicture.Switch<BlurPass>(true) : MainPicture.SwitchOff<BlurPass>()) is not { } pass)
            return null;
        if (enable)
            pass.Blur.Begin(downsample, sampleDistance, strength, holdTime, onEnd);
        else
            pass.Blur.Stop();
        return pass.Blur;
    }

    /// <summary>A ripple of three seconds.</summary>
    public static ScreenWavePass? StartScreenWavePass(
        bool enable, float distanceFactor, float timeFactor, float totalFactor, float waveWidth, float waveSpeed,
        LuaFunctionRef? onEnd)
    {
        var pass = enable ? MainPicture.Switch<ScreenWavePass>(true) : MainPicture.SwitchOff<ScreenWavePass>();
        if (pass == null || !enable)
            return pass;
        pass.Ripple.Set(distanceFactor, timeFactor, totalFactor, waveWidth, waveSpeed, onEnd);
        pass.Ripple.Restart();
        return pass;
    }

    /// <summary>Until it is switched off, see <see cref="PictureWave"/>.</summary>
    public static void SetScreenWave(bool enable, Vector2 centre, float height, float count, float speed, float reach)
    {
        if (MainPicture.Switch<SteadyWavePass>(enable) is { } pass && enable)
            pass.Wave = new PictureWave(centre, new Vector4(height, count, speed, reach));
    }
}
