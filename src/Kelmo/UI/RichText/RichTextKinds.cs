namespace Kelmo;

public enum RichTextElementType
{
    Text = 0,
    Image = 1,
    Newline = 2,
}

/// <summary>Where the pivot of a rich text lies.</summary>
public enum RichTextAlignType
{
    LeftTop = 0,
    CenterTop = 1,
    RightTop = 2,
    Center = 3,
}

public enum RichTextHAlign
{
    Left = 0,
    Center = 1,
    Right = 2,
}

public enum RichTextVAlign
{
    Top = 0,
    Center = 1,
    Bottom = 2,
}
