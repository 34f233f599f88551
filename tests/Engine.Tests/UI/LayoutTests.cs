/*
 * Builds small trees of rectangles below the root, runs the layout with Canvas.UpdateAll and
 * compares where the children end up. Fill makes the children, and Placed gives the place and size
 * of one within its parent. A change to a group or an element shows in the rectangles after the
 * next update or UiLayout.RebuildNow, so each change is followed by one of these before it is
 * checked. The aspect fitter is the exception and is checked right after its properties are set.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class LayoutTests : UiWorld
{
    [Fact]
    public void A_new_group_stretches_its_children()
    {
        var row = Below(Root, "row", 300, 80, typeof(HorizontalLayoutGroup));
        var children = Fill(row, 3);
        Canvas.UpdateAll();
        Assert.Equal([(0, 0, 100, 80), (100, 0, 100, 80), (200, 0, 100, 80)], children.Select(Placed));

        // Of 300 units, 30 go to the padding and 15 to one gap, which leaves 255, or 127.5 for
        // each of two children. The hidden child takes neither room nor a gap, so the last one
        // starts at 10 + 127.5 + 15 = 152.5.
        Get<HorizontalLayoutGroup>(row).Padding = new RectOffset(10, 20, 5, 15);
        Get<HorizontalLayoutGroup>(row).Spacing = 15;
        children[1].SceneObject.SetActive(false);
        Canvas.UpdateAll();
        Assert.Equal((10, 5, 127.5f, 60), Placed(children[0]));
        Assert.Equal((152.5f, 5, 127.5f, 60), Placed(children[2]));
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, 0, 0)]
    [InlineData(TextAnchor.MiddleCentre, 50, 70)]
    [InlineData(TextAnchor.LowerRight, 100, 140)]
    public void Without_expanding_the_block_is_aligned(TextAnchor anchor, float x, float y)
    {
        var column = Below(Root, "column", 200, 300, typeof(VerticalLayoutGroup));
        var group = Get<VerticalLayoutGroup>(column);
        (group.ForceExpandWidth, group.ForceExpandHeight) = (false, false);
        (group.ControlWidth, group.ControlHeight) = (false, false);
        // Two children of 100 by 80 make a block of 100 by 160 in a column of 200 by 300. The free
        // room is 100 by 140; the middle takes half of it, the lower right all.
        group.ChildAlignment = anchor;
        var children = Fill(column, 2);
        foreach (var child in children)
            child.SizeDelta = new Vector2(100, 80);
        Canvas.UpdateAll();
        Assert.Equal((x, y, 100, 80), Placed(children[0]));
        Assert.Equal((x, y + 80, 100, 80), Placed(children[1]));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void New_rows_are_laid_out_where_their_list_has_gone_in_the_same_frame(bool isMoved)
    {
        var outer = Below(Root, "outer", 300, 300, typeof(VerticalLayoutGroup));
        var list = Below(outer, "list", 300, 100, typeof(VerticalLayoutGroup));
        Canvas.UpdateAll();
        // The new rows ask for a layout while the outer group still stands above their list. Then
        // the list leaves it or the group is switched off, before an update has run, and the
        // request must still reach the list.
        var rows = Fill(list, 2);
        if (isMoved)
            list.SetParent(Root.Transform, false);
        else
            Get<VerticalLayoutGroup>(outer).Enabled = false;
        Canvas.UpdateAll();
        // Two stretched rows share the height, so the second starts at half of it.
        Assert.Equal((0, list.Rect.Height / 2), (Placed(rows[0]).Y, Placed(rows[1]).Y));
    }

    [Fact]
    public void Room_goes_from_smallest_to_preferred_and_the_rest_by_shares()
    {
        var row = Below(Root, "row", 300, 80, typeof(HorizontalLayoutGroup));
        Get<HorizontalLayoutGroup>(row).ForceExpandWidth = false;
        var children = Fill(row, 2, typeof(LayoutElement));
        var first = Get<LayoutElement>(children[0]);
        var second = Get<LayoutElement>(children[1]);
        (first.MinWidth, first.PreferredWidth) = (100, 300);
        (second.MinWidth, second.PreferredWidth) = (50, 150);
        Canvas.UpdateAll();
        Assert.Equal(200, children[0].Rect.Width, 0.01f);
        Assert.Equal(100, children[1].Rect.Width, 0.01f);

        // The preferred widths take 450 of 850. The remaining 400 are shared 1 to 3, so 100 and
        // 300 are added.
        row.SetSize(UiAxis.Horizontal, 850);
        (first.FlexibleWidth, second.FlexibleWidth) = (1, 3);
        Canvas.UpdateAll();
        Assert.Equal(400, children[0].Rect.Width, 0.01f);
        Assert.Equal(450, children[1].Rect.Width, 0.01f);
        // An ignored child drops out of the reckoning, and the other one's share becomes the whole
        // row.
        first.IgnoreLayout = true;
        Canvas.UpdateAll();
        Assert.Equal((0, 0, 850, 80), Placed(children[1]));
    }

    [Theory]
    [InlineData(GridCorner.UpperLeft, UiAxis.Horizontal, "0,0 60,0 120,0 0,40")]
    [InlineData(GridCorner.UpperLeft, UiAxis.Vertical, "0,0 0,40 60,0 60,40")]
    [InlineData(GridCorner.LowerRight, UiAxis.Horizontal, "120,40 60,40 0,40 120,0")]
    public void A_grid_fills_from_its_corner(GridCorner corner, UiAxis axis, string places)
    {
        // Three cells of 50 with gaps of 10 need 170 of 180 units and two rows of 30 need 70 of
        // 80, so the grid has three columns and two rows. The start axis says which is filled
        // first.
        var box = Below(Root, "grid", 180, 80, typeof(GridLayoutGroup));
        var grid = Get<GridLayoutGroup>(box);
        (grid.CellSize, grid.Spacing) = (new Vector2(50, 30), new Vector2(10, 10));
        (grid.StartCorner, grid.StartAxis) = (corner, axis);
        // Values below 1 are raised to 1.
        grid.ConstraintCount = -4;
        Assert.Equal(1, grid.ConstraintCount);
        var children = Fill(box, 4);
        Canvas.UpdateAll();
        Assert.Equal(places, Places());
        // Laying out again without a change must leave each cell where it is.
        grid.SetLayoutHorizontal();
        Assert.Equal(places, Places());

        string Places() => string.Join(" ", children.Select(child => $"{Placed(child).X},{Placed(child).Y}"));
    }

    [Fact]
    public void A_list_of_rows_grows_with_its_content_in_one_update()
    {
        var list = Below(Root, "list", 200, 10, typeof(VerticalLayoutGroup), typeof(ContentSizeFitter));
        // The fitter takes its height from the group on the same object, which needs the heights
        // of the rows, which need those of the cells. All of this has to come up the tree before
        // places are given out: 3 rows of 25 make 75.
        Get<ContentSizeFitter>(list).VerticalFit = FitMode.Preferred;
        foreach (var row in Fill(list, 3, typeof(HorizontalLayoutGroup)))
            foreach (var cell in Fill(row, 2, typeof(LayoutElement)))
                Get<LayoutElement>(cell).PreferredHeight = 25;
        Canvas.UpdateAll();
        Assert.Equal(75, list.Rect.Height);
        Assert.Equal((0, 50, 200, 25), Placed(list.Node.Children[2].Rect!));

        var system = Runtime.Current.Canvases;
        // With nothing changed, no request may be left after an update; otherwise the list would
        // be laid out in each frame.
        Canvas.UpdateAll();
        Assert.Empty(system.Layouts);
        // Taking a row away asks for a layout at once. RebuildNow carries it out without a canvas
        // update, and two rows of 25 remain.
        EngineObject.DestroyNow(list.GetChild(0).SceneObject);
        Assert.NotEmpty(system.Layouts);
        UiLayout.RebuildNow(list);
        Assert.Equal(50, list.Rect.Height);
    }

    [Fact]
    public void A_fitter_in_a_group_that_takes_sizes_as_they_are_is_placed_by_its_new_size()
    {
        var column = Below(Root, "column", 200, 300, typeof(VerticalLayoutGroup));
        var group = Get<VerticalLayoutGroup>(column);
        (group.ControlHeight, group.ForceExpandHeight) = (false, false);
        var first = Below(column, "first", typeof(LayoutElement), typeof(ContentSizeFitter));
        var second = Below(column, "second", 10, 10);
        Get<LayoutElement>(first).PreferredHeight = 130;
        Get<ContentSizeFitter>(first).VerticalFit = FitMode.Preferred;
        Canvas.UpdateAll();
        Assert.Equal((0, 130, 200, 10), Placed(second));
    }

    [Theory]
    [InlineData(AspectMode.WidthControlsHeight, 100, 50)]
    [InlineData(AspectMode.HeightControlsWidth, 80, 40)]
    [InlineData(AspectMode.FitInParent, 300, 150)]
    [InlineData(AspectMode.EnvelopeParent, 800, 400)]
    public void An_aspect_fitter_keeps_the_relation(AspectMode mode, float width, float height)
    {
        var box = Below(Root, "box", 300, 400);
        var picture = Below(box, "picture", 100, 40, typeof(AspectRatioFitter));
        var fitter = Get<AspectRatioFitter>(picture);
        // The relation is width to height. The picture has 100 by 40 in a parent of 300 by 400: to
        // fit, 300 gives a height of 150; to envelop, 400 gives a width of 800.
        fitter.AspectRatio = 2;
        fitter.AspectMode = mode;
        Assert.Equal(new Vector2(width, height), picture.Rect.Size);
        // No size follows from a relation of zero, so the former one stays.
        fitter.AspectRatio = 0;
        Assert.Equal(new Vector2(width, height), picture.Rect.Size);
    }

    [Fact]
    public void Layouts_that_never_settle_end_with_one_line()
    {
        Below(Root, "restless", 100, 100, typeof(VerticalLayoutGroup), typeof(Restless));
        Canvas.UpdateAll();
        // Starts the endless layout a second time; across both updates a single line may be
        // written.
        UiLayout.MarkForRebuild((UiRect)Root.Transform.GetChild(0));
        Canvas.UpdateAll();
        Assert.Contains("restless", Assert.Single(EngineEar.Lines).Text);
    }

    /// <summary>
    /// Names the children after their parent and a number, and returns them in sibling order.
    /// </summary>
    static UiRect[] Fill(UiRect parent, int count, params Type[] types) =>
        Enumerable.Range(0, count).Select(i => Below(parent, $"{parent.Name} {i}", types)).ToArray();

    /// <summary>
    /// Asks for a new layout of itself while it is being laid out, so the work never runs out by
    /// itself and the update has to stop it.
    /// </summary>
    sealed class Restless : UiComponent, ILayoutController
    {
        public void SetLayoutHorizontal() => UiLayout.MarkForRebuild((UiRect)Transform);

        public void SetLayoutVertical()
        {
        }
    }
}
