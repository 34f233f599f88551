using System.Numerics;

namespace Kelmo.Engine;

/// <summary>The rectangle of one character in canvas units. Blanks have no area.</summary>
internal readonly record struct TextQuad(Vector2 Min, Vector2 Max, Vector2 UvMin, Vector2 UvMax, Colour32 Colour);
