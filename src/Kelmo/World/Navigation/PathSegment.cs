using System.Numerics;

namespace Kelmo;

/// <summary>One step of a route, in cells. Scripts read it, and may change their copy.</summary>
public sealed class PathSegment
{
    public Vector2 startPos;
    public Vector2 endPos;
    public PathSegmentType segmentType;

    /// <summary>The region that a jump crosses; 0 for walking.</summary>
    public int regionIndex;

    public PathSegment()
    {
    }

    internal PathSegment(Vector2 start, Vector2 end, PathSegmentType type = PathSegmentType.MOVE, int region = 0) =>
        (startPos, endPos, segmentType, regionIndex) = (start, end, type, region);

    internal float Length => Vector2.Distance(startPos, endPos);

    public string SegmentToString() => ToString();

    public override string ToString() => $"{startPos.X} {startPos.Y} {endPos.X} {endPos.Y} {segmentType}";

    internal PathSegment Copy() => (PathSegment)MemberwiseClone();
}
