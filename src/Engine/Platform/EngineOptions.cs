namespace Kelmo.Engine;

/// <summary>How the program draws and when it ends.</summary>
public sealed record EngineOptions
{
    public string Title { get; init; } = "Kelmo";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>Draws without a display server.</summary>
    public bool IsOffscreen { get; init; }

    /// <summary>Above 0, every frame advances by exactly one part of a second.</summary>
    public int FixedFrameRate { get; init; }

    /// <summary>Above 0, the program ends after so many frames.</summary>
    public int FrameLimit { get; init; }

    /// <summary>PNG file for the picture of <see cref="PictureFrame"/>, of the last frame when that is 0.</summary>
    public string? PicturePath { get; init; }

    public int PictureFrame { get; init; }

    public Folders Folders { get; init; } = new();

    /// <summary>File with input events, one a line.</summary>
    public string? InputScript { get; init; }

    /// <summary>Sound file that stands in for the microphone.</summary>
    public string? MicrophoneFile { get; init; }
}
