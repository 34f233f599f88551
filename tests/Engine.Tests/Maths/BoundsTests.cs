/*
 * Checks ray hits and the box around a turned box, with cases that can be worked out on paper.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public class BoundsTests
{
    [Fact]
    public void Rays_hit_from_outside_and_inside()
    {
        var box = new Bounds(new Vector3(5, 0, 0), new Vector3(2, 2, 2));
        // The direction has length 3, yet the distance is in world units: the near face lies at x
        // = 4.
        Assert.True(box.RayCast(new Ray(Vector3.Zero, new Vector3(3, 0, 0)), out var distance));
        Assert.Equal(4, distance);
        Assert.True(box.RayCast(new Ray(box.Centre, Vector3.UnitY), out distance));
        Assert.Equal(0, distance);
        Assert.False(box.RayCast(new Ray(Vector3.Zero, -Vector3.UnitX), out _));
        Assert.False(box.RayCast(new Ray(new Vector3(0, 1.1f, 0), Vector3.UnitX), out _));
    }

    [Fact]
    public void Turned_boxes_grow()
    {
        var turned = new Bounds(Vector3.UnitX, new Vector3(2, 2, 2))
            .Transformed(Matrix4x4.Rotate(Maths.FromEuler(new Vector3(0, 45, 0))));
        // At 45 degrees the half width is cos 45° + sin 45° = √2, while the height along the
        // turning axis stays 1.
        Assert.Equal(MathF.Sqrt(2), turned.Extents.X, 4);
        Assert.Equal(1, turned.Extents.Y, 4);
        Assert.Equal(-MathF.Sqrt(0.5f), turned.Centre.Z, 4);
    }
}
