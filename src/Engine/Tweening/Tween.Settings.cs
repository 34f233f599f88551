/*
 * Offers the settings of TweenExtensions as static methods of Tween that take the tween as their
 * first argument. The methods only pass their arguments on, so the tests for null, ended and
 * locked tweens and the cleaning of values lie there. The same tween comes back typed as plain
 * Tween, so a Tweener or Sequence loses its own type in the result. A new rule for a setting
 * belongs in TweenExtensions, where both forms pick it up.
 */
namespace Kelmo.Engine;

/// <content>The settings as scripts call them: without a tween they do nothing and give nothing.</content>
public abstract partial class Tween
{
    public static Tween? SetSpeedBased(Tween? tween, bool on = true) => TweenExtensions.SetSpeedBased(tween, on);

    public static Tween? SetRelative(Tween? tween, bool on = true) => TweenExtensions.SetRelative(tween, on);

    /// <summary>
    /// Ignored once the tween has moved or lies in a sequence; Restart with a new delay can still
    /// change it after that.
    /// </summary>
    public static Tween? SetDelay(Tween? tween, float delay) => TweenExtensions.SetDelay(tween, delay);

    /// <summary>
    /// Without settings the tween stays as it is; with them, a callback that the set leaves empty
    /// is cleared in the tween.
    /// </summary>
    public static Tween? CopySettings(Tween? tween, TweenParams? settings) =>
        TweenExtensions.CopySettings(tween, settings);

    /// <summary>
    /// The other tween is read once, so later changes to it do not come over.
    /// </summary>
    public static Tween? CopySettings(Tween? tween, Tween? other) => TweenExtensions.CopySettings(tween, other);

    public static Tween? OnWaypoint(Tween? tween, TweenCallback<int>? callback) =>
        TweenExtensions.OnWaypoint(tween, callback);

    public static Tween? OnKill(Tween? tween, TweenCallback? callback) => TweenExtensions.OnKill(tween, callback);

    public static Tween? OnComplete(Tween? tween, TweenCallback? callback) =>
        TweenExtensions.OnComplete(tween, callback);

    public static Tween? OnStepComplete(Tween? tween, TweenCallback? callback) =>
        TweenExtensions.OnStepComplete(tween, callback);

    public static Tween? OnUpdate(Tween? tween, TweenCallback? callback) => TweenExtensions.OnUpdate(tween, callback);

    public static Tween? OnRewind(Tween? tween, TweenCallback? callback) => TweenExtensions.OnRewind(tween, callback);

    public static Tween? OnPause(Tween? tween, TweenCallback? callback) => TweenExtensions.OnPause(tween, callback);

    public static Tween? OnPlay(Tween? tween, TweenCallback? callback) => TweenExtensions.OnPlay(tween, callback);

    public static Tween? OnStart(Tween? tween, TweenCallback? callback) => TweenExtensions.OnStart(tween, callback);

    public static Tween? SetUpdate(Tween? tween, TweenUpdate kind) => TweenExtensions.SetUpdate(tween, kind);

    public static Tween? SetUpdate(Tween? tween, bool isIndependent) => TweenExtensions.SetUpdate(tween, isIndependent);

    public static Tween? SetUpdate(Tween? tween, TweenUpdate kind, bool isIndependent) =>
        TweenExtensions.SetUpdate(tween, kind, isIndependent);

    public static Tween? SetRecyclable(Tween? tween, bool on = true) => TweenExtensions.SetRecyclable(tween, on);

    public static Tween? SetEase(Tween? tween, EaseFunction? function) => TweenExtensions.SetEase(tween, function);

    public static Tween? SetEase(Tween? tween, AnimationCurve curve) => TweenExtensions.SetEase(tween, curve);

    public static Tween? SetEase(Tween? tween, Ease ease) => TweenExtensions.SetEase(tween, ease);

    /// <summary>
    /// The overshoot stays in the tween, so a later SetEase without one goes on using it.
    /// </summary>
    public static Tween? SetEase(Tween? tween, Ease ease, float overshoot) =>
        TweenExtensions.SetEase(tween, ease, overshoot);

    public static Tween? SetEase(Tween? tween, Ease ease, float amplitude, float period) =>
        TweenExtensions.SetEase(tween, ease, amplitude, period);

    /// <summary>
    /// Keeps the loop kind that the tween got from the options or an earlier call.
    /// </summary>
    public static Tween? SetLoops(Tween? tween, int count) => TweenExtensions.SetLoops(tween, count);

    public static Tween? SetLoops(Tween? tween, int count, TweenLoop kind) =>
        TweenExtensions.SetLoops(tween, count, kind);

    public static Tween? SetTarget(Tween? tween, object? target) => TweenExtensions.SetTarget(tween, target);

    /// <summary>
    /// A tween holds one link, so a second one takes the place of the first.
    /// </summary>
    public static Tween? Link(Tween? tween, SceneObject? scene, TweenLink behaviour = TweenLink.KillOnDestroy) =>
        TweenExtensions.Link(tween, scene, behaviour);

    public static Tween? SetId(Tween? tween, int id) => TweenExtensions.SetId(tween, id);

    /// <summary>
    /// Fills stringId, while the overloads for int and object fill intId and id; setting one leaves
    /// the other two as they are.
    /// </summary>
    public static Tween? SetId(Tween? tween, string? id) => TweenExtensions.SetId(tween, id);

    public static Tween? SetId(Tween? tween, object? id) => TweenExtensions.SetId(tween, id);

    public static Tween? SetAutoKill(Tween? tween, bool on = true) => TweenExtensions.SetAutoKill(tween, on);
}
