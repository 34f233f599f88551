using Kelmo.Engine;

namespace Kelmo;

/// <summary>Text in one style.</summary>
sealed class RichTextRun : RichTextElement
{
    /// <summary>A script may have given none; building then fails.</summary>
    public required string? Text { get; init; }

    public required string? FontName { get; init; }

    /// <summary>The font joins it when the text is built.</summary>
    public RichTextStyle Style { get; set; }
}
