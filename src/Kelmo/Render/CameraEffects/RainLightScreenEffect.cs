using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>One flash of lightning: everything grows brighter along a curve while a bolt flickers in the sky.</summary>
public sealed class RainLightScreenEffect : ImageEffectBase
{
    /// <summary>A mesh below the camera that shows the bolt. Each rain brings another one.</summary>
    internal const string BoltName = "Lightning";

    static readonly int Glow = Shader.PropertyId("_Glow");

    /// <summary>When, from 0 to 1, and how bright.</summary>
    static readonly Vector2[] ShortCurve = [new(0, 0), new(0.2f, 0.8f), new(0.45f, 0.3f), new(0.65f, 1), new(1, 0)];

    static readonly Vector2[] LongCurve =
        [new(0, 0), new(0.1f, 0.7f), new(0.2f, 0.3f), new(0.5f, 1), new(0.6f, 0.5f), new(0.75f, 0.75f), new(1, 0)];

    Vector2[] curve = ShortCurve;
    MeshRenderer? bolt;
    int key;
    int pictures;
    float duration;
    float elapsed;
    float strength;
    bool wasBoltShown;

    /// <summary>Of the picture; 1 when there is no flash.</summary>
    internal float Brightness { get; private set; } = 1;

    /// <param name="duration">Seconds; a flash along the shorter curve takes two thirds.</param>
    /// <param name="pictures">Of bolts, side by side in the texture.</param>
    public void Flash(float duration, float strength, int pictures, bool isLong)
    {
        Enabled = true;
        (curve, this.duration) = isLong ? (LongCurve, duration) : (ShortCurve, duration * 2 / 3);
        (this.strength, this.pictures) = (strength, pictures);
        (elapsed, key, wasBoltShown, Brightness) = (0, 0, false, 1);
        bolt = Transform.Find(BoltName).OrNull()?.FindComponent<MeshRenderer>();
    }

    protected override void OnStart() => StopOnWeakDevice();

    protected override void OnFrame()
    {
        elapsed += GameClock.FrameTime;
        if (!(elapsed < duration))
        {
            Enabled = false;
            return;
        }

        var time = elapsed / duration;
        if (curve[key + 1].X <= time)
            key++;
        var (from, to) = (curve[key], curve[key + 1]);
        var part = Math.Clamp((time - from.X) / (to.X - from.X), 0, 1);
        Brightness = 1 + strength * float.Lerp(from.Y, to.Y, part);
        ShowBolt(from.Y > to.Y);
        if (time <= 0.2f || wasBoltShown)
            return;
        ShowBolt(true);
        wasBoltShown = true;
    }

    protected override void OnDisabled()
    {
        ShowBolt(false);
        Brightness = 1;
        base.OnDisabled();
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetFloat(ShaderRegistry.BrightnessId, Brightness);
        material.SetFloat(Glow, (Brightness - 1) * 0.1f);
        Graphics.Blit(source, destination, material, 0);
    }

    void ShowBolt(bool isShown)
    {
        if (bolt == null || bolt.Enabled == isShown)
            return;
        bolt.Enabled = isShown;
        if (isShown && bolt.Material is { } material && pictures > 0)
            material.MainTextureOffset = new Vector2(Random.Shared.Next(Math.Max(pictures - 1, 1)) / (float)pictures, 0);
    }
}
