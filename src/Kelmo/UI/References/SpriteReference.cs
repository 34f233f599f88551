using Kelmo.Engine;

namespace UILib;

/// <summary>Which sprite an image shows. It is loaded when its panel opens.</summary>
public class SpriteReference : ScriptComponent
{
    public Image? image;
    public string? atlasName;
    public string? spriteName;
}
