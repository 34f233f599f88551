/*
 * Fills a scroll view with numbered rows that hang in its content, which is as tall as all rows
 * together, 1000 x 44 = 44000 units against 640 in view, and links it to a scrollbar and to a
 * label that tells the position.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryList : Demo
{
    const int Rows = 1000;
    /// <summary>
    /// Distance from one row to the next. A box starts 3 below its row's edge and is 6 less high,
    /// so gaps of 6 remain.
    /// </summary>
    const float Height = 44;

    public override string Summary => "a list of a thousand rows that drags, flings and springs back";

    public override void Build()
    {
        var page = Workshop.Page(Workshop.Open());
        var place = Workshop.Label(page, "", 720, 60, 500, 40, 24);
        var scroll = Workshop.Scroll(page, "List", 60, 40, 560, 640, Rows * Height);
        var bar = Workshop.Scrollbar(page, "Bar", 630, 40, 16, 640);
        bar.Direction = SliderDirection.BottomToTop;
        scroll.VerticalScrollbar = bar;
        // The value is turned over for display: a Y of 0.75 reads as a quarter.
        scroll.ValueChanged!.AddListener(value => place.Text = $"at {1 - value.Y:P1}");

        // All boxes first, then all texts: neighbours that look alike become one draw.
        for (var i = 0; i < Rows; i++)
            Workshop.Panel(
                scroll.Content!, $"Box {i}", 8, i * Height + 3, 544, Height - 6,
                i % 2 == 0 ? Workshop.Night : Workshop.Sky * 0.6f);
        for (var i = 0; i < Rows; i++)
            Workshop.Label(scroll.Content!, $"Row {i + 1}  \u7b2c{i + 1}\u884c", 24, i * Height, 500, Height);
    }
}
