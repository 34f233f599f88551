using Kelmo.Engine;

namespace Kelmo;

/// <summary>A picture file that was decoded once for all who show it.</summary>
sealed class UIDownloadedTexture(string path, Texture texture) : UIKept
{
    public string Path => path;

    public Texture Texture => texture;
}
