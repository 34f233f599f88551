using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;

namespace Kelmo.Engine;

/// <summary>A shape at a place, with which a query asks what is there.</summary>
internal readonly struct Probe<T>(T shape, Vector3 position, Quaternion rotation) where T : ISupportMappable
{
    public readonly T Shape = shape;
    public readonly Vector3 Position = position;
    public readonly Quaternion Rotation = rotation;

    public Bounds Bounds
    {
        get
        {
            ShapeHelper.CalculateBoundingBox(Shape, Rotation, Position, out var box);
            return Bounds.MinMax(box.Min, box.Max);
        }
    }
}
