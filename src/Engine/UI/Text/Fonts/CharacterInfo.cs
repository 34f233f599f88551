using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A character in a font's texture. Edges in pixels from the pen on the base line, y upwards.</summary>
public record struct CharacterInfo
{
    /// <summary>The code point.</summary>
    public int Index;
    public int Size;
    public FontStyle Style;
    public int Advance;
    public int MinX;
    public int MaxX;
    public int MinY;
    public int MaxY;
    public Vector2 UvMin;
    public Vector2 UvMax;
}
