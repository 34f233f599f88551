using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Walks round in a circle, or stands and talks with its hands.</summary>
public sealed class Villager : ScriptComponent
{
    const float StepsPerMetre = 0.9f;

    public Transform[] Bones { get; set; } = [];

    public Vector3 Centre { get; set; }

    /// <summary>0 stands still at the centre.</summary>
    public float Radius { get; set; }

    /// <summary>Metres a second; below 0 walks the other way round.</summary>
    public float Speed { get; set; }

    /// <summary>Degrees of the place on the circle, or of where a standing one looks.</summary>
    public float Start { get; set; }

    protected override void OnFrame()
    {
        var time = GameClock.Time;
        if (Radius > 0)
            Walk(time);
        else
            Talk(time);
    }

    void Walk(float time)
    {
        var way = Speed * time;
        var angle = Start + way / Radius * Maths.RadiansToDegrees;
        var (sine, cosine) = MathF.SinCos(angle * Maths.DegreesToRadians);
        Transform.Position = Centre + new Vector3(sine, 0, cosine) * Radius;
        Transform.EulerAngles = new Vector3(0, angle + (Speed > 0 ? 90 : -90), 0);

        var swing = MathF.Sin(way * StepsPerMetre * MathF.Tau) * 24;
        Turn(Figure.Bone.LeftFoot, swing, 0);
        Turn(Figure.Bone.RightFoot, -swing, 0);
        Turn(Figure.Bone.LeftArm, -swing, -4);
        Turn(Figure.Bone.RightArm, swing, 4);
        Turn(Figure.Bone.Chest, 3, swing / 12);
        Transform.Position += new Vector3(0, MathF.Abs(swing) * 0.001f, 0);
    }

    void Talk(float time)
    {
        Transform.Position = Centre;
        Transform.EulerAngles = new Vector3(0, Start, 0);
        var phase = time * 1.7f + Start;
        Turn(Figure.Bone.RightArm, -50 + MathF.Sin(phase) * 25, 8);
        Turn(Figure.Bone.LeftArm, -12 + MathF.Sin(phase * 0.6f) * 8, -5);
        Turn(Figure.Bone.Head, MathF.Sin(phase * 0.8f) * 5, MathF.Sin(phase * 0.3f) * 4);
    }

    void Turn(Figure.Bone bone, float forward, float sideways) =>
        Bones[(int)bone].LocalEulerAngles = new Vector3(forward, 0, sideways);
}
