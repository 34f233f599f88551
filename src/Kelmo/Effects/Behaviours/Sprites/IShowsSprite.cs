namespace Kelmo;

/// <summary>A component that shows what a <see cref="NcSpriteFactory"/> on its object has chosen.</summary>
interface IShowsSprite
{
    /// <param name="restarts">From its first frame.</param>
    void ShowSprite(NcSpriteNode sprite, bool restarts);
}
