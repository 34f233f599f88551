/*
 * Moves the content of a scroll area and measures how far it may go. Once a frame OnLate settles
 * layout and bars, then lets Coast spring or glide the content, or takes the speed of a drag, and
 * at last tells bars and listeners what changed. Overshoot and the normalised position are
 * reckoned from the fields view and content, so UpdateBounds has to run before they are used.
 */
using System.Numerics;

namespace Kelmo.Engine;

// Where the content is, where it may go, and how it gets there.
public partial class ScrollRect
{
    const float Still = 0.001f, SlowestSpeed = 1;

    /// <summary>
    /// Kept in fields so that RemoveListener gets the same delegate that AddListener got.
    /// </summary>
    readonly Action<float> horizontalListener;
    readonly Action<float> verticalListener;
    Rect view;
    Rect content;
    Vector2 dragStart;
    Vector2 contentStart;
    (Vector2 Position, Rect View, Rect Content) last;
    bool isDragging;

    /// <summary>Of several fingers the last one leads.</summary>
    int dragger;
    bool isScrolling;
    bool hasLayout;
    /// <summary>
    /// Set while the bars are being written, so that FollowBar does not take their change for a
    /// user's.
    /// </summary>
    bool isShowingPosition;

    public ScrollRect()
    {
        horizontalListener = value => FollowBar(value, 0);
        verticalListener = value => FollowBar(value, 1);
    }

    UiRect View => viewport.OrNull() ?? (UiRect)Transform;

    protected internal override void OnEnabled()
    {
        horizontalScrollbar.OrNull()?.ValueChanged?.AddListener(horizontalListener);
        verticalScrollbar.OrNull()?.ValueChanged?.AddListener(verticalListener);
        hasLayout = false;
        MarkLayout();
    }

    protected internal override void OnDisabled()
    {
        horizontalScrollbar.OrNull()?.ValueChanged?.RemoveListener(horizontalListener);
        verticalScrollbar.OrNull()?.ValueChanged?.RemoveListener(verticalListener);
        isDragging = isScrolling = false;
        Velocity = Vector2.Zero;
        Runtime.Current.Canvases.Layouts.Remove(this);
        UiLayout.MarkForRebuild(OwnRect);
    }

    protected internal override void OnRectChanged() => MarkLayout();

    protected internal override void OnLate()
    {
        if (Content == null)
            return;
        EnsureLayout();
        UpdateBounds();
        FitBars();
        var seconds = (float)Runtime.Current.Clock.UnscaledFrameTime;
        var offset = Overshoot(Vector2.Zero);
        // With no time passed nothing moves, and the drag speed below is not divided by zero.
        if (seconds > 0)
        {
            // Content out of bounds springs back even from rest. The speed of a drag is smoothed:
            // a frame of 0.02 seconds takes over a fifth of the newest, one of 0.1 all of it.
            if (!isDragging && (offset != Vector2.Zero || Velocity != Vector2.Zero))
                Coast(offset, seconds);
            else if (isDragging && Inertia)
                Velocity = Vector2.Lerp(
                    Velocity, (Content.AnchoredPosition - last.Position) / seconds, Math.Min(seconds * 10, 1));
        }

        if (last != (Content.AnchoredPosition, view, content))
        {
            ShowPosition(Overshoot(Vector2.Zero));
            // Stored before the listeners run: content that they move counts as news in the next
            // frame.
            last = (Content.AnchoredPosition, view, content);
            ValueChanged?.Invoke(NormalizedPosition);
        }

        isScrolling = false;
    }

    private protected override void OnAttached() => RequireRect();

    /// <summary>Approaches a goal like a damped spring: never beyond it, whatever the time step.</summary>
    static float Spring(float from, float to, ref float speed, float springTime, float seconds)
    {
        // From 100 to 0, at rest, with a spring time and a step of 0.1: strength is 20, decay
        // 0.135 and pull 200, so the result is about 40.6 and the speed -541.
        var strength = 2 / Math.Max(springTime, 0.0001f);
        var decay = MathF.Exp(-strength * seconds);
        var gap = from - to;
        var pull = (speed + strength * gap) * seconds;
        speed = (speed - strength * pull) * decay;
        var result = to + (gap + pull) * decay;
        // Fails once the result lies beyond the goal, seen from the start; the movement then ends
        // there.
        if (to - from > 0 != result > to)
            return result;
        speed = 0;
        return to;
    }

    /// <summary>How far content follows a pull beyond its bounds: less and less.</summary>
    static float Stretched(float overshoot, float length) => length <= 0
        ? 0
        : (1 - 1 / (Math.Abs(overshoot) * 0.55f / length + 1)) * length * Math.Sign(overshoot);

    void Coast(Vector2 offset, float seconds)
    {
        var position = Content!.AnchoredPosition;
        // A script may have divided by zero.
        var velocity = float.IsFinite(Velocity.X + Velocity.Y) ? Velocity : Vector2.Zero;
        for (var axis = 0; axis < 2; axis++)
        {
            if (MovementType == ScrollMovement.Elastic && offset[axis] != 0)
            {
                var speed = velocity[axis];
                // In a frame with a wheel turn the spring is three times slacker, so that it does
                // not fight the wheel.
                var time = isScrolling ? Elasticity * 3 : Elasticity;
                position[axis] = Spring(position[axis], position[axis] + offset[axis], ref speed, time, seconds);
                velocity[axis] = Math.Abs(speed) < SlowestSpeed ? 0 : speed;
            }
            else if (Inertia)
            {
                // A power of the time makes the loss independent of the frame rate: at 0.135 a
                // speed of 1000 is 135 after a second, in however many steps.
                var speed = velocity[axis] * MathF.Pow(DecelerationRate, seconds);
                velocity[axis] = Math.Abs(speed) < SlowestSpeed ? 0 : speed;
                position[axis] += velocity[axis] * seconds;
            }
            else
            {
                velocity[axis] = 0;
            }
        }

        Velocity = velocity;
        if (MovementType == ScrollMovement.Clamped)
            position += Overshoot(position - Content.AnchoredPosition);
        MoveContent(position);
        UpdateBounds();
    }

    void MoveContent(Vector2 position)
    {
        var present = Content!.AnchoredPosition;
        if (!Horizontal)
            position.X = present.X;
        if (!Vertical)
            position.Y = present.Y;
        Content.AnchoredPosition = position;
    }

    /// <summary>
    /// Both rectangles in the space of the viewport. Content smaller than the view counts as large as the view.
    /// </summary>
    void UpdateBounds()
    {
        view = View.Rect;
        if (Content == null)
        {
            content = default;
            return;
        }

        var bounds = UiRectUtility.OwnBounds(View, Content);
        // Content 100 wide in a view of 300 counts as 300: with a pivot of 0.5 it grows by 100 to
        // each side, with 0 by 200 to the right.
        var size = Vector2.Max(bounds.Size, view.Size);
        content = new Rect(bounds.MinCorner - (size - bounds.Size) * Content.Pivot, size);
    }

    /// <summary>What brings content that was moved by a distance back within its bounds.</summary>
    Vector2 Overshoot(Vector2 moved)
    {
        if (MovementType is not (ScrollMovement.Elastic or ScrollMovement.Clamped))
            return Vector2.Zero;
        var offset = Vector2.Zero;
        if (Horizontal)
        {
            // In a view from 0 to 100, content from 20 to 220 gives a left of -20, the move that
            // closes the gap. Content counts as at least as large as the view, so opposite edges
            // cannot both gape.
            var (left, right) = (view.X - content.X - moved.X, view.MaxX - content.MaxX - moved.X);
            offset.X = left < -Still ? left : right > Still ? right : 0;
        }

        if (Vertical)
        {
            var (below, above) = (view.Y - content.Y - moved.Y, view.MaxY - content.MaxY - moved.Y);
            offset.Y = above > Still ? above : below < -Still ? below : 0;
        }

        return offset;
    }

    /// <summary>A place counts only from the first layout on: before it, content may have no size yet.</summary>
    void EnsureLayout()
    {
        if (hasLayout || !IsRunning || Runtime.Current.Canvases.IsRebuildingLayout)
            return;
        hasLayout = true;
        Canvas.UpdateAll();
    }

    float Normalized(int axis)
    {
        EnsureLayout();
        UpdateBounds();
        // A view of 100 that starts 50 into content of 300 has 200 hidden, and gives 0.25. Content
        // pulled past an edge gives less than 0 or more than 1.
        var hidden = content.Size[axis] - view.Size[axis];
        var passed = view.MinCorner[axis] - content.MinCorner[axis];
        if (hidden <= Still)
            return passed > 0 ? 1 : 0;
        return passed / hidden;
    }

    void SetNormalized(float value, int axis)
    {
        if (Content == null || !float.IsFinite(value))
            return;
        EnsureLayout();
        UpdateBounds();
        var hidden = content.Size[axis] - view.Size[axis];
        // Asked for 0.5 in a view of 100 that starts 50 into content of 300, this is -50. The
        // value is not clamped, and an axis closed to scrolling moves too, since MoveContent is
        // not used.
        var change = view.MinCorner[axis] - value * hidden - content.MinCorner[axis];
        if (Math.Abs(change) <= 0.01f)
            return;
        var position = Content.AnchoredPosition;
        position[axis] += change;
        Content.AnchoredPosition = position;
        var velocity = Velocity;
        velocity[axis] = 0;
        Velocity = velocity;
        UpdateBounds();
    }

    void FollowBar(float value, int axis)
    {
        if (!isShowingPosition)
            SetNormalized(value, axis);
    }
}
