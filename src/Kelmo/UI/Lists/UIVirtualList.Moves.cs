using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Where the content is, and how it gets elsewhere.
public partial class UIVirtualList
{
    const float JumpSeconds = 0.35f;

    /// <summary>A fling slower than this, in units a second, docks.</summary>
    const float DockSpeed = 100;

    /// <summary>A line that is seen but for this part counts as whole.</summary>
    const float StepTolerance = 0.15f;

    const float EdgeTolerance = 0.01f;

    readonly Action<Vector2> scrollListener;
    Vector2? toldPlace;

    /// <summary>Of the content when the cells were given out.</summary>
    Vector2? cellsPlace;

    float firstLine = -1;
    int jumpLine = -1;
    bool isMoving;
    float moveTarget;
    bool reportsEdges;

    int NearestLine => (int)MathF.Floor(firstLine + 0.5f);

    bool IsReady => content != null && scrollRect != null;

    /// <summary>How far the content has left the place at which its first edge is seen.</summary>
    float Scrolled
    {
        get => IsVertical ? content!.AnchoredPosition.Y : -content!.AnchoredPosition.X;
        set => content!.AnchoredPosition = IsVertical
            ? content.AnchoredPosition with { Y = value }
            : content.AnchoredPosition with { X = -value };
    }

    float MostScrolled
    {
        get
        {
            var hidden = content!.Rect.Size - ((UiRect)scrollRect!.Transform).Rect.Size;
            return Math.Max(IsVertical ? hidden.Y : hidden.X, 0);
        }
    }

    /// <summary>
    /// The scroll view tells nothing when the content was elsewhere in between, as while the list was filled anew.
    /// </summary>
    protected override void OnLate()
    {
        if (isUpdate && IsReady && cellsPlace is { } place && place != content!.AnchoredPosition)
            FollowScrollView();
    }

    /// <summary>Of a line from the content's first edge.</summary>
    double DistanceOf(int line) =>
        IsUpward ? lines.StartOf(lines.Count) - lines.StartOf(line + 1) : lines.StartOf(line);

    float FindFirstLine()
    {
        var (distance, wholeLines) = (Scrolled, ItemCount / lines.Length);
        if (distance < 0)
            return IsUpward ? wholeLines : 0;
        return (float)(IsUpward
            ? Math.Max(lines.At(lines.StartOf(lines.Count) - distance) - 1, 0)
            : Math.Min(lines.At(distance), wholeLines));
    }

    void MeasureContent()
    {
        isLayoutOld = false;
        lines.Measure();
        if (content == null)
            return;
        var size = content.Rect.Size;
        (content.AnchorMin, content.AnchorMax) = (new Vector2(0, 1), new Vector2(0, 1));
        var length = IsVertical || ItemCount >= displayLine ? (float)lines.Total : 0;
        content.SizeDelta = IsVertical ? size with { Y = length } : size with { X = length };
        if (isMoving && scrollRect != null && moveTarget > MostScrolled)
            TweenManager.Kill(this);
    }

    void CatchUpLayout()
    {
        if (!isLayoutOld || !IsReady)
            return;
        MeasureContent();
        Place();
    }

    void FollowScrollView()
    {
        // Who takes hold of a list that moves by itself stops it.
        if (isMoving && scrollRect!.IsDragging)
        {
            jumpLine = -1;
            TweenManager.Kill(this);
        }

        Follow(tellsPlace: content != null && content.AnchoredPosition != toldPlace);
    }

    void Follow(bool tellsPlace)
    {
        Refresh();
        if (tellsPlace && IsReady)
        {
            var place = content!.AnchoredPosition;
            toldPlace = place;
            onMoveCallback.Run(place.X, place.Y);
        }

        if (!IsReady)
            return;
        if (autoDock && !scrollRect!.IsDragging && IsSlow(scrollRect.Velocity))
            MoveTo(DistanceOf(NearestLine), false, autoDockDuration);
        CatchUpLayout();
        if (reportsEdges)
            ReportEdges(Scrolled);
    }

    static bool IsSlow(Vector2 speed) =>
        speed != Vector2.Zero && Math.Abs(speed.X) < DockSpeed && Math.Abs(speed.Y) < DockSpeed;

    void ReportEdges(double distance)
    {
        if (distance <= EdgeTolerance)
        {
            onMoveToMinPos?.Invoke(true);
        }
        else if (distance >= MostScrolled - EdgeTolerance)
        {
            onMoveToMaxPos?.Invoke(true);
        }
        else
        {
            onMoveToMinPos?.Invoke(false);
            onMoveToMaxPos?.Invoke(false);
        }
    }

    void Step(int line)
    {
        if (!IsReady || isMoving)
            return;
        lines.Measure();
        var distance = DistanceOf(line);
        if (!reportsEdges)
            ReportEdges(distance);
        MoveTo(distance, false, JumpSeconds);
    }

    void MoveTo(double distance, bool immediate, float seconds)
    {
        if (isMoving)
            return;
        isMoving = true;
        scrollRect!.StopMovement();
        moveTarget = (float)Math.Clamp(distance, 0, MostScrolled);
        if (immediate)
        {
            Scrolled = moveTarget;
            EndMove();
            Follow(tellsPlace: true);
            return;
        }

        var tween = IsVertical
            ? content!.MoveAnchoredY(moveTarget, seconds, snap: true)
            : content!.MoveAnchoredX(-moveTarget, seconds, snap: true);
        tween.id = this;
        tween.SetAutoKill().OnKill(EndMove);
    }

    /// <summary>The list is free again before anybody hears of it.</summary>
    void EndMove()
    {
        if (!isMoving)
            return;
        isMoving = false;
        if (!IsReady)
            return;
        scrollRect!.StopMovement();
        CatchUpLayout();

        // Lines may have changed their places on the way.
        if (jumpLine >= 0 && Math.Clamp(DistanceOf(jumpLine), 0, MostScrolled) is var wanted
            && Math.Abs(wanted - Scrolled) >= 1)
            Scrolled = (float)wanted;
        jumpLine = -1;
        firstLine = FindFirstLine();
        onMoveEndCallback.Run(NearestLine);
    }

    void StopMove()
    {
        if (!isMoving)
            return;
        (isMoving, jumpLine) = (false, -1);
        TweenManager.Kill(this);
    }
}
