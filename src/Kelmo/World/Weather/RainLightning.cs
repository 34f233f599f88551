using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Strikes at even intervals: the picture flashes, and a bolt stands in the sky before the main camera.</summary>
sealed class RainLightning
{
    /// <summary>Of bolts, side by side in the texture.</summary>
    const int Pictures = 4;

    /// <summary>Metres in front of the camera and above its middle.</summary>
    const float Distance = 12.8f, Height = 6.5f;

    MeshRenderer? bolt;
    float timer;

    public bool Enabled { get; set; }

    public float Interval { get; set; } = 20;

    public float Strength { get; set; } = 2;

    public float Duration { get; set; } = 1;

    public void Build(WWWLoader bundle, Transform mainCamera)
    {
        var sky = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        sky.Name = RainLightScreenEffect.BoltName;
        sky.Transform.SetParent(mainCamera, false);
        (bolt, timer) = (sky.FindComponent<MeshRenderer>()!, 0);
        bolt.Enabled = false;
        bolt.Material = WeatherPieces.MakeMaterial(bundle, "bolts", "RainLightning");
        bolt.Material.MainTextureScale = new Vector2(1f / Pictures, 1);
    }

    /// <returns>True at a strike.</returns>
    public bool Step()
    {
        if (!Enabled || bolt == null || !CameraEffectControl.Current.HasMainCamera())
            return false;
        timer += GameClock.FrameTime;
        if (timer < Interval)
            return false;
        timer = 0;
        var place = bolt.Transform;
        place.LocalPosition = new Vector3(Between(-10, 10), Height, Distance);
        place.LocalEulerAngles = new Vector3(0, 0, Between(-30, -20));
        place.LocalScale = new Vector3(Between(5, 6), Between(9, 13), 1);
        CameraEffectControl.Current.SetRainLight(Duration, Strength, Pictures);
        return true;
    }

    /// <summary>Also ends a flash that would last longer than the rain.</summary>
    public void Clear()
    {
        if (bolt.OrNull()?.Transform.Parent.OrNull()?.FindComponent<RainLightScreenEffect>() is { } flash)
            flash.Enabled = false;
        EngineObject.DestroyNow(bolt.OrNull()?.SceneObject);
        bolt = null;
    }

    static float Between(float least, float most) => float.Lerp(least, most, Random.Shared.NextSingle());
}
