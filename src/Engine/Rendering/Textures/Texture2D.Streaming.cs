namespace Kelmo.Engine;

/// <content>All levels are always there, whichever is asked for.</content>
public sealed partial class Texture2D
{
    public bool StreamsMips => false;

    public int StreamingPriority => 0;

    public int RequestedMip { get; set; }

    public int DesiredMip => 0;

    public int LoadingMip => 0;

    public int LoadedMip => 0;

    public void ClearRequestedMip() => RequestedMip = 0;

    public bool IsRequestedMipLoaded() => true;

    /// <summary>Pixels stay as they are: the smaller formats save little here and cost quality.</summary>
    public void Compress(bool highQuality) => _ = Level(0);
}
