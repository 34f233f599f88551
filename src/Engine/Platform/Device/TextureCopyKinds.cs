namespace Kelmo.Engine;

/// <summary>Copies between textures that the graphics device makes by itself.</summary>
[Flags]
public enum TextureCopyKinds
{
    None = 0,
    Basic = 1,
}
