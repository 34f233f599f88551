using System.Numerics;

namespace Kelmo.Engine;

// The two bars: what they show, when they hide, and who gets their room.
public partial class ScrollRect
{
    const float Tolerance = 0.01f;

    /// <summary>Each layout may call for another: a bar, the other one, and once more without.</summary>
    const int MostLayouts = 4;

    /// <summary>Which bars need room beside the viewport, and which have it.</summary>
    (bool Horizontal, bool Vertical) needed, given;

    /// <summary>Sizes at which the content fits beside a bar, and does not without it.</summary>
    (Vector2 Content, Vector2 View)? tried;

    bool NeedsHorizontal => Horizontal && content.Width > view.Width + Tolerance;

    bool NeedsVertical => Vertical && content.Height > view.Height + Tolerance;

    /// <summary>One bar may only be needed for the room that the other takes.</summary>
    bool FitsWithoutBars => given != default
        && content.Width + View.SizeDelta.X <= view.Width + Tolerance
        && content.Height + View.SizeDelta.Y <= view.Height + Tolerance;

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

    /// <summary>Text has its height only after the layout that gave it its width: a bar may then need room after all.</summary>
    void FitBars()
    {
        HideBars();
        var (horizontalWent, verticalWent) = (false, false);
        for (var layouts = 0; needed != given && layouts < MostLayouts; layouts++)
        {
            horizontalWent |= given.Horizontal && !needed.Horizontal;
            verticalWent |= given.Vertical && !needed.Vertical;
            MarkLayout();
            Canvas.UpdateAll();
            UpdateBounds();

            // Pictures that keep their proportions get lower beside a bar. It would come and go for ever.
            if ((horizontalWent && given.Horizontal) || (verticalWent && given.Vertical))
                tried = (Content!.Rect.Size, view.Size);
            HideBars();
        }
    }

    void HideBars()
    {
        var (fits, stay) = (FitsWithoutBars, tried == (Content!.Rect.Size, view.Size));
        var horizontal = (NeedsHorizontal && !fits) || (stay && Horizontal && given.Horizontal);
        var vertical = (NeedsVertical && !fits) || (stay && Vertical && given.Vertical);
        Hide(horizontalScrollbar, horizontalScrollbarVisibility, horizontal);
        Hide(verticalScrollbar, verticalScrollbarVisibility, vertical);
        needed = (horizontal && HorizontalGivesRoom, vertical && VerticalGivesRoom);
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

    bool HorizontalGivesRoom => GivesRoom(horizontalScrollbar, horizontalScrollbarVisibility);

    bool VerticalGivesRoom => GivesRoom(verticalScrollbar, verticalScrollbarVisibility);

    bool GivesRoom(Scrollbar? bar, ScrollbarVisibility visibility) => bar != null && viewport != null
        && visibility == ScrollbarVisibility.WhenNeededWithRoom && bar.OwnRect?.ParentRect == OwnRect;

    /// <summary>A bar that is needed takes its part of the viewport, which may call for the other.</summary>
    void MakeRoom()
    {
        var (givesHorizontal, givesVertical) = (HorizontalGivesRoom, VerticalGivesRoom);
        given = (needed.Horizontal && givesHorizontal, needed.Vertical && givesVertical);
        if (!givesHorizontal && !givesVertical)
            return;
        SetRoom();
        for (var pass = 0; pass < 2; pass++)
        {
            UpdateBounds();
            given.Vertical |= givesVertical && NeedsVertical;
            given.Horizontal |= givesHorizontal && NeedsHorizontal;
            SetRoom();
        }
    }

    /// <summary>Bars stand at the right and at the bottom.</summary>
    void SetRoom()
    {
        var rect = viewport!;
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        rect.OffsetMin = new Vector2(0, given.Horizontal ? horizontalScrollbar!.OwnRect!.Size.Y + horizontalScrollbarSpacing : 0);
        rect.OffsetMax = new Vector2(given.Vertical ? -verticalScrollbar!.OwnRect!.Size.X - verticalScrollbarSpacing : 0, 0);
        rect.MarkDriven();
    }

    /// <summary>A bar is as long as the viewport is.</summary>
    void PlaceBars()
    {
        if (HorizontalGivesRoom)
        {
            var bar = horizontalScrollbar!.OwnRect!;
            (bar.AnchorMin, bar.AnchorMax) = (bar.AnchorMin with { X = 0 }, bar.AnchorMax with { X = 1 });
            bar.OffsetMin = bar.OffsetMin with { X = 0 };
            bar.OffsetMax = bar.OffsetMax with { X = viewport!.OffsetMax.X };
        }

        if (!VerticalGivesRoom)
            return;
        var side = verticalScrollbar!.OwnRect!;
        (side.AnchorMin, side.AnchorMax) = (side.AnchorMin with { Y = 0 }, side.AnchorMax with { Y = 1 });
        side.OffsetMin = side.OffsetMin with { Y = viewport!.OffsetMin.Y };
        side.OffsetMax = side.OffsetMax with { Y = 0 };
    }
}
