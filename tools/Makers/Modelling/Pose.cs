using System.Numerics;

namespace Kelmo.Makers;

/// <summary>How far each bone is turned and moved from its rest, in model directions.</summary>
internal sealed class Pose
{
    public Dictionary<string, Vector3> Turns { get; } = [];
    public Dictionary<string, Vector3> Moves { get; } = [];

    public Vector3 this[string bone]
    {
        get => Turns.GetValueOrDefault(bone);
        set => Turns[bone] = value;
    }

    /// <summary>Degrees about z, then x, then y.</summary>
    public static Quaternion Rotation(Vector3 degrees)
    {
        var radians = degrees * (MathF.PI / 180);
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    public static Matrix4x4 Turn(float pitch, float yaw, float roll, Vector3 place, float scale = 1) =>
        Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(Rotation(new Vector3(pitch, yaw,
            roll))) * Matrix4x4.CreateTranslation(place);
}

/// <summary>A movement: a pose for every moment between 0 and its length.</summary>
internal sealed record Clip(string Name, float Seconds, Action<Pose, float> Act)
{
    public const int Rate = 24;

    public Pose At(float seconds)
    {
        var pose = new Pose();
        Act(pose, seconds / Seconds);
        return pose;
    }
}

internal static class Ease
{
    /// <summary>0 at the start, 1 after the end, smooth between.</summary>
    public static float Step(float from, float to, float time)
    {
        var t = float.Clamp((time - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>Up and down again.</summary>
    public static float Bump(float from, float peak, float to, float time) =>
        time < peak ? Step(from, peak, time) : 1 - Step(peak, to, time);

    public static float Wave(float time, float phase = 0) => MathF.Sin((time + phase) * MathF.Tau);
}
