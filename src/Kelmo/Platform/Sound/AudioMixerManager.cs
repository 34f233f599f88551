/*
 * Loads the mixer from an embedded resource, indexes its groups by name so that sources can be
 * routed to them, and lowers music and effects during a voice. BeginVoice stores the current
 * levels and fades down, EndVoice fades back up, and SetDuckingAllowed(false) restores the levels
 * at once. These calls share the stored levels, the ducked flag and two routine handles; a new
 * fade stops the one before it, so two never write the levels together.
 */
using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The groups into which sounds are routed, with their volumes; music and effects grow softer while a voice speaks.
/// </summary>
public sealed class AudioMixerManager : Singleton<AudioMixerManager>
{
    public const string MusicGroup = "Music";
    public const string EffectGroup = "Effects";

    const string MusicVolume = "BGM_VOLUME";
    const string EffectVolume = "SFX_VOLUME";
    /// <summary>
    /// Decibels for a linear volume of zero or less, which has no finite logarithm. Above zero the
    /// formula applies: 1 gives 0 dB, 0.5 about -6 dB.
    /// </summary>
    const float Silence = -80;
    const float DuckedLevel = -30;
    const float FadeSeconds = 0.1f;
    /// <summary>
    /// Longer than FadeSeconds, so the stored levels are dropped only after the fade back has had
    /// time to end.
    /// </summary>
    const float SettleSeconds = 0.2f;

    readonly Dictionary<string, AudioMixerGroup> groups = new(StringComparer.Ordinal);
    bool isDuckingAllowed = true;
    /// <summary>
    /// Turns false as soon as the voice ends, while the stored levels stay until settling is over.
    /// </summary>
    bool isDucked;
    (float Music, float Effects)? saved;
    Routine? fade;
    Routine? settling;

    public AudioMixerManager()
    {
        using var file = typeof(AudioMixerManager).Assembly.GetManifestResourceStream("mixer.json")!;
        Mixer = AudioMixer.Parse(new StreamReader(file).ReadToEnd());
        // Of two groups with the same name, the later one stays in the table.
        foreach (var group in Mixer.FindGroups(""))
            groups[group.Name] = group;
        ClientLog.Info("The mixer has {0} groups", groups.Count);
    }

    public AudioMixer Mixer { get; }

    /// <summary>None, after a warning, for a name that the mixer does not have.</summary>
    public AudioMixerGroup? GetGroup(string name)
    {
        if (!groups.TryGetValue(name, out var group))
            ClientLog.Warning("The mixer has no group {0}", name);
        return group;
    }

    public bool RouteToGroup(AudioSource? source, string name)
    {
        if (source == null || !groups.TryGetValue(name, out var group))
            return false;
        source.Group = group;
        return true;
    }

    /// <summary>In decibels. False for a name that the mixer does not have.</summary>
    public bool SetParameter(string name, float value) => Mixer.SetFloat(name, value);

    public bool GetParameter(string name, out float value) => Mixer.GetFloat(name, out value);

    /// <summary>1 leaves sounds as they are, 0 is silence.</summary>
    public bool SetVolumeLinear(string name, float volume) =>
        SetParameter(name, volume > 0 ? 20 * MathF.Log10(volume) : Silence);

    public void SetEffectVolume(float volume) => SetVolumeLinear(EffectVolume, volume);

    /// <summary>A voice begins to speak.</summary>
    public void BeginVoice()
    {
        if (!isDuckingAllowed)
            return;
        Stop(ref settling);
        // Levels are read only when none are stored. If music at -5 dB is halfway back from -30,
        // the mixer reads -17.5; storing that would make the music softer after each voice.
        saved ??= Levels;
        isDucked = true;
        StartFade(saved.Value, (DuckedLevel, DuckedLevel));
    }

    /// <summary>It has ended. One that begins soon after finds the old volumes again.</summary>
    public void EndVoice()
    {
        if (!isDuckingAllowed || !isDucked || saved is not { } former)
            return;
        isDucked = false;
        StartFade(Levels, former);
        Stop(ref settling);
        settling = ClientRoutines.Start(Settle());
    }

    public void SetDuckingAllowed(bool isAllowed)
    {
        isDuckingAllowed = isAllowed;
        if (isAllowed || saved is not { } former)
            return;
        // Both routines must stop first: a running fade would overwrite the restored levels on its
        // next step.
        Stop(ref fade);
        Stop(ref settling);
        Levels = former;
        (isDucked, saved) = (false, null);
    }

    /// <summary>Decibels.</summary>
    (float Music, float Effects) Levels
    {
        get
        {
            GetParameter(MusicVolume, out var music);
            GetParameter(EffectVolume, out var effects);
            return (music, effects);
        }

        set
        {
            SetParameter(MusicVolume, value.Music);
            SetParameter(EffectVolume, value.Effects);
        }
    }

    /// <summary>
    /// Takes the field by reference to clear it. Routines that end by themselves leave their handle
    /// in the field, so a finished one can be passed on here.
    /// </summary>
    static void Stop(ref Routine? routine)
    {
        if (routine != null)
            ClientRoutines.Stop(routine);
        routine = null;
    }

    void StartFade((float Music, float Effects) from, (float Music, float Effects) to)
    {
        Stop(ref fade);
        ClientLog.Info("Music and effects go from {0} to {1} dB", from, to);
        fade = ClientRoutines.Start(Fade(from, to));
    }

    IEnumerator Fade((float Music, float Effects) from, (float Music, float Effects) to)
    {
        var start = GameClock.Time;
        while (GameClock.Time < start + FadeSeconds)
        {
            var part = Math.Clamp((GameClock.Time - start) / FadeSeconds, 0, 1);
            Levels = (from.Music + (to.Music - from.Music) * part, from.Effects + (to.Effects - from.Effects) * part);
            yield return null;
        }

        // The loop ends at the first frame past the time, usually short of the target, so the
        // exact level is set here.
        Levels = to;
    }

    IEnumerator Settle()
    {
        yield return new WaitSeconds(SettleSeconds);
        saved = null;
    }
}
