/*
 * Lays children out in a column: heights add up and share the room in PlaceAlong, while widths
 * take the largest child and are placed singly by PlaceAcross.
 */
namespace Kelmo.Engine;

/// <summary>Children below each other, from the top.</summary>
public class VerticalLayoutGroup : LinearLayoutGroup
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        AskChildren(UiAxis.Horizontal, UiAxis.Vertical);
    }

    public override void CalculateInputVertical() => AskChildren(UiAxis.Vertical, UiAxis.Vertical);

    public override void SetLayoutHorizontal() => PlaceAcross(UiAxis.Horizontal);

    public override void SetLayoutVertical() => PlaceAlong(UiAxis.Vertical);
}
