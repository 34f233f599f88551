namespace Kelmo;

/// <summary>What shows the sprites of a factory.</summary>
public enum SpriteFactoryType
{
    NcSpriteTexture = 0,
    NcSpriteAnimation = 1,
    Auto = 2,
}
