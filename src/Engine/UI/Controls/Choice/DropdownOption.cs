/*
 * Pairs a text with an image for one row; either may be null, which the dropdown shows as empty
 * text or a disabled image.
 */
namespace Kelmo.Engine;

/// <summary>One choice of a dropdown.</summary>
[Stored]
public class DropdownOption
{
    public DropdownOption()
    {
    }

    public DropdownOption(string? text) => Text = text;

    public DropdownOption(Sprite? image) => Image = image;

    public DropdownOption(string? text, Sprite? image) => (Text, Image) = (text, image);

    [Stored]
    public string? Text { get; set; }

    [Stored]
    public Sprite? Image { get; set; }
}
