using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Switches the effects of the main camera. They stay beside it when they end, for the next time. Without a main camera
/// nothing happens.
/// </summary>
public partial class CameraEffectControl
{
    readonly List<(CameraEffect Effect, float Left, float Shortest)> waiting = [];
    Camera? camera;
    SceneObject? lastEye;

    internal static CameraEffectControl Current => ClientParts.Of<CameraEffectControl>();

    /// <summary>The main camera of this moment.</summary>
    static SceneObject? Eye => Camera.Main.OrNull()?.SceneObject;

    /// <summary>While a panel covers everything there may be no main camera: the one before still lets effects end.</summary>
    SceneObject? EyeOrLast => Eye.OrNull() ?? lastEye.OrNull();

    public bool HasMainCamera() => Eye != null;

    /// <summary>Stays the same while it lives, also when another camera became the main one.</summary>
    public Camera? MainCamera() => camera = camera.OrNull() ?? Camera.Main;

    public SceneObject? MainCameraObject() => MainCamera().OrNull()?.SceneObject;

    public void RemoveAllEffects()
    {
        if (EyeOrLast is not { } eye)
            return;
        foreach (var effect in eye.Components(typeof(ImageEffectBase)))
            EngineObject.DestroyNow(effect);
        EngineObject.DestroyNow(eye.FindComponent<ScreenDistortionEffect>());
    }

    /// <summary>A pulse that ends by itself.</summary>
    public void SetRedScreen(bool enable) => SwitchNow<RedScreenEffect>(enable);

    public void SetGrayScreen(bool enable) => SwitchNow<GrayScreenEffect>(enable).OrNull()?.Switch(enable);

    /// <summary>Grey comes and goes once.</summary>
    /// <param name="duration">Seconds.</param>
    /// <param name="value">Brightness of the grey picture.</param>
    public void StartGrayFade(float duration, float value) => Eye.OrNull()?.FindOrAdd<GrayScreenEffect>().Fade(duration, value);

    public void SetBlurScreen(bool enable) => SwitchNow<BlurScreenEffect>(enable);

    /// <param name="blurSpread">How far apart samples lie.</param>
    /// <param name="downSample">How often the sides of the picture are halved before.</param>
    public void SetRapidBlur(bool enable, float blurSpread = 1, int downSample = 1, int iterations = 1)
    {
        if (SwitchNow<RapidBlurEffect>(enable) is { } blur && enable)
            (blur.BlurSpreadSize, blur.DownSampleNum, blur.BlurIterations) = (blurSpread, downSample, iterations);
    }

    /// <param name="speed">Part of the light that goes in a second.</param>
    public void SetScreenFadeOut(bool enable, float speed)
    {
        if (SwitchOwn<ScreenFadeOut>(enable) is { } fade && enable)
            fade.Speed = speed;
    }

    /// <summary>On any camera's object.</summary>
    public void SetScreenFadeOut(SceneObject target, bool enable, float speed)
    {
        var fade = target.FindOrAdd<ScreenFadeOut>();
        if (enable)
            fade.Speed = speed;
        fade.Enabled = enable;
    }

    /// <summary>Once a frame: starts those whose delay is over.</summary>
    public void Update()
    {
        lastEye = EyeOrLast;
        for (var i = waiting.Count - 1; i >= 0; i--)
        {
            var (effect, left, shortest) = waiting[i];
            left -= GameClock.FrameTime;
            waiting[i] = (effect, left, shortest);
            if (left >= shortest)
                continue;
            waiting.RemoveAt(i);
            if (effect != null)
                effect.Enabled = true;
        }
    }

    /// <summary>One flash of lightning.</summary>
    /// <param name="frameCount">Pictures of bolts, side by side.</param>
    internal void SetRainLight(float duration, float strength, int frameCount) =>
        Eye.OrNull()?.FindOrAdd<RainLightScreenEffect>()
            .Flash(duration, strength, frameCount, isLong: Random.Shared.NextSingle() > 0.5f);

    /// <param name="shortest">A delay that is not longer never ends.</param>
    void StartLater(CameraEffect effect, float delay, float shortest)
    {
        effect.Enabled = false;
        if (delay > shortest)
            waiting.Add((effect, delay, shortest));
    }

    /// <summary>On the main camera of this moment.</summary>
    T? SwitchNow<T>(bool enable)
        where T : CameraEffect => Switch<T>(enable ? Eye : EyeOrLast, enable);

    /// <summary>On the camera that stays the same.</summary>
    T? SwitchOwn<T>(bool enable)
        where T : CameraEffect
    {
        var effect = HasMainCamera() || !enable ? Switch<T>(MainCameraObject(), enable) : null;
        Forget(effect);
        return effect;
    }

    /// <summary>Whoever starts an effect, or ends it, does so in place of what was to come.</summary>
    void Forget(CameraEffect? effect) => waiting.RemoveAll(wait => wait.Effect == effect);

    /// <summary>Switching on adds the effect when there is none.</summary>
    static T? Switch<T>(SceneObject? eye, bool enable)
        where T : CameraEffect
    {
        var effect = eye == null ? null : enable ? eye.FindOrAdd<T>() : eye.FindComponent<T>();
        if (effect != null)
            effect.Enabled = enable;
        return effect;
    }
}
