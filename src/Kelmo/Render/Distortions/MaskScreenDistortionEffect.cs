/*
 * Begin stores a request, loads its noise texture and readies a mask camera, or switches the
 * effect off when there is no camera or no usable layer. OnFrame then runs one timer through two
 * phases, the delay and the duration. In the second phase Draw renders the mask and distorts the
 * picture with it.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Air that shimmers for a while, where a second camera sees the objects of one layer.</summary>
public sealed class MaskScreenDistortionEffect : CameraEffect
{
    static readonly int Noise = Shader.PropertyId("_Noise");
    static readonly int Mask = Shader.PropertyId("_Mask");
    static readonly int Speed = Shader.PropertyId("_Speed");
    static readonly int Strength = Shader.PropertyId("_Strength");

    MaskedDistortion wish;
    Texture? noise;
    Camera? eye;
    Camera? maskEye;
    float elapsed;
    bool isRunning;

    internal void Begin(in MaskedDistortion wish)
    {
        (this.wish, elapsed, isRunning) = (wish, 0, false);
        noise = string.IsNullOrEmpty(wish.NoiseTexture)
            ? null
            : BundleAssetHelper.LoadTexture(PackageLayout.EffectTexture(wish.NoiseTexture));
        if (noise != null)
            noise.WrapMode = TextureWrapMode.Repeat;
        eye = SceneObject.FindComponent<Camera>();
        if (eye != null && GameDefines.Current.LayerDistortionMask is >= 0 and < Layers.Count and var layer)
            LookAt(layer, eye);
        else
            Enabled = false;
    }

    protected override void OnFrame()
    {
        elapsed += GameClock.FrameTime;
        // With a delay of 0.5 and a duration of 2, the first frame at 0.5 or later starts the
        // effect and sets the timer back to 0, and it ends 2 seconds after that. The negated
        // comparisons also end a phase whose length is NaN.
        if (isRunning && !(elapsed < wish.Duration))
            Enabled = false;
        else if (!isRunning && !(elapsed < wish.Delay))
            (isRunning, elapsed) = (true, 0);
    }

    protected override void OnDestroyed()
    {
        if (maskEye != null)
            EngineObject.DestroyNow(maskEye.SceneObject);
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (!isRunning || maskEye == null || eye == null)
            return;
        var mask = PassChain.Smaller(source, wish.MaskDivisor);
        (maskEye.TargetTexture, maskEye.Aspect, maskEye.FieldOfView) = (mask, eye.Aspect, eye.FieldOfView);
        maskEye.Render();
        // The camera must let go of the mask before the texture is released below.
        maskEye.TargetTexture = null;
        material.SetTexture(Mask, mask);
        material.SetTexture(Noise, noise);
        material.SetFloat(Speed, wish.TimeFactor);
        // Without a noise texture the strength is 0, whatever was asked for.
        material.SetFloat(Strength, noise == null ? 0 : wish.Strength);
        PictureGrid.Draw(source, destination, material, 0, wish.ScreenDivisor);
        RenderTexture.ReleaseTemporary(mask);
    }

    void LookAt(int layer, Camera eye)
    {
        // Made once and reused by later calls of Begin. It stays disabled because Draw renders it
        // by hand.
        if (maskEye == null)
        {
            maskEye = new SceneObject("Distortion mask", typeof(Camera)).FindComponent<Camera>()!;
            maskEye.Enabled = false;
            maskEye.Transform.SetParent(Transform, false);
        }

        // Copying comes first, since it would overwrite the viewport, layer and background set
        // next.
        maskEye.CopySettings(eye);
        (maskEye.ViewportRect, maskEye.CullingMask) = (new Rect(0, 0, 1, 1), 1 << layer);
        (maskEye.ClearMode, maskEye.BackgroundColour) = (ClearMode.Colour, Colour.Clear);
        maskEye.SetReplacementShader(wish.UsesAlpha ? null : ScreenShaders.WhiteShape, "");
    }
}
