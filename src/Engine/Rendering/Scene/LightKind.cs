namespace Kelmo.Engine;

/// <summary>Only the directional kind lights anything; the others are kept.</summary>
public enum LightKind
{
    Directional = 0,
    Point = 1,
    Spot = 2,
}
