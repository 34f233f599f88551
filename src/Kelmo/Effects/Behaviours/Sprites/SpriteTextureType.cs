namespace Kelmo;

/// <summary>Where the frames of a sprite come from.</summary>
public enum SpriteTextureType
{
    /// <summary>Equal tiles of one texture, row by row from the top.</summary>
    TileTexture = 0,

    /// <summary>Parts of one texture that the component lists.</summary>
    TrimTexture = 1,

    /// <summary>A sprite of a <see cref="NcSpriteFactory"/>.</summary>
    SpriteFactory = 2,
}
