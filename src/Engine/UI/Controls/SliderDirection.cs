/*
 * Splits the direction of a track into its axis and whether values grow against that axis, so that
 * controls can calculate without regard to the four cases.
 */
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
}
