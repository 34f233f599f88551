namespace Kelmo.Engine;

/// <summary>A rectangle seen from above: x to the right, z down.</summary>
internal readonly record struct PlanRect(float Left, float Top, float Right, float Bottom)
{
    public float Area => (Right - Left) * (Bottom - Top);

    public bool Covers(in PlanRect other) =>
        Left <= other.Left && Top <= other.Top && Right >= other.Right && Bottom >= other.Bottom;

    public bool Touches(in PlanRect other) =>
        Left < other.Right && other.Left < Right && Top < other.Bottom && other.Top < Bottom;
}
