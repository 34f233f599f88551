/*
 * Plain values that compare by content, nested ones too: two outlines of equal colour and width
 * are equal. The font stays null until the run is measured.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Everything that a character looks like. Neighbours of equal style are drawn as one text.</summary>
readonly record struct RichTextStyle
{
    public Font? Font { get; init; }
    public int Size { get; init; }
    public Colour Colour { get; init; }
    public bool IsBold { get; init; }
    public bool IsItalic { get; init; }
    public bool IsUnderlined { get; init; }
    public OutlineStyle? Outline { get; init; }
    public ShadowStyle? Shadow { get; init; }
    public GradientStyle? Gradient { get; init; }

    /// <summary>
    /// Bold counts as an effect because FontStyle passes on italics alone.
    /// </summary>
    public bool HasEffects => IsBold || Outline != null || Shadow != null || Gradient != null;

    public FontStyle FontStyle => IsItalic ? FontStyle.Italic : FontStyle.Normal;
}

readonly record struct OutlineStyle(Colour Colour, int Width);

readonly record struct ShadowStyle(Colour Colour, Vector2 Distance);

readonly record struct GradientStyle(Colour Top, Colour Bottom);
