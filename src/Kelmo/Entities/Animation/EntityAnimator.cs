using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Plays the clips of one entity by name. Without a model, or for a clip that it lacks, nothing moves.
/// </summary>
sealed partial class EntityAnimator : EntityPart
{
    /// <summary>The state in which a model stands still; no clip bears its name.</summary>
    const string EmptyState = "empty";

    Animator? animator;
    AnimationWrapMode wrapMode;
    float speed = 1;
    int layer;
    int startFrame = -1;

    /// <summary>What was asked for last, whether there is such a clip or not.</summary>
    public string CurrentName { get; private set; } = "";

    /// <summary>Of the clip played last, in its lengths; goes on growing past 1.</summary>
    public float NormalizedTime
    {
        get
        {
            if (animator == null)
            {
                ClientLog.Error("Without an animator no animation has a time.");
                return 0;
            }

            return TimeOn(0);
        }
    }

    public override void OnModelShown() => animator = Model.Animator;

    /// <summary>False when nothing has changed: no name, no model yet, or the loop that runs already.</summary>
    /// <param name="startTime">In lengths of the clip.</param>
    /// <param name="fadeTime">In lengths of the clip that plays now.</param>
    public bool Play(
        string? name, float startTime, AnimationWrapMode wrap, CrossFadeMode fade, float fadeTime, int onLayer)
    {
        if (string.IsNullOrEmpty(name) || Model.IsEmpty)
            return false;
        if (wrap == AnimationWrapMode.Default)
            wrap = AnimationWrapMode.HoldEnd;
        var isSameLoop = wrap == AnimationWrapMode.Loop && wrapMode == wrap && name == CurrentName;
        if (isSameLoop && (animator == null || Repeats(layer)))
            return false;

        if (HasClip(name))
        {
            if (fade == CrossFadeMode.False || CurrentName.Length == 0)
                animator!.Play(name, onLayer, startTime);
            else
                animator!.CrossFade(name, fadeTime, onLayer, startTime);
            animator.Speed = 1;
            layer = FindLayer(name, onLayer);
            SetRepeats(layer, wrap == AnimationWrapMode.Loop);
        }
        else
        {
            Entity.Warn("it has no animation " + name);
            SetRepeats(Math.Max(onLayer, 0), false);
        }

        (CurrentName, wrapMode, speed, startFrame) = (name, wrap, 1, GameClock.FrameCount);
        RearmCallbacks();
        Entity.RemoveAnimEffects();
        return true;
    }

    /// <summary>From its start, at the speed and in the mode of the clip before.</summary>
    public void PlayDirect(string? name)
    {
        if (!HasClip(name))
            return;
        CurrentName = name!;
        layer = 0;
        animator!.Play(name!, 0);
        RearmCallbacks();
        Entity.RemoveAnimEffects();
    }

    /// <summary>Fades for the looks alone: the clip before remains the current one.</summary>
    public void CrossFade(string? name, float fadeTime)
    {
        if (HasClip(name))
            animator!.CrossFade(name!, fadeTime, 0);
    }

    public void SetSpeed(float value)
    {
        if (animator == null)
            return;
        animator.Speed = value;
        speed = value;
    }

    public void Pause()
    {
        if (animator != null)
            animator.Speed = 0;
    }

    /// <summary>At the speed before the pause.</summary>
    public void Resume() => SetSpeed(speed);

    public void SetEnabled(bool enabled)
    {
        if (animator != null)
            animator.Enabled = enabled;
    }

    public bool HasClip(string? name) =>
        animator != null && !string.IsNullOrEmpty(name) && (name == EmptyState || FindClip(name) != null);

    /// <summary>In seconds; 0 for an unknown clip.</summary>
    public float GetClipLength(string? name) => FindClip(name) is { } clip ? clip.Length : 0;

    AnimationClip? FindClip(string? name)
    {
        if (animator == null || animator.Controller is not { } controller)
            return null;
        foreach (var clip in controller.Clips)
            if (clip.Name == name)
                return clip;
        return null;
    }

    /// <summary>Below 0 the first one that has the clip is meant.</summary>
    int FindLayer(string clip, int wanted)
    {
        if (wanted >= 0)
            return wanted;
        var found = 0;
        while (found < animator!.LayerCount - 1 && !animator.HasState(found, Animator.HashOf(clip)))
            found++;
        return found;
    }

    /// <summary>Each layer has a switch that makes all its states begin again.</summary>
    string? RepeatSwitch(int ofLayer) => animator.OrNull()?.Controller is { Layers: var layers } && ofLayer < layers.Length
        ? Array.Find(layers[ofLayer].States, static state => state.LoopParameter != null)?.LoopParameter
        : null;

    bool Repeats(int onLayer) => RepeatSwitch(onLayer) is { } name && animator!.GetBool(name);

    void SetRepeats(int onLayer, bool on)
    {
        if (RepeatSwitch(onLayer) is { } name)
            animator!.SetBool(name, on);
    }

    float TimeOn(int onLayer) => animator!.InTransition(onLayer)
        ? animator.NextState(onLayer).NormalisedTime
        : animator.CurrentState(onLayer).NormalisedTime;
}
