namespace Kelmo.Engine;

/// <summary>Where a layer of an animator stands: the state that it plays, and the one that it fades to.</summary>
internal sealed class LayerPlayer(ControllerLayer layer)
{
    readonly Pose seen = new();
    readonly FrozenPose frozen = new();
    PlayingState current = new(layer.States[0], 0);
    PlayingState next;
    double fadeSeconds;
    double faded;
    bool isSeen;
    bool isFrozen;
    ClipPlaces? currentPlaces;
    ClipPlaces? nextPlaces;

    public ControllerLayer Layer => layer;

    public float Weight { get; set; } = layer.Weight;

    public ref readonly PlayingState Current => ref current;

    /// <summary>Without a state while nothing fades.</summary>
    public ref readonly PlayingState Next => ref next;

    public bool IsFading => next.State != null;

    public float Fraction => IsFading ? (float)(faded / fadeSeconds) : 0;

    public TransitionInfo Transition => IsFading
        ? new TransitionInfo((float)fadeSeconds, Fraction, current.State!.Hash, next.State!.Hash)
        : default;

    public void Reset()
    {
        Weight = layer.Weight;
        Play(layer.States[0], 0);
    }

    public void Play(ControllerState state, double start)
    {
        current = new PlayingState(state, start);
        End();
    }

    /// <summary>A fade that breaks off another starts from what the layer shows now.</summary>
    /// <param name="start">In lengths of the state.</param>
    /// <param name="fraction">How much of the fade is over at once.</param>
    public void FadeTo(ControllerState state, double seconds, double start, double fraction)
    {
        if (!(seconds > 0) || fraction >= 1)
        {
            Play(state, start);
            return;
        }

        if (isSeen)
            Freeze();
        next = new PlayingState(state, start);
        (fadeSeconds, faded) = (seconds, seconds * Math.Max(fraction, 0));
    }

    public void Advance(double seconds, Animator owner)
    {
        // What is left keeps its mode: the next state may repeat by the same parameter.
        current.Advance(seconds, IsFading ? current.Repeats : owner.Repeats(current.State!));
        if (!IsFading)
            return;
        next.Advance(seconds, owner.Repeats(next.State!));
        faded += Math.Abs(seconds);
        if (faded < fadeSeconds)
            return;
        current = next;
        End();
    }

    /// <summary>Before poses are made: clips may have new tracks.</summary>
    public void Prepare(PoseLayout layout)
    {
        currentPlaces = current.State!.Clip is { } clip ? layout.PlacesOf(clip) : null;
        nextPlaces = next.State?.Clip is { } other ? layout.PlacesOf(other) : null;
    }

    /// <summary>Lays what the layer shows over a pose.</summary>
    /// <param name="isLowest">Such a layer covers all, whatever its weight.</param>
    public void Show(Pose pose, bool isLowest)
    {
        var weight = isLowest ? 1 : Weight;
        isSeen = false;
        if (weight <= 0 || (!IsFading && currentPlaces == null))
            return;
        var (over, other) = Runtime.Current.Animations.ScratchFor(pose);
        if (weight < 1)
        {
            over.CopyFrom(pose);
            Show(over, other);
            pose.Blend(over, weight);
        }
        else
        {
            Show(pose, other);
        }
    }

    public void TellEvents(Animator owner)
    {
        var target = owner is { FireEvents: true, IsAlive: true } ? owner.SceneObject : null;
        current.TellEvents(target);
        if (IsFading)
            next.TellEvents(target);
    }

    static void Sample(in PlayingState playing, ClipPlaces? places, Pose pose)
    {
        if (places != null)
            playing.State!.Clip!.Sample(playing.ClipTime, places, pose);
    }

    void Show(Pose pose, Pose other)
    {
        if (!IsFading)
        {
            Sample(current, currentPlaces, pose);
            return;
        }

        other.CopyFrom(pose);
        Sample(next, nextPlaces, other);
        if (isFrozen)
            frozen.LayOver(pose);
        else
            Sample(current, currentPlaces, pose);
        pose.Blend(other, Fraction);
        seen.CopyFrom(pose);
        isSeen = true;
    }

    void Freeze()
    {
        frozen.Take(seen);
        if (!isFrozen)
            frozen.Include(currentPlaces);
        frozen.Include(nextPlaces);
        (isFrozen, isSeen) = (true, false);
    }

    void End()
    {
        next = default;
        if (isFrozen)
            frozen.Clear();
        (isFrozen, isSeen) = (false, false);
    }
}
