using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A box around triangles. Without a count of its own it has two halves: <see cref="First"/> and the one behind it.
/// </summary>
internal struct TriangleNode
{
    public Vector3 Min;
    public int First;
    public Vector3 Max;

    /// <summary>Below 0: the axis along which the box was cut, as -1 - axis.</summary>
    int countOrAxis;

    public int Count
    {
        readonly get => Math.Max(countOrAxis, 0);
        set => countOrAxis = value;
    }

    public int Axis
    {
        readonly get => -1 - countOrAxis;
        set => countOrAxis = -1 - value;
    }
}
