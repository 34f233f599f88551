using Kelmo.Engine;

namespace UILib;

/// <summary>Which texture of a folder a raw image shows.</summary>
public class TextureReference : ScriptComponent
{
    public RawImage? rawImage;
    public string? dirName;
    public string? textureName;
}
