/*
 * Picks the parent edge that UiRect.SetInset measures its distance from.
 */
namespace Kelmo.Engine;

public enum UiEdge
{
    Left = 0,
    Right = 1,
    Top = 2,
    Bottom = 3,
}
