namespace Kelmo.Engine;

/// <summary>The sun, a lamp that shines around, and one that shines forward.</summary>
public enum LightKind
{
    Directional = 0,
    Point = 1,
    Spot = 2,
}
