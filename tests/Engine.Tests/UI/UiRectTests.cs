/*
 * Checks how a rectangle's anchors, pivot, offsets and size lead to its place, and how these
 * values follow when one of them, the parent or the transform itself changes. UiWorld first builds
 * the canvas; the constructor then puts a 400 x 200 parent and a 100 x 50 child below it for each
 * case. Expected numbers are in the parent's space with y upwards, except those from Placed, which
 * count down from the upper left corner.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class UiRectTests : UiWorld
{
    readonly UiRect parent;
    readonly UiRect child;

    public UiRectTests()
    {
        parent = Below(Root, "parent", 400, 200);
        child = Below(parent, "child", 100, 50);
    }

    [Fact]
    public void Anchors_and_pivot_move_the_rectangle_and_keep_its_numbers()
    {
        child.AnchoredPosition = new Vector2(10, 20);
        child.AnchorMin = Vector2.Zero;
        child.AnchorMax = new Vector2(0.5f, 1);
        // The size is the anchor span plus SizeDelta: 0.5 * 400 + 100 = 300 and 1 * 200 + 50 =
        // 250.
        Assert.Equal(new Vector2(300, 250), child.Rect.Size);
        Assert.Equal(new Vector3(-90, 20, 0), child.LocalPosition);

        child.Pivot = new Vector2(1, 0);
        Assert.Equal(new Vector2(10, 20), child.AnchoredPosition);
        Assert.Equal(new Rect(-300, 0, 300, 250), child.Rect);
        // AnchoredPosition counts from the point that the pivot picks between the anchors. With
        // pivot (1, 0) this is (0, -100), so adding (10, 20) gives (10, -80).
        Assert.Equal(new Vector3(10, -80, 0), child.LocalPosition);
        Assert.Equal(new Vector2(-90, 20), child.OffsetMin);
        Assert.Equal(new Vector2(10, 70), child.OffsetMax);
    }

    [Fact]
    public void One_offset_leaves_the_other()
    {
        child.AnchorMin = Vector2.Zero;
        child.AnchorMax = Vector2.One;
        // A pivot off the middle shows whether setting one offset adjusts size and position
        // together; otherwise the other offset would move.
        child.Pivot = new Vector2(0.25f, 0.75f);
        child.OffsetMin = new Vector2(10, 20);
        child.OffsetMax = new Vector2(-30, -40);
        Assert.Equal(new Vector2(10, 20), child.OffsetMin);
        Assert.Equal(new Vector2(-30, -40), child.OffsetMax);
        Assert.Equal((10, 40, 360, 140), Placed(child));
    }

    [Theory]
    [InlineData(UiEdge.Left, 15, 75, 60, 50)]
    [InlineData(UiEdge.Right, 325, 75, 60, 50)]
    [InlineData(UiEdge.Top, 150, 15, 100, 60)]
    [InlineData(UiEdge.Bottom, 150, 125, 100, 60)]
    public void An_inset_counts_from_its_edge(UiEdge edge, float x, float y, float width, float height)
    {
        child.Pivot = new Vector2(0.1f, 0.9f);
        child.AnchoredPosition = new Vector2(-40, 20);
        child.SetInset(edge, 15, 60);
        // An inset changes one axis only. For Right, x is 400 - 15 - 60 = 325, while y stays at
        // 75: the pivot is 20 above the middle and the top edge 5 above it.
        Assert.Equal((x, y, width, height), Placed(child));
    }

    [Fact]
    public void Place_and_distance_follow_each_other_and_the_parent()
    {
        child.AnchorMin = child.AnchorMax = Vector2.One;
        child.LocalPosition = new Vector3(0, 0, 5);
        // Both anchors are at the parent's upper right corner (200, 100), so the middle is (-200,
        // -100) away from it.
        Assert.Equal(new Vector2(-200, -100), child.AnchoredPosition);
        child.AnchoredPosition3D = new Vector3(-10, -10, 7);
        Assert.Equal(new Vector3(190, 90, 7), child.LocalPosition);

        parent.SetSize(UiAxis.Horizontal, 600);
        // The wider parent moves its right edge from 200 to 300, and the child keeps its distance
        // of -10.
        Assert.Equal(new Vector3(290, 90, 7), child.LocalPosition);
        var corners = child.WorldCorners();
        // The canvas has its middle at (640, 360). Corner 0 is the lower left one and corner 2 the
        // upper right one.
        Assert.Equal(new Vector3(640 + 240, 360 + 65, 7), corners[0]);
        Assert.Equal(new Vector3(640 + 340, 360 + 115, 7), corners[2]);
        Assert.Throws<ArgumentException>(() => child.WorldCorners(new Vector3[3]));
    }

    [Fact]
    public void A_rectangle_added_later_takes_over_the_place_of_the_plain_transform()
    {
        var target = new SceneObject("late");
        var held = target.Transform;
        var inner = new SceneObject("inner");
        inner.Transform.SetParent(held);
        held.SetParent(parent, false);
        held.LocalPosition = new Vector3(30, 40, 0);

        var rect = (UiRect)target.AddComponent(typeof(UiRect));
        Assert.Same(rect, target.Transform);
        Assert.Same(rect, inner.Transform.Parent);
        Assert.Same(rect, target.AddComponent(typeof(UiRect)));
        Assert.Equal(new Vector2(30, 40), rect.AnchoredPosition);
        // The old reference must stay usable: what is written through it reaches the rectangle
        // that replaced it.
        held.LocalPosition = new Vector3(1, 2, 0);
        Assert.Equal(new Vector2(1, 2), rect.AnchoredPosition);
        Assert.Throws<InvalidOperationException>(() => new UiRect().LocalPosition);
    }

    [Fact]
    public void Another_parent_keeps_the_distance_from_the_anchors()
    {
        child.AnchorMin = child.AnchorMax = Vector2.Zero;
        child.AnchoredPosition = new Vector2(10, 10);
        var other = Below(Root, "other", 1000, 1000);
        child.SetParent(other, false);
        Assert.Equal(new Vector2(10, 10), child.AnchoredPosition);
        // The anchor is the new parent's lower left corner (-500, -500), and the distance of 10 is
        // kept.
        Assert.Equal(new Vector3(-490, -490, 0), child.LocalPosition);
    }

    /// <summary>As of a bar whose script divides by a maximum that is not known yet.</summary>
    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.NegativeInfinity)]
    public void A_rectangle_forgets_what_was_no_number(float odd)
    {
        // Each setter gets the odd number once. Later values do not overwrite the pivot, so an odd
        // number kept there would still show in Placed.
        var wrong = new Vector2(odd, 0);
        child.OffsetMax = child.OffsetMin = child.SizeDelta = child.AnchoredPosition = wrong;
        child.AnchorMin = child.AnchorMax = child.Pivot = wrong;
        child.SetSize(UiAxis.Vertical, odd);
        child.SetInset(UiEdge.Left, 0, odd);
        (child.AnchorMin, child.AnchorMax) = (Vector2.Zero, Vector2.One);
        (child.OffsetMin, child.OffsetMax) = (new Vector2(10), new Vector2(-10));
        Assert.Equal((10, 10, parent.Rect.Width - 20, parent.Rect.Height - 20), Placed(child));
    }
}
