/*
 * Writes settings into a tween: a method tests it, assigns the value and returns its argument. The
 * pattern with IsActive is false for null too, so a chain runs through without a tween. Speed,
 * relative, delay and loops also need IsLocked to be false, because the first move or a sequence
 * has by then used them; the other settings can change while the tween runs. The generic T hands
 * back the caller's own type, so a Tweener stays one along the chain.
 */
namespace Kelmo.Engine;

/// <summary>
/// Settings and controls of single tweens for C#. No tween and ended ones are left alone, and the tween comes back, so
/// calls chain.
/// </summary>
public static class TweenExtensions
{
    public static T SetSpeedBased<T>(this T tween, bool on = true) where T : Tween?
    {
        // Nest measures a speed-based tween before it sets Parent; the lock then keeps the length
        // that the sequence counts on.
        if (tween is { IsActive: true, IsLocked: false })
            tween.IsSpeedBased = on;
        return tween;
    }

    public static T SetRelative<T>(this T tween, bool on = true) where T : Tween?
    {
        if (tween is { IsActive: true, IsLocked: false })
            tween.IsRelative = on;
        return tween;
    }

    public static T SetDelay<T>(this T tween, float delay) where T : Tween?
    {
        // Clean turns -2 and NaN into 0 and cuts 2e9 to 1e9 seconds.
        if (tween is { IsActive: true, IsLocked: false })
            tween.Delay = (float)Tween.Clean(delay);
        return tween;
    }

    public static T CopySettings<T>(this T tween, TweenParams? settings) where T : Tween?
    {
        if (tween is { IsActive: true })
            settings?.ApplyTo(tween);
        return tween;
    }

    /// <summary>Everything but the target, which names what the other tween changes.</summary>
    public static T CopySettings<T>(this T tween, Tween? other) where T : Tween?
    {
        // CopyFrom sets loops, delay, relative and speed through the methods here, so a locked
        // tween keeps its own and takes the rest.
        if (tween is { IsActive: true } && other != null)
            tween.CopyFrom(other);
        return tween;
    }

    public static T OnWaypoint<T>(this T tween, TweenCallback<int>? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onWaypoint = callback;
        return tween;
    }

    /// <summary>
    /// A new callback replaces the one before, and null removes it. Kill clears IsActive before it
    /// calls this one, so settings made inside it no longer reach the tween.
    /// </summary>
    public static T OnKill<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onKill = callback;
        return tween;
    }

    public static T OnComplete<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onComplete = callback;
        return tween;
    }

    /// <summary>
    /// One forward move that passes 3 loop ends calls it 3 times, up to MostLoopsAtOnce.
    /// </summary>
    public static T OnStepComplete<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onStepComplete = callback;
        return tween;
    }

    public static T OnUpdate<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onUpdate = callback;
        return tween;
    }

    public static T OnRewind<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onRewind = callback;
        return tween;
    }

    /// <summary>
    /// Pause calls it; stopping at the end or through Rewind does not.
    /// </summary>
    public static T OnPause<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onPause = callback;
        return tween;
    }

    public static T OnPlay<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.onPlay = callback;
        return tween;
    }

    /// <summary>
    /// Seek calls it on the first move with callbacks, before a tween that has not begun reads its
    /// start values. PlayedOnce is already true then, so the settings that need an unlocked tween
    /// no longer change inside it.
    /// </summary>
    public static T OnStart<T>(this T tween, TweenCallback? callback) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.OnStartCallback = callback;
        return tween;
    }

    public static T SetUpdate<T>(this T tween, TweenUpdate kind) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.UpdateKind = kind;
        return tween;
    }

    public static T SetUpdate<T>(this T tween, bool isIndependent) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.IsIndependent = isIndependent;
        return tween;
    }

    public static T SetUpdate<T>(this T tween, TweenUpdate kind, bool isIndependent) where T : Tween? =>
        tween.SetUpdate(kind).SetUpdate(isIndependent);

    public static T SetRecyclable<T>(this T tween, bool on = true) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.IsRecyclable = on;
        return tween;
    }

    public static T SetEase<T>(this T tween, EaseFunction? function) where T : Tween?
    {
        if (tween is { IsActive: true })
            (tween.EaseKind, tween.CustomEase) = (Ease.Custom, function);
        return tween;
    }

    public static T SetEase<T>(this T tween, AnimationCurve curve) where T : Tween? => tween.SetEase(Easing.Of(curve));

    public static T SetEase<T>(this T tween, Ease ease) where T : Tween?
    {
        // Clears CustomEase because Eased prefers it whenever it is set: left in place, it would
        // hide the named ease.
        if (tween is { IsActive: true })
            (tween.EaseKind, tween.CustomEase) = (ease, null);
        return tween;
    }

    public static T SetEase<T>(this T tween, Ease ease, float overshoot) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.easeOvershoot = overshoot;
        return tween.SetEase(ease);
    }

    public static T SetEase<T>(this T tween, Ease ease, float amplitude, float period) where T : Tween?
    {
        // The amplitude goes into easeOvershoot by way of the next overload: amplitude 1.5 and
        // period 0.3 end as easeOvershoot 1.5 and easePeriod 0.3.
        if (tween is { IsActive: true })
            tween.easePeriod = period;
        return tween.SetEase(ease, amplitude);
    }

    /// <summary>-1 = without end.</summary>
    public static T SetLoops<T>(this T tween, int count) where T : Tween?
    {
        // 0 becomes 1, 3 stays 3 and -5 becomes -1, which makes FullLength infinite if a loop has
        // any length.
        if (tween is { IsActive: true, IsLocked: false })
            tween.Loops = count == 0 ? 1 : Math.Max(count, -1);
        return tween;
    }

    public static T SetLoops<T>(this T tween, int count, TweenLoop kind) where T : Tween?
    {
        if (tween is { IsActive: true, IsLocked: false })
            tween.LoopKind = kind;
        return tween.SetLoops(count);
    }

    public static T SetTarget<T>(this T tween, object? target) where T : Tween?
    {
        // The target also bears on the tween's life: if it is an EngineObject that is no longer
        // alive, the next step ends the tween, even a paused one.
        if (tween is { IsActive: true })
            tween.target = target;
        return tween;
    }

    /// <summary>Lets the life of a scene object rule the tween. A missing object links nothing.</summary>
    public static T Link<T>(this T tween, SceneObject? scene, TweenLink behaviour = TweenLink.KillOnDestroy) where T : Tween?
    {
        // A missing scene leaves an earlier link in place.
        if (tween is { IsActive: true } && scene != null)
            tween.SetLink(scene, behaviour);
        return tween;
    }

    public static T SetId<T>(this T tween, int id) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.intId = id;
        return tween;
    }

    public static T SetId<T>(this T tween, string? id) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.stringId = id;
        return tween;
    }

    public static T SetId<T>(this T tween, object? id) where T : Tween?
    {
        if (tween is { IsActive: true })
            tween.id = id;
        return tween;
    }

    public static T SetAutoKill<T>(this T tween, bool on = true) where T : Tween?
    {
        // EndWhenDone reads it when a tween outside a sequence completes; when off, the finished
        // tween stays active and can be rewound or restarted.
        if (tween is { IsActive: true })
            tween.IsAutoKill = on;
        return tween;
    }
}
