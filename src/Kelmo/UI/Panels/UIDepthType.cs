namespace Kelmo;

public enum UIDepthType
{
    /// <summary>Gives the object a canvas of its own.</summary>
    UI = 0,

    /// <summary>Sorts the renderers of active objects.</summary>
    Effect = 1,
}
