using Kelmo.Engine;
using UILib;

namespace Kelmo;

/// <summary>An atlas with the one material that all its texts share.</summary>
sealed class MeshTextAtlas(UIAtlasHolder sprites, Texture2D texture, Material material)
{
    public Texture2D Texture => texture;

    public Material Material => material;

    public Sprite FindSprite(ReadOnlySpan<char> name) =>
        sprites.GetSprite(name).OrNull()
        ?? throw new ArgumentException($"the atlas {texture.Name} has no sprite '{name}'");
}
