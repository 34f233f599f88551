using Kelmo.Engine;

namespace UILib;

/// <summary>Which font that draws its characters on demand a text is drawn in.</summary>
public class DynamicFontReference : ScriptComponent
{
    public Text? text;
    public string? fontName;
}
