using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Lets shaders of water see waves that run over the object: the texture _Ripples, with heights in red and depths in green,
/// while the keyword RIPPLES is on.
/// </summary>
public sealed class WaterRipples : ScriptComponent
{
    const string Keyword = "RIPPLES";
    const int SmallestSide = 8, LargestSide = 1024, HighestRate = 1000;

    /// <summary>More cells a second than these would hold each frame.</summary>
    const int MostCells = 64 << 20;

    static readonly int Ripples = Shader.PropertyId("_Ripples");

    /// <summary>Steps a second.</summary>
    public int UpdateFPS = 30;

    /// <summary>Otherwise the waves are worked out on the main thread, with its physics.</summary>
    public bool Multithreading = true;

    /// <summary>Cells on each side.</summary>
    public int DisplacementResolution = 128;

    /// <summary>The part that a wave loses at each step.</summary>
    public float Damping = 0.005f;

    public float Speed = 1.5f;
    public bool UseSmoothWaves;

    /// <summary>Waves stay where they are while the object moves.</summary>
    public bool UseProjectedWaves;

    /// <summary>Waves run where it is bright.</summary>
    public Texture2D? CutOutTexture;

    RippleField? waves;
    Texture2D? texture;
    CancellationTokenSource? stop;
    Vector3 size;

    /// <summary>The waves, while the component is on.</summary>
    internal RippleField? Field => waves;

    protected override void OnEnabled()
    {
        var side = Math.Clamp(DisplacementResolution, SmallestSide, LargestSide);
        waves = new RippleField(side, 1 - Damping)
        {
            CutOut = CutOutTexture.OrNull() is { IsReadable: true } picture ? Brightness(picture, side) : null,
        };
        texture = new Texture2D(side, side, TextureFormat.Rgba32, mipChain: false) { WrapMode = TextureWrapMode.Clamp };
        size = this.FindComponent<Renderer>() is { } renderer ? renderer.Bounds.Size : default;
        Shader.SetGlobalTexture(Ripples, texture);
        Shader.EnableKeyword(Keyword);
        if (!Multithreading)
            return;
        stop = new CancellationTokenSource();
        var (ownWaves, ownStop) = (waves, stop.Token);
        new Thread(() => Run(ownWaves, ownStop)) { IsBackground = true, Name = "Ripples" }.Start();
    }

    protected override void OnFrame()
    {
        var place = Transform.Position;
        lock (waves!.Gate)
        {
            if (UseProjectedWaves && size is { X: > 0, Z: > 0 })
                waves.Place = new Vector2(place.X / size.X, place.Z / size.Z) * waves.Side;
            if (!waves.HasNews)
                return;
            waves.HasNews = false;
            texture!.LoadRawData(waves.Pixels);
        }

        texture.Apply(updateMips: false);
    }

    /// <summary>Waves that took the long steps of a game's physics as one would grow for ever.</summary>
    protected override void OnFixed()
    {
        if (stop != null)
            return;
        var steps = GameClock.FixedStep * Rate(waves!);
        var parts = (int)MathF.Ceiling(steps);
        for (var i = 0; i < parts; i++)
            waves!.Step(Speed * steps / parts, UseSmoothWaves);
    }

    /// <summary>The thread ends after its present step; nobody waits for it. Another water may show its waves by now.</summary>
    protected override void OnDisabled()
    {
        stop?.Cancel();
        if (Shader.GetGlobalTexture(Ripples) == texture)
        {
            Shader.DisableKeyword(Keyword);
            Shader.SetGlobalTexture(Ripples, null);
        }

        EngineObject.DestroyNow(texture, assets: true);
        (stop, waves, texture) = (null, null, null);
    }

    static float[] Brightness(Texture2D picture, int side)
    {
        var brightness = new float[side * side];
        for (var i = 0; i < brightness.Length; i++)
        {
            var colour = picture.GetPixelBilinear((i % side + 0.5f) / side, (i / side + 0.5f) / side);
            brightness[i] = 0.299f * colour.R + 0.587f * colour.G + 0.114f * colour.B;
        }

        return brightness;
    }

    int Rate(RippleField field) => Math.Clamp(UpdateFPS, 1, Math.Min(HighestRate, MostCells / (field.Side * field.Side)));

    void Run(RippleField ownWaves, CancellationToken ownStop)
    {
        var pause = TimeSpan.FromSeconds(1.0 / Rate(ownWaves));
        while (!ownStop.IsCancellationRequested)
        {
            var start = Stopwatch.GetTimestamp();
            ownWaves.Step(Speed, UseSmoothWaves);
            if (pause - Stopwatch.GetElapsedTime(start) is var rest && rest > TimeSpan.Zero)
                ownStop.WaitHandle.WaitOne(rest);
        }
    }
}
