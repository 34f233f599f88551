using System.Numerics;

namespace Kelmo;

/// <summary>A component that moves a texture over its object, at a speed that curves can change.</summary>
interface IScrollingTexture
{
    Vector2 ScrollSpeed { get; set; }
}
