namespace Kelmo.Engine;

/// <summary>
/// Shows a film in a texture. It is opened in the background; <see cref="IsPrepared"/> tells when the first picture is
/// there, and stays false for a film that cannot be read.
/// </summary>
public sealed class VideoPlayer : SwitchableComponent
{
    /// <summary>With a fixed frame rate the film keeps step, however slow its decoder is.</summary>
    const int MostPatience = 60_000;

    VideoFrames? frames;
    Texture2D? picture;
    AudioClip? clip;
    double time;
    int shown;

    /// <summary>A path, or an address of HTTP or of a local file. Counts from the next preparation.</summary>
    [Stored]
    public string Url { get; set; } = "";

    [Stored]
    public bool Loop { get; set; }

    [Stored]
    public bool PlaysOnStart { get; set; } = true;

    /// <summary>Filled with each picture. Without one, <see cref="Texture"/> has the film's own size.</summary>
    [Stored]
    public RenderTexture? TargetTexture { get; set; }

    /// <summary>Gets the film's sound as its clip when the film is prepared. None leaves it silent.</summary>
    public AudioSource? Sound { get; set; }

    public Texture? Texture => (Texture?)TargetTexture.OrNull() ?? picture;

    public bool IsPrepared { get; private set; }

    public bool IsPlaying { get; private set; }

    /// <summary>All its pictures were shown, and it holds only the last one.</summary>
    internal bool IsOver => frames is { IsOver: true };

    /// <summary>Seconds since the film's start.</summary>
    public float Time => (float)time;

    /// <summary>Opens the film. Playing does so by itself.</summary>
    public void Prepare()
    {
        if (frames != null || Url.Length == 0)
            return;
        var videos = Runtime.Current.Videos;
        if (!videos.HasRoom || FilmAddress.Find(Url) is not { } film)
        {
            var reason = videos.HasRoom ? "no film may be shown from there" : "too many films are open";
            EngineLog.Write($"{this} does not open {Url}: {reason}", LogKind.Warning);
            return;
        }

        try
        {
            frames = new VideoFrames(film, Loop);
        }
        catch (InvalidOperationException exception)
        {
            EngineLog.Write($"{this}: {exception.Message}", LogKind.Error);
            return;
        }

        videos.Players.Add(this);
        if (Sound != null)
            (Sound.Clip, Sound.Loop) = (clip = VideoSound.Open(film), Loop);
    }

    public void Play()
    {
        if (!IsActiveAndEnabled)
            return;
        Prepare();
        IsPlaying = frames != null;
    }

    public void Pause() => IsPlaying = false;

    /// <summary>The next start begins from the front. The last picture stays.</summary>
    public void Stop()
    {
        frames?.Dispose();
        EngineObject.DestroyNow(clip, assets: true);
        (frames, time, shown, IsPrepared, IsPlaying) = (null, 0, 0, false, false);
        Runtime.Current.Videos.Players.Remove(this);
    }

    internal void Update()
    {
        var patience = GameClock.CaptureFrameRate > 0 ? MostPatience : 0;
        IsPrepared = IsPrepared || frames!.WaitForFrame(patience);
        if (!IsPrepared || !IsPlaying)
            return;
        time += GameClock.UnscaledFrameTime;
        var last = default(VideoFrame);
        while (shown <= time * VideoFrames.Rate)
        {
            if (!frames!.TryTake(out var next, patience))
            {
                // The film waits for its decoder.
                time = Math.Min(time, (double)shown / VideoFrames.Rate);
                break;
            }

            if (last.Pixels != null)
                frames.GiveBack(last);
            last = next;
            shown++;
        }

        if (last.Pixels != null)
        {
            Show(last);
            frames!.GiveBack(last);
        }
        else if (IsOver)
        {
            frames!.Dispose();
            IsPlaying = false;
        }
    }

    private protected override void OnActivated()
    {
        if (PlaysOnStart)
            Play();
    }

    private protected override void OnDeactivated() => Stop();

    private protected override void OnEnd()
    {
        base.OnEnd();
        EngineObject.DestroyNow(picture, assets: true);
    }

    void Show(VideoFrame frame)
    {
        if (picture == null || picture.Width != frame.Width || picture.Height != frame.Height)
        {
            EngineObject.DestroyNow(picture, assets: true);
            picture = new Texture2D(frame.Width, frame.Height, TextureFormat.Rgba32, mipChain: false);
        }

        picture.LoadRawData(frame.Pixels);
        picture.Apply(updateMips: false);
        if (TargetTexture != null)
            Graphics.Blit(picture, TargetTexture);
    }
}
