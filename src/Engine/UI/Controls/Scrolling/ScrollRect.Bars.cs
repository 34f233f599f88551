using System.Numerics;

namespace Kelmo.Engine;

// The two bars: what they show, when they hide, and who gets their room.
public partial class ScrollRect
{
    const float Tolerance = 0.01f;

    bool NeedsHorizontal => Horizontal && content.Width > view.Width + Tolerance;

    bool NeedsVertical => Vertical && content.Height > view.Height + Tolerance;

    void ShowPosition(Vector2 overshoot)
    {
        isShowingPosition = true;
        try
        {
            Show(horizontalScrollbar, 0, overshoot);
            Show(verticalScrollbar, 1, overshoot);
        }
        finally
        {
            isShowingPosition = false;
        }
    }

    void Show(Scrollbar? bar, int axis, Vector2 overshoot)
    {
        if (bar == null)
            return;
        bar.Size = content.Size[axis] > 0
            ? Math.Clamp((view.Size[axis] - Math.Abs(overshoot[axis])) / content.Size[axis], 0, 1)
            : 1;
        bar.Value = Normalized(axis);
    }

    void HideBars()
    {
        Hide(horizontalScrollbar, horizontalScrollbarVisibility, NeedsHorizontal);
        Hide(verticalScrollbar, verticalScrollbarVisibility, NeedsVertical);
    }

    void Hide(Scrollbar? bar, ScrollbarVisibility visibility, bool isNeeded)
    {
        if (bar == null || !HidesItself(visibility) || bar.SceneObject.OwnActive == isNeeded)
            return;
        bar.SceneObject.SetActive(isNeeded);
        MarkLayout();
    }

    static bool HidesItself(ScrollbarVisibility visibility) =>
        visibility is ScrollbarVisibility.WhenNeeded or ScrollbarVisibility.WhenNeededWithRoom;

    /// <summary>A bar that has hidden itself and shall do so no longer is there again.</summary>
    void SetVisibility(ref ScrollbarVisibility visibility, ScrollbarVisibility value, Scrollbar? bar)
    {
        if (bar != null && HidesItself(visibility) && !HidesItself(value))
            bar.SceneObject.SetActive(true);
        Store(ref visibility, value);
    }

    bool GivesRoom(Scrollbar? bar, ScrollbarVisibility visibility) => bar != null && viewport != null
        && visibility == ScrollbarVisibility.WhenNeededWithRoom && bar.OwnRect?.ParentRect == OwnRect;

    /// <summary>
    /// The viewport starts with all room; a bar that is then needed takes its part, which may call for the other.
    /// </summary>
    void MakeRoom()
    {
        var (givesHorizontal, givesVertical) = (
            GivesRoom(horizontalScrollbar, horizontalScrollbarVisibility),
            GivesRoom(verticalScrollbar, verticalScrollbarVisibility));
        if (!givesHorizontal && !givesVertical)
            return;
        SetRoom(Vector2.Zero);
        var taken = Vector2.Zero;
        for (var pass = 0; pass < 2; pass++)
        {
            UpdateBounds();
            if (givesVertical && NeedsVertical)
                taken.X = verticalScrollbar!.OwnRect!.Size.X + verticalScrollbarSpacing;
            if (givesHorizontal && NeedsHorizontal)
                taken.Y = horizontalScrollbar!.OwnRect!.Size.Y + horizontalScrollbarSpacing;
            SetRoom(taken);
        }
    }

    /// <summary>Bars stand at the right and at the bottom.</summary>
    void SetRoom(Vector2 taken)
    {
        var rect = viewport!;
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        rect.OffsetMin = new Vector2(0, taken.Y);
        rect.OffsetMax = new Vector2(-taken.X, 0);
        rect.MarkDriven();
    }

    /// <summary>A bar is as long as the viewport is.</summary>
    void PlaceBars()
    {
        if (GivesRoom(horizontalScrollbar, horizontalScrollbarVisibility))
        {
            var bar = horizontalScrollbar!.OwnRect!;
            (bar.AnchorMin, bar.AnchorMax) = (bar.AnchorMin with { X = 0 }, bar.AnchorMax with { X = 1 });
            bar.OffsetMin = bar.OffsetMin with { X = 0 };
            bar.OffsetMax = bar.OffsetMax with { X = viewport!.OffsetMax.X };
        }

        if (!GivesRoom(verticalScrollbar, verticalScrollbarVisibility))
            return;
        var side = verticalScrollbar!.OwnRect!;
        (side.AnchorMin, side.AnchorMax) = (side.AnchorMin with { Y = 0 }, side.AnchorMax with { Y = 1 });
        side.OffsetMin = side.OffsetMin with { Y = viewport!.OffsetMin.Y };
        side.OffsetMax = side.OffsetMax with { Y = 0 };
    }
}
