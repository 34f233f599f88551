using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Plays music, effects and the sounds of objects. Effects have 28 sources that callers name, and four for all who
/// name none: while these are busy, more such effects are dropped. Sounds bear the names of their bundles; letter case
/// does not count.
/// </summary>
public sealed class SoundManager : Singleton<SoundManager>
{
    const int SourceCount = 32;
    const int NamedCount = 28;

    static readonly ClientValue<AudioSource?> musicSource = new(default(AudioSource?));

    readonly Dictionary<string, AudioClip> clips = new(StringComparer.OrdinalIgnoreCase);
    readonly AudioSource[] effectSources = new AudioSource[SourceCount];

    /// <summary>
    /// The last clip that each source waits for. One that comes when nobody waits for it any more is not played.
    /// </summary>
    readonly Dictionary<AudioSource, Request> awaited = [];

    /// <summary>The music of all managers is that of the last one made.</summary>
    public SoundManager()
    {
        var listener = new SceneObject("SoundListener");
        EngineObject.Keep(listener);
        listener.AddComponent<AudioListener>().FollowsMainCamera = true;
        musicSource.Value = ChildOf(listener, "Music").AddComponent<AudioSource>();
        musicSource.Value.Loop = true;
        var effects = ChildOf(listener, "Effects");
        for (var i = 0; i < SourceCount; i++)
            effectSources[i] = effects.AddComponent<AudioSource>();
    }

    public void SetMusicVolume(float volume) => musicSource.Value!.Volume = volume;

    public void SetEffectVolume(float volume)
    {
        foreach (var source in effectSources)
            source.Volume = volume;
    }

    /// <summary>The music can go on.</summary>
    public void HaltMusic() => Tell(musicSource.Value!, Halt);

    public void StopAll()
    {
        foreach (var source in effectSources)
            Silence(source);
        StopMusic();
    }

    public void PauseAll()
    {
        foreach (var source in effectSources)
            Pause(source);
        Pause(musicSource.Value!);
    }

    /// <summary>What was paused goes on; what has ended stays silent.</summary>
    public void ResumeAll()
    {
        foreach (var source in effectSources.Append(musicSource.Value!))
        {
            Tell(source, static source =>
            {
                if (source.CanGoOn)
                    source.Play();
            });
        }
    }

    /// <summary>Forgets the clips; who plays one goes on.</summary>
    public void ClearClipCache() => clips.Clear();

    public void SetEffectsEnabled(bool isEnabled)
    {
        foreach (var source in effectSources)
        {
            source.Enabled = isEnabled;
            source.Clip = null;
        }
    }

    public void SetMusicEnabled(bool isEnabled) => musicSource.Value!.Enabled = isEnabled;

    /// <summary>An index of 0 to 27 names a source; any other takes one that is free.</summary>
    public void PlayEffect(string? name, bool loop, int index = -1)
    {
        if (string.IsNullOrEmpty(name))
            return;
        var source = index is >= 0 and < NamedCount
            ? effectSources[index]
            : effectSources.Skip(NamedCount).FirstOrDefault(IsFree);
        if (source == null)
            return;
        Route(source, AudioMixerManager.EffectGroup);
        Play(source, name, loop);
    }

    public void PauseEffect(int index)
    {
        if (index is >= 0 and < SourceCount)
            Pause(effectSources[index]);
    }

    public void StopEffect(int index)
    {
        if (index is >= 0 and < SourceCount)
            StopPlaying(effectSources[index]);
    }

    /// <summary>The old music goes on until the new one is there.</summary>
    public void PlayMusic(string? name, bool loop)
    {
        Route(musicSource.Value!, AudioMixerManager.MusicGroup);
        var source = musicSource.Value!;
        Load(name, source, clip => Play(source, clip, loop));
    }

    public void PauseMusic() => Pause(musicSource.Value!);

    public void StopMusic() => Silence(musicSource.Value!);

    public void ResumeMusic() => Resume(musicSource.Value!);

    public void PlayOnObject(SceneObject? target, string? name, bool loop)
    {
        if (target == null || string.IsNullOrEmpty(name))
            return;
        var source = target.FindComponent<AudioSource>();
        if (source == null)
            source = target.AddComponent<AudioSource>();
        source.Volume = 1;
        Play(source, name, loop, isKept: !loop);
    }

    public void StopObjectSound(SceneObject target) => StopPlaying(target.FindComponent<AudioSource>());

    public void PauseObjectSound(SceneObject target) => Pause(target.FindComponent<AudioSource>());

    public void PlayObjectSound(SceneObject target) => Resume(target.FindComponent<AudioSource>());

    /// <summary>
    /// Destroys the clips that nobody plays. Music stops: it is never among them. A piece that still loads will play.
    /// </summary>
    public void ReleaseClips()
    {
        if (clips.Count == 0)
            return;
        musicSource.Value!.Stop();
        musicSource.Value.Clip = null;
        foreach (var source in effectSources)
        {
            if (!source.IsPlaying)
                source.Clip = null;
        }

        var playing = Resources.FindAll(typeof(AudioSource)).Cast<AudioSource>()
            .Where(static source => source.IsPlaying || source.CanGoOn || source.PlaysOnStart)
            .Select(static source => source.Clip).ToHashSet();
        foreach (var (name, clip) in clips.ToArray())
        {
            if (playing.Contains(clip))
                continue;
            clips.Remove(name);
            EngineObject.DestroyNow(clip, assets: true);
        }
    }

    /// <summary>A sound at a place, for ever. Louder from the inner distance on, silent beyond the outer one.</summary>
    public void PlayAt(string? name, Vector3 position, float maxDistance, float minDistance) =>
        PositionalSound.Load(name, position, maxDistance, minDistance);

    public void DestroyPositionalSounds() => PositionalSound.DestroyAll();

    internal void ReleaseClipsOnSceneChange()
    {
        ClientLog.Info("The scene changes: sounds that nobody plays are let go");
        ReleaseClips();
    }

    /// <summary>Calls back with the clip, or with none when there is no such sound.</summary>
    internal static void LoadClip(string? name, DownloadPriority priority, Action<AudioClip?> loaded)
    {
        if (string.IsNullOrEmpty(name))
            return;
        name = name.ToLowerInvariant();
        var path = ClientPaths.ResourceUrl($"sound/{name}{PackageLayout.BundleExtension}");
        var batch = BatchManager.Current.CreateBatch(batch =>
        {
            if (!LoadBatch.CheckSucceeded(batch))
            {
                loaded(null);
                return;
            }

            loaded(
                batch.Handles[0].Loader.LoadAsset(name[(name.LastIndexOf('/') + 1)..], typeof(AudioClip)) as AudioClip);
        });
        batch.Name = path;
        BatchManager.Current.AddToBatch(batch, path, priority);
        batch.Seal();
    }

    static SceneObject ChildOf(SceneObject parent, string name)
    {
        var child = new SceneObject(name);
        child.Transform.SetParent(parent.Transform, false);
        return child;
    }

    static void Route(AudioSource source, string group)
    {
        if (!AudioMixerManager.Current.RouteToGroup(source, group))
            EngineLog.Write($"The mixer has no group {group}", LogKind.Warning);
    }

    bool IsFree(AudioSource source) => source.IsActiveAndEnabled && !source.IsPlaying && !awaited.ContainsKey(source);

    void Play(AudioSource source, string name, bool loop, bool isKept = true)
    {
        if (clips.GetValueOrDefault(name).IfCurrent() is { } known)
        {
            awaited.Remove(source);
            Play(source, known, loop);
            return;
        }

        Load(name, source, clip =>
        {
            if (isKept)
                clips[name] = clip;
            Play(source, clip, loop);
        });
    }

    void Load(string? name, AudioSource source, Action<AudioClip> loaded)
    {
        if (string.IsNullOrEmpty(name))
            return;
        var request = awaited[source] = new Request();
        LoadClip(name, DownloadPriority.DownloadPRI_Superlative_Sync, clip =>
        {
            if (awaited.GetValueOrDefault(source) != request)
                return;
            awaited.Remove(source);
            if (source == null)
            {
                ClientLog.Warning("Who wanted to play {0} is gone", name);
                return;
            }

            if (clip == null)
                return;
            loaded(clip);
            request.Orders?.Invoke(source);
        });
    }

    /// <summary>From the start, also on a source that was paused in the same clip.</summary>
    static void Play(AudioSource source, AudioClip clip, bool loop)
    {
        source.Stop();
        source.Clip = clip;
        source.Loop = loop;
        Begin(source);
    }

    static void Begin(AudioSource source)
    {
        source.Play();

        // Else whoever is shown again repeats the last sound that was heard of him.
        source.PlaysOnStart = source.Loop || !source.IsPlaying || source == musicSource.Value;
    }

    void Pause(AudioSource? source)
    {
        if (source != null)
            Tell(source, static source => source.Pause());
    }

    void Resume(AudioSource? source)
    {
        if (source == null)
            return;
        Tell(source, static source =>
        {
            if (source.Clip != null)
                Begin(source);
        });
    }

    /// <summary>For what plays now, and again for what is still loading as soon as it is there.</summary>
    void Tell(AudioSource source, Action<AudioSource> order)
    {
        awaited.GetValueOrDefault(source)?.Orders += order;
        order(source);
    }

    /// <summary>Or what would begin once it is loaded, resumed or shown. What is silent already can be played again.</summary>
    void StopPlaying(AudioSource? source)
    {
        if (source == null)
            return;
        var kept = source.IsPlaying ? null : source.Clip;
        Silence(source);
        source.Clip = kept;
    }

    /// <summary>Nothing is left that could be resumed.</summary>
    void Silence(AudioSource source)
    {
        awaited.Remove(source);
        Halt(source);
        source.Clip = null;
    }

    /// <summary>Neither goes on nor comes back with its object until it is played.</summary>
    static void Halt(AudioSource source)
    {
        source.Stop();
        source.PlaysOnStart = false;
    }

    sealed class Request
    {
        /// <summary>What the source was told meanwhile.</summary>
        public Action<AudioSource>? Orders { get; set; }
    }
}
