/*
 * Offers the tween controls of a transform as extension methods that pass it to TweenManager as
 * the target. Transform has instance methods with the same names and arguments, which the compiler
 * prefers, so these are reached by a static call such as TransformTweens.Pause(transform). Changes
 * to names or defaults belong in both places.
 */
namespace Kelmo.Engine;

/// <summary>Controls of all tweens whose target is a transform. They give the number of tweens that they changed.</summary>
public static class TransformTweens
{
    public static int TogglePause(this Transform transform) => TweenManager.TogglePause(transform);

    public static int SmoothRewind(this Transform transform) => TweenManager.SmoothRewind(transform);

    /// <summary>
    /// No null check is made here: a null transform is handed to TweenManager as it is.
    /// </summary>
    public static int Rewind(this Transform transform, bool includeDelay = true) => TweenManager.Rewind(transform, includeDelay);

    public static int Restart(this Transform transform, bool includeDelay = true) =>
        TweenManager.Restart(transform, includeDelay);

    public static int PlayForward(this Transform transform) => TweenManager.PlayForward(transform);

    public static int PlayBackwards(this Transform transform) => TweenManager.PlayBackwards(transform);

    public static int Play(this Transform transform) => TweenManager.Play(transform);

    public static int Pause(this Transform transform) => TweenManager.Pause(transform);

    /// <summary>
    /// Only moves in time by default; andPlay must be true to ask for playing as well.
    /// </summary>
    public static int GoTo(this Transform transform, float time, bool andPlay = false) =>
        TweenManager.GoTo(transform, time, andPlay);

    public static int Flip(this Transform transform) => TweenManager.Flip(transform);

    public static int Kill(this Transform transform, bool complete = false) => TweenManager.Kill(transform, complete);

    /// <summary>
    /// Callbacks are left out unless asked for, the same default as Transform.Complete.
    /// </summary>
    public static int Complete(this Transform transform, bool withCallbacks = false) =>
        TweenManager.Complete(transform, withCallbacks);
}
