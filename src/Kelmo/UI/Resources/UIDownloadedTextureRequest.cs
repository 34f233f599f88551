using Kelmo.Engine;

namespace Kelmo;

/// <summary>Somebody waits for a picture file.</summary>
public sealed class UIDownloadedTextureRequest(string path, Action<UIDownloadedTextureRequest>? completion)
{
    public string Path => path;

    /// <summary>None until it has come; a transparent one when the file is no picture.</summary>
    public Texture? Texture { get; internal set; }

    internal Action<UIDownloadedTextureRequest>? Completion => completion;
}
