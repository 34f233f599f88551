/*
 * The values serve as Vector2 indices: 0 reads X, 1 reads Y.
 */
namespace Kelmo.Engine;

public enum UiAxis
{
    Horizontal = 0,
    Vertical = 1,
}
