using Kelmo.Engine;

namespace UILib;

/// <summary>Which font with a fixed texture a text is drawn in.</summary>
public class StaticFontReference : ScriptComponent
{
    public Text? text;
    public string? fontName;
}
