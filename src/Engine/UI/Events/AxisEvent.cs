/*
 * Carries a key move to its handler: Selectable.OnMove reads the direction and writes the
 * neighbour into SelectedObject.
 */
using System.Numerics;

namespace Kelmo.Engine;

public enum MoveDirection
{
    Left = 0,
    Up = 1,
    Right = 2,
    Down = 3,
    None = 4,
}

/// <summary>The player moves the selection with keys.</summary>
public class AxisEvent(EventSystem? eventSystem) : UiEvent(eventSystem)
{
    public Vector2 MoveVector { get; set; }

    public MoveDirection Direction { get; set; } = MoveDirection.None;
}
