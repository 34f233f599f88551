using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Lays a trail of the player's own model over the picture, for cameras that look straight down. It runs for one entity.
/// </summary>
public sealed class MotionGhost : CameraTrail
{
    const int Gather = 0, Trail = 1;
    const int Width = 1024, Height = 512;

    static readonly Quaternion down = Maths.FromEuler(new Vector3(90, 0, 0));
    static readonly int freshId = Shader.PropertyId("_Fresh");

    /// <summary>How much of the trail is left after each frame.</summary>
    public float mFalloffFactor = 0.97f;

    public Colour mGhostColor = Colour.White;

    /// <summary>Seconds for which the trail stays after its end.</summary>
    public float mLingerTime = 2;

    public float mSampleIntervalTime = 0.15f;

    SceneEntity? target;
    float wait;
    bool isRunning;
    bool isFresh;

    public void Setup(SceneEntity owner, Colour colour, float sampleInterval, float falloff, float linger) =>
        (target, mGhostColor, mSampleIntervalTime, mFalloffFactor, mLingerTime) =
            (owner, colour, sampleInterval, falloff, linger);

    public void Begin()
    {
        (isRunning, wait) = (target != null, 0);
        Enabled = isRunning;
        StopOnWeakDevice();
    }

    /// <summary>The trail fades.</summary>
    public void Stop() => (isRunning, wait) = (false, mLingerTime);

    public void Kill()
    {
        Enabled = false;
        target = null;
    }

    /// <summary>It waits for <see cref="Begin"/>.</summary>
    protected override void OnCreated() => Enabled = false;

    protected override void OnBeforeRender()
    {
        if (this.FindComponent<Camera>() is not { } camera)
            return;
        wait -= GameClock.FrameTime;
        isFresh = isRunning && !(wait > 0);
        if (!isRunning && !(wait > 0))
        {
            Kill();
            return;
        }

        Follow(camera);
        if (!isFresh)
            return;
        wait = mSampleIntervalTime;
        See(camera, Width, Height, down);
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (Hero == null)
        {
            Graphics.Blit(source, destination);
            return;
        }

        material.SetFloat(freshId, isFresh ? 1 : 0);
        Mix(Hero, material, Gather, mFalloffFactor, Shift);
        material.SetColour(ShaderRegistry.ColorId, mGhostColor);
        Graphics.Blit(source, destination, material, Trail);
    }
}
