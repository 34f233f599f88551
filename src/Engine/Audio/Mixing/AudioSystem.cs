using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Keeps the playing sources in line with their objects, and time running for them where there is no sound card.
/// </summary>
internal sealed class AudioSystem
{
    const int Chunk = 1024;

    /// <summary>In seconds. After hours in which the program was stopped, mixing all of them takes half a minute.</summary>
    const float LongestSkip = 60;

    readonly List<AudioSource> playing = [];
    readonly float[] unheard = new float[Chunk * 2];
    AudioDevice? device;
    (Transform? Ears, Vector3 Position) before;
    double owed;

    public SoundMixer Mixer { get; } = new();

    public List<AudioListener> Listeners { get; } = [];

    public MicrophoneSystem Microphone { get; } = new();

    /// <summary>
    /// Whether the first sound opens the sound card. Tests and runs with a fixed frame rate do without.
    /// </summary>
    public bool WantsDevice { get; set; }

    public Transform? Ears => Listeners.Count > 0 ? Listeners[^1].Ears : null;

    public Vector3 EarVelocity { get; private set; }

    public void Play(AudioSource source, Voice voice)
    {
        if (WantsDevice)
        {
            WantsDevice = false;
            device = AudioDevice.Open(Mixer);
        }

        if (!playing.Contains(source))
            playing.Add(source);
        Mixer.Play(voice);
    }

    public void Stop(AudioSource source, Voice? voice)
    {
        voice?.Stop();
        playing.Remove(source);
    }

    public void Update(float frameTime)
    {
        Microphone.Update(frameTime);
        Mixer.IsHeld = false;
        (Transform? Ears, Vector3 Position) now = (Ears, Ears?.Position ?? default);
        EarVelocity = frameTime > 0 && ReferenceEquals(now.Ears, before.Ears)
            ? (now.Position - before.Position) / frameTime
            : default;
        before = now;
        for (var i = playing.Count - 1; i >= 0; i--)
        {
            if (playing[i].IsPlaying)
                playing[i].Update(frameTime);
            else
                playing.RemoveAt(i);
        }

        if (device == null)
            Skip(frameTime);
    }

    public void Close()
    {
        device?.Dispose();
        device = null;
        Microphone.Stop();
    }

    /// <summary>Lets the time of a frame pass for sounds that nobody hears.</summary>
    void Skip(float frameTime)
    {
        owed = Mixer.IsIdle ? 0 : owed + Math.Min(frameTime, LongestSkip) * SoundMixer.Frequency;
        while (owed >= 1)
        {
            var count = (int)Math.Min(owed, Chunk);
            Mixer.Mix(unheard.AsSpan(0, count * 2));
            owed -= count;
        }
    }
}
