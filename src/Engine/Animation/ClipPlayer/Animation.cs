/*
 * Mixes clips into one pose and writes it to the bones and values of the object. While switched
 * on, the component is registered with the runtime's animations; a step there advances the enabled
 * states, starts queued ones, samples the mix from the lowest layer up, then tells events and ends
 * what is over. Play, CrossFade and Blend set weights and fades, which show at the next step or
 * through a call of Sample. The states, the layout of places and the rig built on that layout are
 * shared by these steps, so places must be known before a pose is sized.
 */
using System.Collections;

namespace Kelmo.Engine;

/// <summary>Plays clips by name on the parts below its object.</summary>
public class Animation : SwitchableComponent, IAnimated
{
    const float DefaultFade = 0.3f;

    readonly List<AnimationState> states = [];
    readonly List<(AnimationState State, float Fade, AnimationPlayMode Mode)> waiting = [];
    readonly PoseLayout layout = new();
    readonly Pose pose = new();
    /// <summary>
    /// Marks, by place in the layout, what the clips of one Sample touched; cleared at its end.
    /// </summary>
    bool[] movedBones = [];
    bool[] movedValues = [];
    AnimationClip? clip;
    PoseRig? rig;
    BonePose[] known = [];

    /// <summary>Played when no name is given.</summary>
    [Stored]
    public AnimationClip? Clip
    {
        get => clip.OrNull();
        set
        {
            clip = value;
            // A state that already has this name stays, so setting the clip does not replace what
            // plays.
            if (value.OrNull() is { } added && GetClip(added.Name) == null)
                AddClip(added, added.Name);
        }
    }

    /// <summary>Each time that the component is switched on.</summary>
    [Stored]
    public bool PlayAutomatically { get; set; } = true;

    /// <summary>For clips that have none of their own. The default plays once.</summary>
    [Stored]
    public AnimationWrapMode WrapMode { get; set; }

    /// <summary>The steps of physics move the clips.</summary>
    [Stored]
    public bool AnimatePhysics { get; set; }

    /// <summary>Kept; clips move whether seen or not.</summary>
    public int CullingType { get; set; }

    public Bounds LocalBounds { get; set; }

    public bool IsPlayingAny => states.Exists(static state => state.Enabled);

    [Stored("Clips")]
    internal NamedClip[] NamedClips
    {
        get =>
        [
            .. states.Where(static state => !state.IsTemporary)
                .Select(static state => new NamedClip { Name = state.Name, Clip = state.Clip }),
        ];
        set
        {
            foreach (var one in value)
                if (one.Clip.OrNull() is { } added)
                    AddClip(added, one.Name ?? added.Name);
        }
    }

    /// <summary>How the bones stood before anything moved them. A copy of a moving object needs it.</summary>
    [Stored(Varies = true)]
    internal BonePose[] RestPose
    {
        get => rig?.Rest.Bones ?? known;
        // Set this before the first Sample, which hands it to the rig; from then on the rig's own
        // rest is what is read back.
        set => known = value;
    }

    /// <summary>The bones of <see cref="RestPose"/>: each player meets them in an order of its own.</summary>
    [Stored(Varies = true)]
    internal string[] RestPaths
    {
        get => [.. layout.Bones];
        set
        {
            // Asks for places in the stored order, so that a bone's place matches its index in the
            // rest pose. This needs a layout that no clip has used yet.
            foreach (var path in value)
                layout.PlaceOf(path);
        }
    }

    AnimatorUpdate IAnimated.Clock => AnimatePhysics ? AnimatorUpdate.FixedStep : AnimatorUpdate.Frame;

    public AnimationState? this[string name] => GetItem(name);

    public void Stop()
    {
        // What waits must go too, or the next step would start it.
        waiting.Clear();
        foreach (var state in states)
            state.Stop();
    }

    public void Stop(string name) => GetItem(name)?.Stop();

    public void Rewind()
    {
        foreach (var state in states)
            state.Time = 0;
    }

    public void Rewind(string name)
    {
        if (GetItem(name) is { } state)
            state.Time = 0;
    }

    /// <summary>Poses the object at once, as the states stand.</summary>
    public void Sample()
    {
        // Comes first because a clip may bring places that the layout lacks, and the rig, the pose
        // and the marks are sized after it. Show relies on Places being set for enabled states.
        foreach (var state in states)
            if (state.Enabled)
                state.Places = layout.PlacesOf(state.Clip);
        rig ??= new PoseRig(SceneObject, layout, known);
        rig.Complete();
        pose.CopyFrom(rig.Rest);
        Array.Resize(ref movedBones, pose.Bones.Length);
        Array.Resize(ref movedValues, pose.Values.Length);
        for (var layer = LayerAbove(int.MinValue); layer is { } shown; layer = LayerAbove(shown))
            Show(shown);
        // Bones that no shown clip touches are not written, so other code can move them.
        for (var i = 0; i < movedBones.Length; i++)
            if (movedBones[i])
                rig.WriteBone(pose, i);
        for (var i = 0; i < movedValues.Length; i++)
            if (movedValues[i])
                rig.WriteValue(pose, i);
        Array.Clear(movedBones);
        Array.Clear(movedValues);
    }

    public bool IsPlaying(string name) => GetItem(name) is { Enabled: true };

    public AnimationState? GetItem(string name) => states.Find(state => state.Name == name);

    public bool Play() => Play(AnimationPlayMode.StopSameLayer);

    public bool Play(AnimationPlayMode playMode) => Clip is { } played && Play(played.Name, playMode);

    public bool Play(string name) => Play(name, AnimationPlayMode.StopSameLayer);

    /// <summary>A clip that plays already goes on.</summary>
    public bool Play(string name, AnimationPlayMode playMode)
    {
        if (Find(name) is not { } state)
            return false;
        Begin(state, 0, playMode);
        return true;
    }

    /// <param name="fade">Seconds.</param>
    public void CrossFade(string name, float fade = DefaultFade,
        AnimationPlayMode playMode = AnimationPlayMode.StopSameLayer)
    {
        if (Find(name) is { } state)
            Begin(state, fade, playMode);
    }

    /// <summary>Brings one clip to a weight and leaves the others alone.</summary>
    public void Blend(string name, float weight = 1, float fade = DefaultFade)
    {
        if (Find(name) is not { } state)
            return;
        // Fades in from nothing; a clip that already plays goes on from its present weight.
        if (!state.Enabled)
            state.Weight = 0;
        state.Enabled = true;
        state.FadeTo(weight, fade);
    }

    /// <summary>Each call gives a state of its own, which is gone after its turn.</summary>
    public AnimationState CrossFadeQueued(
        string name,
        float fade = DefaultFade,
        AnimationQueueMode queue = AnimationQueueMode.AfterOthers,
        AnimationPlayMode playMode = AnimationPlayMode.StopSameLayer)
    {
        // A state has to be returned, so an unknown name throws here, where Play would warn and
        // give false. Speed, layer and wrap mode are copied now; later changes to the source do
        // not reach the queued state.
        var source = GetItem(name) ?? throw new ArgumentException($"{Name} has no clip {name}");
        var state = new AnimationState(this, $"{name} (queued)", source.Clip)
        {
            IsTemporary = true,
            Speed = source.Speed,
            Layer = source.Layer,
            WrapMode = source.WrapMode,
        };
        if (queue == AnimationQueueMode.AtOnce)
            BeginQueued(state, fade, playMode);
        else
            waiting.Add((state, fade, playMode));
        return state;
    }

    public AnimationState PlayQueued(
        string name,
        AnimationQueueMode queue = AnimationQueueMode.AfterOthers,
        AnimationPlayMode playMode = AnimationPlayMode.StopSameLayer) => CrossFadeQueued(name, 0, queue, playMode);

    public void AddClip(AnimationClip clip, string name)
    {
        ArgumentNullException.ThrowIfNull(clip);
        // A playing state of this name ends here without a fade; the new one starts out disabled.
        states.RemoveAll(state => state.Name == name);
        states.Add(new AnimationState(this, name, clip));
    }

    /// <summary>
    /// Adds some frames of a clip; with a loop frame, one more leads from the last back to the first.
    /// </summary>
    public void AddClip(AnimationClip clip, string name, int first, int last, bool loopFrame = false) =>
        AddClip(clip.Cut(first, last, loopFrame), name);

    public void RemoveClip(AnimationClip clip) => states.RemoveAll(state => ReferenceEquals(state.Clip, clip));

    public void RemoveClip(string name) => states.RemoveAll(state => state.Name == name);

    public int ClipCount() => states.Count(static state => !state.IsTemporary);

    /// <summary>Lets all clips of a layer take equally long, each as much as its weight tells.</summary>
    public void SynchroniseLayer(int layer)
    {
        // Takes the weighted mean of rounds per second and gives it to all. With equal weights,
        // speed 1 and lengths of 1 and 2 seconds, that is 0.5 * 1 + 0.5 * 0.5 = 0.75 rounds, so
        // the speeds become 0.75 and 1.5.
        var together = states.FindAll(state => state.Layer == layer && state.Enabled && state.Weight > 0);
        var weight = together.Sum(static state => state.Weight);
        var rounds = together.Sum(state => state.Weight / weight * state.Speed / state.Length);
        foreach (var state in together)
            state.Speed = rounds * state.Length;
    }

    /// <summary>
    /// A copy, so that callers can add or remove clips while they go through it.
    /// </summary>
    public IEnumerator States() => states.ToArray().GetEnumerator();

    public AnimationClip? GetClip(string name) => GetItem(name)?.Clip;

    /// <summary>
    /// Before the first Sample there is no rig, and nothing to put back.
    /// </summary>
    internal void WriteRest() => rig?.Write(rig.Rest);

    void IAnimated.Step(double seconds)
    {
        if (states.Count == 0)
            return;
        foreach (var state in states)
            if (state.Enabled)
                state.Advance(seconds);
        // After the advance, so that the time left is up to date, and before the pose, so that a
        // new state shows in this same step.
        StartQueued();
        if (IsPlayingAny)
            ShowAndTell();
        // Last, because a temporary state may have been ended by Finish just before.
        states.RemoveAll(static state => state.IsTemporary && !state.Enabled);
    }

    private protected override void OnActivated()
    {
        Runtime.Current.Animations.Add(this);
        if (PlayAutomatically)
            Play();
    }

    /// <summary>
    /// The states keep their times and weights, and go on from there when the component is switched
    /// on again.
    /// </summary>
    private protected override void OnDeactivated() => Runtime.Current.Animations.Remove(this);

    void ShowAndTell()
    {
        Sample();
        // Counts by index because an event may call a script that adds or removes clips, which
        // would break a foreach. Events come after the pose, so scripts find the object already
        // moved, and Finish after both, so the last moment of a clip is seen.
        for (var i = 0; i < states.Count; i++)
        {
            var state = states[i];
            if (!state.Enabled)
                continue;
            state.TellEvents(SceneObject);
            state.Finish();
        }
    }

    AnimationState? Find(string name)
    {
        var state = GetItem(name);
        if (state == null)
            EngineLog.Write($"{Name} has no clip {name}", LogKind.Warning);
        return state;
    }

    void Begin(AnimationState state, float fade, AnimationPlayMode mode)
    {
        var fadesOut = false;
        foreach (var other in states)
        {
            if (other == state || !other.Enabled || !IsStopped(other, state, mode))
                continue;
            fadesOut = true;
            if (fade > 0)
                other.FadeTo(0, fade);
            else
                other.Stop();
        }

        // With nothing to fade from, the clip is all there at once.
        if (!state.Enabled)
            state.Weight = 0;
        // The time is left alone: a stopped state stands at 0, and one that was set to a time
        // beforehand starts there.
        state.Enabled = true;
        state.FadeTo(1, fadesOut ? fade : 0);
    }

    void BeginQueued(AnimationState state, float fade, AnimationPlayMode mode)
    {
        states.Add(state);
        Begin(state, fade, mode);
    }

    /// <summary>
    /// Starts queued states in order; one that cannot begin holds back those behind it. A state
    /// begins once the clips it would end have no more left than its fade: with a fade of 0.3, a
    /// clip of 2 seconds at speed 1 lets it in at 1.7. A looping clip has endless time left, so it
    /// must be stopped first.
    /// </summary>
    void StartQueued()
    {
        while (waiting.Count > 0)
        {
            var (state, fade, mode) = waiting[0];
            foreach (var other in states)
                if (other.Enabled && IsStopped(other, state, mode) && other.Remaining > fade)
                    return;
            waiting.RemoveAt(0);
            BeginQueued(state, fade, mode);
        }
    }

    static bool IsStopped(AnimationState other, AnimationState state, AnimationPlayMode mode) =>
        mode == AnimationPlayMode.StopAll || other.Layer == state.Layer;

    /// <summary>
    /// The lowest visible layer above the given one, or null. With layers 0, 2 and 5, repeated
    /// calls give 0, 2, 5 and null.
    /// </summary>
    int? LayerAbove(int layer)
    {
        int? found = null;
        foreach (var state in states)
            if (state.Enabled && state.Weight > 0 && state.Layer > layer && (found == null || state.Layer < found))
                found = state.Layer;
        return found;
    }

    /// <summary>Lays the mean of a layer's states over the pose.</summary>
    void Show(int layer)
    {
        var (mean, single) = Runtime.Current.Animations.ScratchFor(pose);
        mean.CopyFrom(pose);
        var weight = 0f;
        foreach (var state in states)
        {
            // Written this way round, the test also passes over a weight that is not a number.
            if (!state.Enabled || !(state.Weight > 0) || state.Layer != layer)
                continue;
            weight += state.Weight;
            single.CopyFrom(pose);
            state.Sample(single);
            // Keeps a running mean. Weights 0.6 and 0.3 blend by 0.6 / 0.6 = 1, then by 0.3 / 0.9
            // = 1/3, which leaves two parts of the first clip to one of the second.
            mean.Blend(single, state.Weight / weight);
            foreach (var place in state.Places!.Bones)
                movedBones[place] = true;
            foreach (var place in state.Places.Values)
                movedValues[place] = true;
        }

        // A layer whose weights add up to 0.4 lets 60% of what lies below show through; a sum
        // above 1 covers it fully.
        pose.Blend(mean, Math.Min(weight, 1));
    }
}
