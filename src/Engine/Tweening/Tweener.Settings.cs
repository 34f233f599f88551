/*
 * Lets scripts change the settings of a tween they hold, or of none, through static calls. A call
 * hands the tween and its arguments unchanged to the TweenExtensions method of the same name and
 * returns the result, so it can be nested in the next call. Nothing is checked or stored here,
 * which leaves the treatment of null and the rules of each setting to TweenExtensions. A new
 * setting needs the same pair: the work there and a forwarder here.
 */
namespace Kelmo.Engine;

/// <content>The settings as scripts call them: without a tween they do nothing and give nothing.</content>
public abstract partial class Tweener
{
    /// <summary>
    /// Some tweens refuse this: SwingTweener sets IsSpeedBased back to false when it begins, and
    /// TurnTweener does so when it has swings.
    /// </summary>
    public static Tweener? SetSpeedBased(Tweener? tweener, bool on = true) =>
        TweenExtensions.SetSpeedBased(tweener, on);

    /// <summary>
    /// What it means depends on the tween. PathCurve adds the start to each point of a relative
    /// path, SwingTweener then takes its row as offsets already, and TurnTweener clears the flag as
    /// it begins.
    /// </summary>
    public static Tweener? SetRelative(Tweener? tweener, bool on = true) =>
        TweenExtensions.SetRelative(tweener, on);

    public static Tweener? SetDelay(Tweener? tweener, float delay) => TweenExtensions.SetDelay(tweener, delay);

    public static Tweener? CopySettings(Tweener? tweener, TweenParams? settings) =>
        TweenExtensions.CopySettings(tweener, settings);

    public static Tweener? CopySettings(Tweener? tweener, Tween? other) =>
        TweenExtensions.CopySettings(tweener, other);

    /// <summary>
    /// PathTweener gives the callback the index of the point passed, counted from 0 without the
    /// start or the controls. Passing the first point gives 0, and going back over it gives 0
    /// again.
    /// </summary>
    public static Tweener? OnWaypoint(Tweener? tweener, TweenCallback<int>? callback) =>
        TweenExtensions.OnWaypoint(tweener, callback);

    public static Tweener? OnKill(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnKill(tweener, callback);

    public static Tweener? OnComplete(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnComplete(tweener, callback);

    public static Tweener? OnStepComplete(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnStepComplete(tweener, callback);

    public static Tweener? OnUpdate(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnUpdate(tweener, callback);

    public static Tweener? OnRewind(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnRewind(tweener, callback);

    public static Tweener? OnPause(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnPause(tweener, callback);

    public static Tweener? OnPlay(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnPlay(tweener, callback);

    public static Tweener? OnStart(Tweener? tweener, TweenCallback? callback) =>
        TweenExtensions.OnStart(tweener, callback);

    public static Tweener? SetUpdate(Tweener? tweener, TweenUpdate kind) =>
        TweenExtensions.SetUpdate(tweener, kind);

    /// <summary>
    /// Only the flag is passed on here; the overload with both arguments sets the kind in the same
    /// call.
    /// </summary>
    public static Tweener? SetUpdate(Tweener? tweener, bool isIndependent) =>
        TweenExtensions.SetUpdate(tweener, isIndependent);

    public static Tweener? SetUpdate(Tweener? tweener, TweenUpdate kind, bool isIndependent) =>
        TweenExtensions.SetUpdate(tweener, kind, isIndependent);

    public static Tweener? SetRecyclable(Tweener? tweener, bool on = true) =>
        TweenExtensions.SetRecyclable(tweener, on);

    public static Tweener? SetEase(Tweener? tweener, EaseFunction? function) =>
        TweenExtensions.SetEase(tweener, function);

    public static Tweener? SetEase(Tweener? tweener, AnimationCurve curve) =>
        TweenExtensions.SetEase(tweener, curve);

    public static Tweener? SetEase(Tweener? tweener, Ease ease) => TweenExtensions.SetEase(tweener, ease);

    public static Tweener? SetEase(Tweener? tweener, Ease ease, float overshoot) =>
        TweenExtensions.SetEase(tweener, ease, overshoot);

    public static Tweener? SetEase(Tweener? tweener, Ease ease, float amplitude, float period) =>
        TweenExtensions.SetEase(tweener, ease, amplitude, period);

    public static Tweener? SetLoops(Tweener? tweener, int count) => TweenExtensions.SetLoops(tweener, count);

    public static Tweener? SetLoops(Tweener? tweener, int count, TweenLoop kind) =>
        TweenExtensions.SetLoops(tweener, count, kind);

    public static Tweener? SetTarget(Tweener? tweener, object? target) =>
        TweenExtensions.SetTarget(tweener, target);

    public static Tweener? Link(Tweener? tweener, SceneObject? scene, TweenLink behaviour = TweenLink.KillOnDestroy) =>
        TweenExtensions.Link(tweener, scene, behaviour);

    /// <summary>
    /// The compiler picks the overload by the declared type of the id: an int comes here, but the
    /// same number held in an object variable goes to the object overload.
    /// </summary>
    public static Tweener? SetId(Tweener? tweener, int id) => TweenExtensions.SetId(tweener, id);

    /// <summary>
    /// A bare null as id also lands here, since string is more specific than object.
    /// </summary>
    public static Tweener? SetId(Tweener? tweener, string? id) => TweenExtensions.SetId(tweener, id);

    public static Tweener? SetId(Tweener? tweener, object? id) => TweenExtensions.SetId(tweener, id);

    public static Tweener? SetAutoKill(Tweener? tweener, bool on = true) =>
        TweenExtensions.SetAutoKill(tweener, on);
}
