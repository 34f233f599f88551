/*
 * Controls the tweens of a given target by passing it to TweenManager, after Checked has looked at
 * its type. A component, a material or null is let through unchanged, and anything else throws an
 * ArgumentException. The check runs while the argument is evaluated, so a refused target means
 * that no tween has been touched. These are plain static methods and not extensions, so they are
 * called as TweenShortcuts.Pause(target).
 */
namespace Kelmo.Engine;

/// <content>Controls of the tweens of one component or material. They give the number changed.</content>
public static partial class TweenShortcuts
{
    public static int Complete(EngineObject? target, bool withCallbacks = false) =>
        TweenManager.Complete(Checked(target), withCallbacks);

    public static int Kill(EngineObject? target, bool complete = false) => TweenManager.Kill(Checked(target), complete);

    public static int Flip(EngineObject? target) => TweenManager.Flip(Checked(target));

    /// <summary>
    /// The target is checked, but time is passed on as given.
    /// </summary>
    public static int GoTo(EngineObject? target, float time, bool andPlay = false) =>
        TweenManager.GoTo(Checked(target), time, andPlay);

    public static int Pause(EngineObject? target) => TweenManager.Pause(Checked(target));

    public static int Play(EngineObject? target) => TweenManager.Play(Checked(target));

    public static int PlayBackwards(EngineObject? target) => TweenManager.PlayBackwards(Checked(target));

    public static int PlayForward(EngineObject? target) => TweenManager.PlayForward(Checked(target));

    /// <summary>
    /// The delay is included by default, as in Rewind.
    /// </summary>
    public static int Restart(EngineObject? target, bool includeDelay = true) =>
        TweenManager.Restart(Checked(target), includeDelay);

    public static int Rewind(EngineObject? target, bool includeDelay = true) =>
        TweenManager.Rewind(Checked(target), includeDelay);

    public static int SmoothRewind(EngineObject? target) => TweenManager.SmoothRewind(Checked(target));

    public static int TogglePause(EngineObject? target) => TweenManager.TogglePause(Checked(target));

    /// <summary>A scene object is no target: its components are.</summary>
    static EngineObject? Checked(EngineObject? target) => target is null or Component or Material
        ? target
        : throw new ArgumentException($"{target} is neither a component nor a material");
}
