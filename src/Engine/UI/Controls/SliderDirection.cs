namespace Kelmo.Engine;

/// <summary>From the smallest to the largest value.</summary>
public enum SliderDirection
{
    LeftToRight = 0,
    RightToLeft = 1,
    BottomToTop = 2,
    TopToBottom = 3,
}

internal static class SliderDirections
{
    public static UiAxis Axis(this SliderDirection direction) =>
        direction is SliderDirection.BottomToTop or SliderDirection.TopToBottom ? UiAxis.Vertical : UiAxis.Horizontal;

    public static bool IsReversed(this SliderDirection direction) =>
        direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    /// <summary>
    /// 1 or -1 for a key that moves the control's handle, 0 for one that leads to another control or nowhere.
    /// </summary>
    public static int StepsOf(this SliderDirection direction, Selectable control, AxisEvent? move)
    {
        if (move == null || !control.IsActive() || !control.IsInteractable())
            return 0;
        var axis = move.Direction switch
        {
            MoveDirection.Left or MoveDirection.Right => UiAxis.Horizontal,
            MoveDirection.Up or MoveDirection.Down => UiAxis.Vertical,
            _ => (UiAxis?)null,
        };
        if (axis != direction.Axis() || control.Neighbour(move.Direction) != null)
            return 0;
        var isUpward = move.Direction is MoveDirection.Right or MoveDirection.Up;
        return isUpward != direction.IsReversed() ? 1 : -1;
    }

    /// <summary>Turns the rectangles of a control with its direction; the control stays in its place.</summary>
    public static void TurnLayout(UiRect rect, SliderDirection from, SliderDirection to)
    {
        if (from.Axis() != to.Axis())
            UiRectUtility.SwapAxes(rect, true, true);
        if (from.IsReversed() != to.IsReversed())
            UiRectUtility.MirrorLayout(rect, (int)to.Axis(), true, true);
    }
}
