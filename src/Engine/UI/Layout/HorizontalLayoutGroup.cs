/*
 * Lays children out in a row: widths add up and share the room in PlaceAlong, while heights take
 * the largest child and are placed singly by PlaceAcross.
 */
namespace Kelmo.Engine;

/// <summary>Children side by side, from the left.</summary>
public class HorizontalLayoutGroup : LinearLayoutGroup
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        AskChildren(UiAxis.Horizontal, UiAxis.Horizontal);
    }

    public override void CalculateInputVertical() => AskChildren(UiAxis.Vertical, UiAxis.Horizontal);

    public override void SetLayoutHorizontal() => PlaceAlong(UiAxis.Horizontal);

    public override void SetLayoutVertical() => PlaceAcross(UiAxis.Vertical);
}
