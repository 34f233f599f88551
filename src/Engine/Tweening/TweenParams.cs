/*
 * Collects tween settings in plain fields through chained setters and writes them to a tween in
 * ApplyTo, which CopySettings calls. The setters store values as given; cleaning happens in the
 * tween's own setters when the set is applied. The constructor and Reset fill the set from the
 * options of Runtime.Current, so both need a runtime. A set keeps no tie to its tweens: changes
 * made after ApplyTo do not reach them.
 */
namespace Kelmo.Engine;

/// <summary>Settings without a tween, to be copied to any number of tweens.</summary>
public sealed class TweenParams
{
    object? id;
    object? target;
    int loops;
    /// <summary>
    /// Null until a kind is named: ApplyTo then takes the default of that moment.
    /// </summary>
    TweenLoop? loopKind;
    Ease ease;
    EaseFunction? customEase;
    /// <summary>
    /// Holds the amplitude as well, since both end in the tween's easeOvershoot.
    /// </summary>
    float? overshoot;
    float? period;
    TweenUpdate update;
    bool isIndependent;
    bool isAutoKill;
    bool isRecyclable;
    bool isRelative;
    bool isSpeedBased;
    float delay;
    TweenCallback? onStart;
    TweenCallback? onPlay;
    TweenCallback? onRewind;
    TweenCallback? onUpdate;
    TweenCallback? onStepComplete;
    TweenCallback? onComplete;
    TweenCallback? onKill;
    TweenCallback<int>? onWaypoint;

    public TweenParams() => Reset();

    /// <summary>One set for everybody; changes stay in it.</summary>
    public static TweenParams Shared { get; } = new();

    /// <summary>Back to the defaults that new tweens have now.</summary>
    public TweenParams Reset()
    {
        // Update kind, independence, auto-kill and recycling are fixed here. Ease, overshoot,
        // period and loop kind stay open until ApplyTo, so a later change of the options still
        // reaches those four.
        var defaults = Runtime.Current.Tweens.Options;
        id = target = null;
        loops = 1;
        loopKind = null;
        ease = Ease.Unset;
        customEase = null;
        overshoot = period = null;
        update = defaults.Update;
        isIndependent = defaults.IsIndependent;
        isAutoKill = defaults.AutoKill;
        isRecyclable = defaults.Recyclable;
        isRelative = isSpeedBased = false;
        delay = 0;
        onStart = onPlay = onRewind = onUpdate = onStepComplete = onComplete = onKill = null;
        onWaypoint = null;
        return this;
    }

    public TweenParams SetAutoKill(bool on = true)
    {
        isAutoKill = on;
        return this;
    }

    public TweenParams SetId(object? value)
    {
        id = value;
        return this;
    }

    public TweenParams SetTarget(object? value)
    {
        target = value;
        return this;
    }

    /// <summary>
    /// Leaving out the kind opens it again, also when an earlier call had named one.
    /// </summary>
    public TweenParams SetLoops(int count, TweenLoop? kind = null)
    {
        (loops, loopKind) = (count, kind);
        return this;
    }

    /// <summary>
    /// Drops a custom ease, and an overshoot or period left out goes back to the default.
    /// </summary>
    public TweenParams SetEase(Ease kind, float? overshootOrAmplitude = null, float? easePeriod = null)
    {
        (ease, customEase, overshoot, period) = (kind, null, overshootOrAmplitude, easePeriod);
        return this;
    }

    public TweenParams SetEase(AnimationCurve curve) => SetEase(Easing.Of(curve));

    /// <summary>
    /// Keeps the overshoot and period set before, unlike the overload for a named ease.
    /// </summary>
    public TweenParams SetEase(EaseFunction? function)
    {
        (ease, customEase) = (Ease.Custom, function);
        return this;
    }

    public TweenParams SetRecyclable(bool on = true)
    {
        isRecyclable = on;
        return this;
    }

    public TweenParams SetUpdate(bool independent)
    {
        isIndependent = independent;
        return this;
    }

    /// <summary>
    /// Leaving out the flag turns independence off, while SetUpdate on a tween with a kind alone
    /// keeps it.
    /// </summary>
    public TweenParams SetUpdate(TweenUpdate kind, bool independent = false)
    {
        (update, isIndependent) = (kind, independent);
        return this;
    }

    public TweenParams OnStart(TweenCallback? callback)
    {
        onStart = callback;
        return this;
    }

    public TweenParams OnPlay(TweenCallback? callback)
    {
        onPlay = callback;
        return this;
    }

    public TweenParams OnRewind(TweenCallback? callback)
    {
        onRewind = callback;
        return this;
    }

    public TweenParams OnUpdate(TweenCallback? callback)
    {
        onUpdate = callback;
        return this;
    }

    public TweenParams OnStepComplete(TweenCallback? callback)
    {
        onStepComplete = callback;
        return this;
    }

    public TweenParams OnComplete(TweenCallback? callback)
    {
        onComplete = callback;
        return this;
    }

    public TweenParams OnKill(TweenCallback? callback)
    {
        onKill = callback;
        return this;
    }

    public TweenParams OnWaypoint(TweenCallback<int>? callback)
    {
        onWaypoint = callback;
        return this;
    }

    /// <summary>
    /// Stored raw: -1 stays -1 here and becomes 0 in the tween.
    /// </summary>
    public TweenParams SetDelay(float seconds)
    {
        delay = seconds;
        return this;
    }

    public TweenParams SetRelative(bool on = true)
    {
        isRelative = on;
        return this;
    }

    public TweenParams SetSpeedBased(bool on = true)
    {
        isSpeedBased = on;
        return this;
    }

    /// <summary>A shortcut's tween keeps its target unless the set names one.</summary>
    internal void ApplyTo(Tween tween)
    {
        var defaults = Runtime.Current.Tweens.Options;
        // Nulls are copied too, so a set without an id or a callback clears that of the tween.
        // timeScale, intId, stringId and onPause are left alone.
        tween.id = id;
        tween.target = target ?? tween.target;
        tween.easeOvershoot = overshoot ?? defaults.Overshoot;
        tween.easePeriod = period ?? defaults.Period;
        (tween.onPlay, tween.onRewind, tween.onUpdate) = (onPlay, onRewind, onUpdate);
        (tween.onStepComplete, tween.onComplete, tween.onKill) = (onStepComplete, onComplete, onKill);
        tween.onWaypoint = onWaypoint;
        // The chain uses the setters of TweenExtensions, so a locked tween takes the ease and
        // update settings but keeps its loops, delay, relative and speed. An ease left Unset
        // becomes Linear for a sequence and the default ease for other tweens.
        tween.OnStart(onStart)
            .SetEase(ease == Ease.Unset ? tween is Sequence ? Ease.Linear : defaults.Ease : ease)
            .SetUpdate(update, isIndependent)
            .SetAutoKill(isAutoKill)
            .SetRecyclable(isRecyclable)
            .SetLoops(loops, loopKind ?? defaults.Loop)
            .SetDelay(delay)
            .SetRelative(isRelative)
            .SetSpeedBased(isSpeedBased);
        // Has to follow the chain: its SetEase with a named ease clears CustomEase and would wipe
        // the function.
        if (customEase != null)
            tween.SetEase(customEase);
    }
}
