/*
 * Swings its object along an arc of radius 17 on the -z side while it keeps looking at one point
 * near the square's middle.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Sways slowly before the square.</summary>
public sealed class Stroll : ScriptComponent
{
    protected override void OnFrame()
    {
        // The angle stays within 0.55 radians, about 31 degrees, to either side, and one full
        // swing takes about 52 seconds.
        var (sine, cosine) = MathF.SinCos(MathF.Sin(GameClock.Time * 0.12f) * 0.55f);
        Transform.Position = new Vector3(-sine * 17, 4.6f, -cosine * 17);
        Transform.LookAt(new Vector3(0, 1.7f, 2));
    }
}
