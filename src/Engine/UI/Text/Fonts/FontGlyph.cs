using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// What to draw for a character: a rectangle from the pen on the base line, in pixels, and its part of the texture.
/// </summary>
internal readonly record struct FontGlyph(
    float Left, float Top, float Width, float Height, Vector2 UvMin, Vector2 UvMax);
