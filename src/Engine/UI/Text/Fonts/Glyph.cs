namespace Kelmo.Engine;

/// <summary>
/// One drawn character and its place in the font's texture, all in pixels. Top counts up from the base line.
/// </summary>
internal sealed record Glyph(int Left, int Top, int Width, int Height, int X, int Y);
