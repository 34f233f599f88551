using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Says whether a point on the screen counts as a hit on its object or on anything below it.</summary>
public interface ILocationFilter
{
    bool IsLocationValid(Vector2 screenPoint, Camera? camera);
}
