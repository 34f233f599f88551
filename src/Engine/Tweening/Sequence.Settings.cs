/*
 * Forwards each setting to the TweenExtensions method of the same name and returns a Sequence, so
 * that further sequence calls can follow. What a setting means for a whole time line is decided
 * elsewhere in the class, chiefly in Begin, Rebase, Show and HasLostObject. A sequence that goes
 * into another should have its delay and loops first, because AddTween and PrependTween read its
 * length just once, when they place it.
 */
namespace Kelmo.Engine;

/// <content>The settings as scripts call them: without a tween they do nothing and give nothing.</content>
public sealed partial class Sequence
{
    public static Sequence? SetSpeedBased(Sequence? sequence, bool on = true) =>
        TweenExtensions.SetSpeedBased(sequence, on);

    /// <summary>
    /// Begin hands IsRelative on to the tweens directly on the line; a nested sequence does the
    /// same for its own when it begins.
    /// </summary>
    public static Sequence? SetRelative(Sequence? sequence, bool on = true) =>
        TweenExtensions.SetRelative(sequence, on);

    /// <summary>
    /// Inside another sequence the delay shifts the start: placed at 2 with a delay of 1, this one
    /// begins at 3.
    /// </summary>
    public static Sequence? SetDelay(Sequence? sequence, float delay) => TweenExtensions.SetDelay(sequence, delay);

    public static Sequence? CopySettings(Sequence? sequence, TweenParams? settings) =>
        TweenExtensions.CopySettings(sequence, settings);

    public static Sequence? CopySettings(Sequence? sequence, Tween? other) =>
        TweenExtensions.CopySettings(sequence, other);

    public static Sequence? OnWaypoint(Sequence? sequence, TweenCallback<int>? callback) =>
        TweenExtensions.OnWaypoint(sequence, callback);

    public static Sequence? OnKill(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnKill(sequence, callback);

    /// <summary>
    /// While this callback, OnStepComplete or OnUpdate is set, HasLostObject stays false, so the
    /// sequence plays on even when all its tweens are dead. The other callbacks do not count there.
    /// </summary>
    public static Sequence? OnComplete(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnComplete(sequence, callback);

    public static Sequence? OnStepComplete(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnStepComplete(sequence, callback);

    public static Sequence? OnUpdate(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnUpdate(sequence, callback);

    public static Sequence? OnRewind(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnRewind(sequence, callback);

    public static Sequence? OnPause(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnPause(sequence, callback);

    public static Sequence? OnPlay(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnPlay(sequence, callback);

    public static Sequence? OnStart(Sequence? sequence, TweenCallback? callback) =>
        TweenExtensions.OnStart(sequence, callback);

    /// <summary>
    /// Matters for the outermost sequence only: TweenSystem.Advance skips tweens with a parent,
    /// which get their time from that parent.
    /// </summary>
    public static Sequence? SetUpdate(Sequence? sequence, TweenUpdate kind) =>
        TweenExtensions.SetUpdate(sequence, kind);

    public static Sequence? SetUpdate(Sequence? sequence, bool isIndependent) =>
        TweenExtensions.SetUpdate(sequence, isIndependent);

    public static Sequence? SetUpdate(Sequence? sequence, TweenUpdate kind, bool isIndependent) =>
        TweenExtensions.SetUpdate(sequence, kind, isIndependent);

    /// <summary>
    /// A dead recyclable sequence is emptied and goes to the pool, from which Create may hand it
    /// out again. A reference kept beyond its death can then point to a different time line. Nested
    /// tweens go by their own flag.
    /// </summary>
    public static Sequence? SetRecyclable(Sequence? sequence, bool on = true) =>
        TweenExtensions.SetRecyclable(sequence, on);

    public static Sequence? SetEase(Sequence? sequence, EaseFunction? function) =>
        TweenExtensions.SetEase(sequence, function);

    public static Sequence? SetEase(Sequence? sequence, AnimationCurve curve) =>
        TweenExtensions.SetEase(sequence, curve);

    /// <summary>
    /// Reset starts a sequence with Linear, whatever DefaultEase says. The ease bends the time of
    /// the whole line, on top of the eases of its tweens.
    /// </summary>
    public static Sequence? SetEase(Sequence? sequence, Ease ease) => TweenExtensions.SetEase(sequence, ease);

    public static Sequence? SetEase(Sequence? sequence, Ease ease, float overshoot) =>
        TweenExtensions.SetEase(sequence, ease, overshoot);

    public static Sequence? SetEase(Sequence? sequence, Ease ease, float amplitude, float period) =>
        TweenExtensions.SetEase(sequence, ease, amplitude, period);

    public static Sequence? SetLoops(Sequence? sequence, int count) => TweenExtensions.SetLoops(sequence, count);

    /// <summary>
    /// Yoyo plays every other loop backwards, so with an even count the sequence ends where it
    /// began. Incremental lets the items go on from where they are, and other kinds jump back to
    /// the start.
    /// </summary>
    public static Sequence? SetLoops(Sequence? sequence, int count, TweenLoop kind) =>
        TweenExtensions.SetLoops(sequence, count, kind);

    public static Sequence? SetTarget(Sequence? sequence, object? target) =>
        TweenExtensions.SetTarget(sequence, target);

    public static Sequence? Link(Sequence? sequence, SceneObject? scene, TweenLink behaviour = TweenLink.KillOnDestroy) =>
        TweenExtensions.Link(sequence, scene, behaviour);

    public static Sequence? SetId(Sequence? sequence, int id) => TweenExtensions.SetId(sequence, id);

    public static Sequence? SetId(Sequence? sequence, string? id) => TweenExtensions.SetId(sequence, id);

    /// <summary>
    /// The declared type picks the overload: an int held in an object variable comes here, not to
    /// the int version, and a literal null goes to the string one.
    /// </summary>
    public static Sequence? SetId(Sequence? sequence, object? id) => TweenExtensions.SetId(sequence, id);

    public static Sequence? SetAutoKill(Sequence? sequence, bool on = true) =>
        TweenExtensions.SetAutoKill(sequence, on);
}
