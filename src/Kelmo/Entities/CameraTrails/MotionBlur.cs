using Kelmo.Engine;

namespace Kelmo;

/// <summary>Mixes earlier pictures into that of its camera, while somebody says that something moves.</summary>
public sealed class MotionBlur : CameraTrail
{
    const int Gather = 1, Smear = 2, Trail = 3;
    const int MostRounds = 16;
    const int Grounded = 55;

    static readonly int intensityId = Shader.PropertyId("_Intensity"), spreadId = Shader.PropertyId("_Spread");

    public MotionBlurMode mode = MotionBlurMode.ObjectGhost;

    /// <summary>How much of each picture stays in the next one, from 0 to 1.</summary>
    public float motionBlurAmount = 0.5f;

    /// <summary>Rounds that soften a picture that smears as a whole.</summary>
    public int extraBlurIterations = 2;

    public float extraBlurSpread = 1;

    /// <summary>Of the model's trail.</summary>
    public float intensity = 4;

    /// <summary>How far the trail stays behind when the camera moves: with 55, as far as the ground.</summary>
    public int interval = Grounded;

    IsObjectMovingEvent? isMoving;
    bool isOn;

    public delegate bool IsObjectMovingEvent();

    public void AddMovingListener(IsObjectMovingEvent listener) => isMoving += listener;

    public void RemoveMovingListener(IsObjectMovingEvent listener) => isMoving -= listener;

    protected override void OnStart() => StopOnWeakDevice();

    protected override void OnBeforeRender()
    {
        if (this.FindComponent<Camera>() is not { } camera)
            return;
        Follow(camera);
        isOn = isMoving != null && isMoving();
        if (!isOn || (mode == MotionBlurMode.FullScreen && Hero != null))
            Forget();
        if (isOn && mode == MotionBlurMode.ObjectGhost)
            See(camera, camera.PixelWidth, camera.PixelHeight);
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (!isOn)
        {
            Graphics.Blit(source, destination);
            return;
        }

        var kept = Math.Clamp(motionBlurAmount, 0, 1);
        material.SetFloat(intensityId, intensity);
        material.SetFloat(spreadId, extraBlurSpread);
        if (Hero == null)
            Mix(source, material, Gather, kept, default, Math.Min(extraBlurIterations, MostRounds));
        else
            Mix(Hero, material, Gather, kept, Shift * interval / Grounded);
        Graphics.Blit(source, destination, material, Hero == null ? Smear : Trail);
    }
}
