namespace Kelmo;

/// <summary>A picture, or several that take turns.</summary>
sealed class RichSpriteElement : RichTextElement
{
    public required string Atlas { get; init; }

    public required string[]? SpriteNames { get; init; }

    /// <summary>0 for the picture's own.</summary>
    public int Width { get; init; }

    public int Height { get; init; }
}
