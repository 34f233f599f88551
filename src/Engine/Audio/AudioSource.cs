using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Plays one clip, everywhere the same or from the object's place.</summary>
public sealed class AudioSource : SwitchableComponent
{
    const float SpeedOfSound = 343;

    AudioClip? clip;
    Voice? voice;
    Vector3 lastPosition;
    bool isPaused;

    /// <summary>Another clip ends the sound.</summary>
    [Stored]
    public AudioClip? Clip
    {
        get => clip.OrNull();
        set
        {
            if (ReferenceEquals(clip, value))
                return;
            Stop();
            clip = value;
        }
    }

    [Stored]
    public bool Loop { get; set; }

    /// <summary>0 to 1; what lies outside counts as the nearer end.</summary>
    [Stored]
    public float Volume { get; set; } = 1;

    /// <summary>2 plays twice as fast and an octave higher.</summary>
    [Stored]
    public float Pitch { get; set; } = 1;

    /// <summary>0 to 256, the most important first. Every sound is heard, so nothing depends on it.</summary>
    [Stored]
    public int Priority { get; set; } = 128;

    [Stored]
    public bool PlaysOnStart { get; set; } = true;

    /// <summary>From 0, the same everywhere, to 1, heard from the object's place.</summary>
    [Stored]
    public float SpatialBlend { get; set; }

    /// <summary>Nearer than that it grows no louder.</summary>
    [Stored]
    public float MinDistance { get; set; } = 1;

    [Stored]
    public float MaxDistance { get; set; } = 500;

    [Stored]
    public AudioRollOff RollOff { get; set; }

    /// <summary>How much motion changes the pitch: 0 not at all, 1 as in nature.</summary>
    [Stored]
    public float DopplerLevel { get; set; } = 1;

    /// <summary>None plays at full volume.</summary>
    public AudioMixerGroup? Group { get; set; }

    /// <summary>False while paused.</summary>
    public bool IsPlaying => voice is { IsPlaying: true };

    internal bool IsPaused => isPaused;

    static AudioSystem Audio => Runtime.Current.Audio;

    /// <summary>From the start, or from where it was paused.</summary>
    public void Play()
    {
        if (Clip == null || !IsActiveAndEnabled)
        {
            isPaused = false;
            return;
        }

        if (!isPaused || voice == null)
        {
            Clip.LoadData();

            // What the source has played so far may still fade away.
            voice?.Stop();
            voice = new Voice(Clip.Store);
        }

        lastPosition = Transform.Position;
        Update(0);
        Audio.Play(this, voice!);
        isPaused = false;
    }

    /// <summary>What plays, or would begin as soon as its object is shown.</summary>
    public void Pause()
    {
        isPaused |= IsPlaying || (PlaysOnStart && !IsActiveAndEnabled);
        Audio.Stop(this, voice);
    }

    public void Stop()
    {
        isPaused = false;
        Audio.Stop(this, voice);
    }

    /// <summary>Takes over place and settings for the frame.</summary>
    internal void Update(float frameTime)
    {
        if (Clip == null)
        {
            Stop();
            return;
        }

        var pitch = Bound(Pitch, 0, 16);
        var blend = Bound(SpatialBlend, 0, 1);
        var gain = Bound(Volume, 0, 1) * (Group == null ? 1 : Group.Gain);
        var (left, right) = (1f, 1f);
        if (blend > 0 && Audio.Ears is { } ears)
        {
            var way = Transform.Position - ears.Position;
            var distance = way.Length();
            gain *= 1 - blend + blend * Fade(distance);
            var side = distance > 0 ? Vector3.Dot(way / distance, ears.Right) : 0;
            (left, right) = (Math.Min(1, 1 - side), Math.Min(1, 1 + side));
            if (frameTime > 0 && distance > 0)
                pitch *= Shift((Transform.Position - lastPosition) / frameTime - Audio.EarVelocity, way / distance);
        }

        lastPosition = Transform.Position;

        // An object may stand nowhere for a moment: its sound must find back.
        Audio.Mixer.Set(voice!, new VoiceSettings(
            Bound(pitch, 0, 32), Loop, Bound(gain, 0, float.MaxValue), blend, Bound(left, 0, 1), Bound(right, 0, 1)));
    }

    private protected override void OnActivated()
    {
        if (PlaysOnStart && !isPaused)
            Play();
    }

    /// <summary>What is paused goes on later from where it was; all else begins anew.</summary>
    private protected override void OnDeactivated()
    {
        if (isPaused)
            return;
        Stop();
        voice = null;
    }

    /// <summary>Also for numbers that are none.</summary>
    static float Bound(float value, float least, float most) => value > least ? Math.Min(value, most) : least;

    float Fade(float distance)
    {
        var (near, far) = (MathF.Max(MinDistance, 1e-3f), MathF.Max(MaxDistance, MinDistance));
        return RollOff == AudioRollOff.Linear
            ? far > near ? Math.Clamp((far - distance) / (far - near), 0, 1) : distance <= near ? 1 : 0
            : near / Math.Clamp(distance, near, far);
    }

    /// <summary>Objects that jump from place to place don't whistle.</summary>
    float Shift(Vector3 velocity, Vector3 away) =>
        Math.Clamp(1 - Bound(DopplerLevel, 0, 5) * Vector3.Dot(velocity, away) / SpeedOfSound, 0.5f, 2);
}
