using Kelmo.Engine;

namespace Kelmo;

/// <summary>A picture file that was decoded once for all who show it.</summary>
sealed class UIDownloadedTexture(string path) : UIKept
{
    ResourceOrigin? origin;

    public string Path => path;

    public Texture Texture { get; private set; } = UILib.RawImage.DefaultTexture;

    /// <summary>False when the file has given way to another one.</summary>
    public bool IsCurrent => origin is { IsCurrent: true };

    /// <summary>Who shows the picture of before keeps it.</summary>
    public void Read(Func<string, Texture> decode)
    {
        origin = new ResourceOrigin(path);
        Texture = decode(path);
    }
}
