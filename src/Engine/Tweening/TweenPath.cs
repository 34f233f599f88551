using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Points that tweens lead objects through. One path may serve many tweens.</summary>
public sealed class TweenPath
{
    /// <param name="resolution">Parts into which each curved stretch is divided to keep the speed even.</param>
    public TweenPath(PathType type, Vector3[] points, int resolution = 10)
    {
        ArgumentNullException.ThrowIfNull(points);
        if (type == PathType.Cubic && points.Length % 3 != 0)
            throw new ArgumentException("A cubic path needs groups of three points: two controls, then the point to reach");
        Type = type;
        Points = [.. points];
        Resolution = Math.Clamp(resolution, 1, 1000);
    }

    internal PathType Type { get; }

    internal Vector3[] Points { get; }

    internal int Resolution { get; }

    /// <summary>Number of points that are reached, without the controls.</summary>
    internal int Stops => Type == PathType.Cubic ? Points.Length / 3 : Points.Length;
}
