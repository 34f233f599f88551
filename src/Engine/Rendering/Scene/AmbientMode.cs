namespace Kelmo.Engine;

/// <summary>Whether light from all around depends on where a surface faces.</summary>
public enum AmbientMode
{
    ThreeColours = 0,

    /// <summary>The sky's colour everywhere.</summary>
    Flat = 1,
}
