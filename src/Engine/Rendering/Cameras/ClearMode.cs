namespace Kelmo.Engine;

/// <summary>What a camera's picture starts with.</summary>
public enum ClearMode
{
    /// <summary>The background colour where the scene has no sky.</summary>
    Sky = 0,
    Colour = 1,

    /// <summary>Draws over what is there already.</summary>
    Depth = 2,
    Nothing = 3,
}
