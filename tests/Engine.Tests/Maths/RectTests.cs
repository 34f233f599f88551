/*
 * Settles how Rect treats its edges, negative sizes and NaN. The setters are tried on a fresh
 * square of 10 by 10, which Changed creates for each call, so no case sees the change of another.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public class RectTests
{
    [Fact]
    public void Edges_move_and_corners_keep_the_opposite_side()
    {
        // The right edge stays at 10, so the width shrinks to 6. Setting the centre, in contrast,
        // moves the whole rectangle.
        Assert.Equal(new Rect(4, 0, 6, 10), Changed((ref Rect rect) => rect.MinX = 4));
        Assert.Equal(new Rect(0, 0, 4, 5), Changed((ref Rect rect) => rect.MaxCorner = new Vector2(4, 5)));
        Assert.Equal(new Rect(2, 3, 8, 7), Changed((ref Rect rect) => rect.MinCorner = new Vector2(2, 3)));
        Assert.Equal(new Rect(-5, -5, 10, 10), Changed((ref Rect rect) => rect.Centre = Vector2.Zero));
        Assert.Equal(new Rect(0, 0, -3, 10), Changed((ref Rect rect) => rect.Width = -3));
    }

    /// <summary>
    /// The edge at x belongs to the rectangle, the one at x + width does not. A negative width
    /// swaps their sides: from 10 with width -10, point 10 is inside and 0 is not, and only if
    /// inverse is allowed.
    /// </summary>
    [Theory]
    [InlineData(0, 10, 0, false, true)]
    [InlineData(0, 10, 10, false, false)]
    [InlineData(10, -10, 10, true, true)]
    [InlineData(10, -10, 0, true, false)]
    [InlineData(10, -10, 5, false, false)]
    [InlineData(0, float.NaN, 0, true, false)]
    public void Contains_the_first_edge_only(float x, float width, float pointX, bool allowInverse, bool isInside) =>
        Assert.Equal(isInside, new Rect(x, 0, width, 10).Contains(new Vector3(pointX, 5, 0), allowInverse));

    [Fact]
    public void Overlaps_strictly()
    {
        Assert.False(new Rect(0, 0, 10, 10).Overlaps(new Rect(10, 0, 5, 5)));
        Assert.True(new Rect(0, 0, 10, 10).Overlaps(new Rect(9, 9, 5, 5)));
        // A negative size covers -10 to 0 here, but counts only when the caller allows it.
        Assert.False(new Rect(0, 0, -10, -10).Overlaps(new Rect(-5, -5, 2, 2)));
        Assert.True(new Rect(0, 0, -10, -10).Overlaps(new Rect(-5, -5, 2, 2), true));
    }

    [Fact]
    public void Normalized_coordinates_stay_inside()
    {
        var rect = new Rect(0, 0, 10, 10);
        Assert.Equal(new Vector2(10, 0), Rect.NormalizedToPoint(rect, new Vector2(1.5f, -2)));
        Assert.Equal(new Vector2(0.5f, 1), Rect.PointToNormalized(rect, new Vector2(5, 12)));
        // A width of zero gives 0 instead of dividing 2 by 0.
        Assert.Equal(0, Rect.PointToNormalized(new Rect(3, 0, 0, 10), new Vector2(5, 5)).X);
    }

    [Fact]
    public void Only_equals_takes_NaN_for_equal()
    {
        var broken = new Rect(float.NaN, 0, 1, 1);
        Assert.True(broken.Equals(new Rect(float.NaN, 0, 1, 1)));
        Assert.False(Rect.Equal(broken, broken));
    }

    delegate void Change(ref Rect rect);

    /// <summary>
    /// The change gets the local by reference, so that what it sets is in the returned value.
    /// </summary>
    static Rect Changed(Change change)
    {
        var rect = new Rect(0, 0, 10, 10);
        change(ref rect);
        return rect;
    }
}
