/*
 * Shows layout groups that place and size their children: a row, a column, a grid, a row with
 * unequal shares and a card as tall as its texts. Each group is a panel with a layout component on
 * it, made first and then given its children. The sizes passed for the children are mere starting
 * values, which the groups may replace.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryRows : Demo
{
    const string Story = "The card asks its children for their heights, "
        + "and a text's height follows from the width that it gets.";

    public override string Summary => "rows, columns and grids that place their children";

    public override void Build()
    {
        var page = Workshop.Page(Workshop.Open());
        var row = Group<HorizontalLayoutGroup>(page, "Row", 40, 40, 580, 90);
        Items(row, 4);
        var column = Group<VerticalLayoutGroup>(page, "Column", 660, 40, 200, 300);
        Items(column, 5);
        // Inside the padding 320 units remain. Four cells with gaps take 310, so ten items need
        // three lines.
        var grid = Group<GridLayoutGroup>(page, "Grid", 900, 40, 340, 300);
        (grid.CellSize, grid.Spacing) = (new(70, 60), new(10, 10));
        Items(grid, 10);

        var shares = Group<HorizontalLayoutGroup>(page, "Shares", 40, 160, 580, 90);
        shares.ForceExpandWidth = false;
        Items(shares, 3);
        // The items must exist by now, as they are fetched by index. Padding and gaps leave 540,
        // the minimum widths take 180, and the other 360 are shared 0 : 1 : 2, so 0, 120 and 240
        // if no item prefers more than its minimum.
        for (var i = 0; i < 3; i++)
        {
            var element = Workshop.Add<LayoutElement>(shares.Transform.GetChild(i));
            (element.MinWidth, element.FlexibleWidth) = (60, i);
        }

        var card = Group<VerticalLayoutGroup>(page, "Card", 40, 290, 360, 10);
        card.ForceExpandHeight = false;
        var place = (UiRect)card.Transform;
        // With the pivot on the upper edge the card grows downwards when the fitter sets its
        // height. The inset is set again afterwards, so that the edge is at 290 with the new pivot
        // too; the height of 10 is just a start.
        place.Pivot = new Vector2(0.5f, 1);
        place.SetInset(UiEdge.Top, 290, 10);
        Workshop.Add<ContentSizeFitter>(card).VerticalFit = FitMode.Preferred;
        Workshop.Label(card, "As tall as its texts", 0, 0, 100, 30, 24);
        Workshop.Label(card, Story, 0, 0, 100, 30, 16);
        Workshop.Label(card, "\u5361\u7247\u7684\u9ad8\u5ea6\u7531\u6587\u5b57\u51b3\u5b9a\u3002", 0, 0, 100, 30, 16);
    }

    static T Group<T>(UiRect page, string name, float x, float y, float width, float height) where T : LayoutGroup
    {
        var group = Workshop.Add<T>(Workshop.Panel(page, name, x, y, width, height, Workshop.Slate));
        group.Padding = new RectOffset(10, 10, 10, 10);
        // The grid is no linear group and its spacing has two directions, so Build sets that
        // itself.
        if (group is LinearLayoutGroup linear)
            linear.Spacing = 10;
        return group;
    }

    static void Items(LayoutGroup group, int count)
    {
        for (var i = 0; i < count; i++)
            Workshop.Panel(group, $"Item {i}", 0, 0, 50, 50, Workshop.Sky);
    }
}
