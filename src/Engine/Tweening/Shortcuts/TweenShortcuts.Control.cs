namespace Kelmo.Engine;

/// <content>Controls of the tweens of one component, itself, not its scene object. They give the number changed.</content>
public static partial class TweenShortcuts
{
    public static int Complete(Component component, bool withCallbacks = false) =>
        TweenManager.Complete(component, withCallbacks);

    public static int Kill(Component component, bool complete = false) => TweenManager.Kill(component, complete);

    public static int Flip(Component component) => TweenManager.Flip(component);

    public static int GoTo(Component component, float time, bool andPlay = false) =>
        TweenManager.GoTo(component, time, andPlay);

    public static int Pause(Component component) => TweenManager.Pause(component);

    public static int Play(Component component) => TweenManager.Play(component);

    public static int PlayBackwards(Component component) => TweenManager.PlayBackwards(component);

    public static int PlayForward(Component component) => TweenManager.PlayForward(component);

    public static int Restart(Component component, bool includeDelay = true) =>
        TweenManager.Restart(component, includeDelay);

    public static int Rewind(Component component, bool includeDelay = true) =>
        TweenManager.Rewind(component, includeDelay);

    public static int SmoothRewind(Component component) => TweenManager.SmoothRewind(component);

    public static int TogglePause(Component component) => TweenManager.TogglePause(component);
}
