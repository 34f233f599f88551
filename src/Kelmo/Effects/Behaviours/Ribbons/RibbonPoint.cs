using System.Numerics;

namespace Kelmo;

/// <summary>Where the two ends of a line have been at some time.</summary>
readonly record struct RibbonPoint(float Time, Vector3 Base, Vector3 Tip)
{
    /// <summary>The line was not there between this time and the next one.</summary>
    public bool IsLast { get; init; }

    public static RibbonPoint Between(in RibbonPoint a, in RibbonPoint b, float part) =>
        new(float.Lerp(a.Time, b.Time, part), Vector3.Lerp(a.Base, b.Base, part), Vector3.Lerp(a.Tip, b.Tip, part));

    /// <summary>Between the second and the third, on a curve through all four.</summary>
    public static RibbonPoint Between(in RibbonPoint a, in RibbonPoint b, in RibbonPoint c, in RibbonPoint d, float part) => new(
        float.Lerp(b.Time, c.Time, part), Curve(a.Base, b.Base, c.Base, d.Base, part), Curve(a.Tip, b.Tip, c.Tip, d.Tip, part));

    static Vector3 Curve(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) => 0.5f
        * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
}
