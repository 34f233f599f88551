/*
 * Controls many tweens at once through static calls. Each control hands Tweens.ForEach a function
 * and one argument; the function tests a tween, acts on it and returns whether it counts, and
 * ForEach returns the count. Matches, built on HasTarget and HasId, decides which tweens are
 * meant. Queries use the same walk without changing a tween, and those that return lists go
 * through Collect.
 */
namespace Kelmo.Engine;

/// <content>
/// Controls give the number of tweens that they changed. A tween matches a value that equals its target, its id or its
/// text id; integer ids are only labels. Tweens inside sequences follow their sequence.
/// </content>
public sealed partial class TweenManager
{
    /// <summary>Sends all to their end; those without one go on.</summary>
    public static int CompleteAll(bool withCallbacks = false) =>
        Tweens.ForEach(static (tween, with) => tween.Complete(with), withCallbacks);

    /// <summary>
    /// The match must stand before the action, since &amp;&amp; then leaves other tweens untouched.
    /// A null value matches no tween, so the result is 0. The functions are static and get their
    /// values through the tuple, so a new parameter has to be added in both places.
    /// </summary>
    public static int Complete(object? targetOrId, bool withCallbacks = false) => Tweens.ForEach(
        static (tween, with) => Matches(tween, with.targetOrId) && tween.Complete(with.withCallbacks),
        (targetOrId, withCallbacks));

    /// <summary>
    /// The 0 merely fills the argument that ForEach passes on; the function ignores it.
    /// </summary>
    public static int FlipAll() => Tweens.ForEach(static (tween, _) => tween.Flip(), 0);

    public static int Flip(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.Flip(), targetOrId);

    public static int GoToAll(float time, bool andPlay = false) =>
        Tweens.ForEach(static (tween, with) => tween.GoTo(with.time, with.andPlay), (time, andPlay));

    public static int GoTo(object? targetOrId, float time, bool andPlay = false) => Tweens.ForEach(
        static (tween, with) => Matches(tween, with.targetOrId) && tween.GoTo(with.time, with.andPlay),
        (targetOrId, time, andPlay));

    public static int KillAll(bool complete = false) =>
        Tweens.ForEach(static (tween, complete) => End(tween, complete), complete);

    /// <summary>
    /// A tween is spared as soon as one listed value equals its target or id; null entries spare
    /// none. A call with only the bool takes the overload above.
    /// </summary>
    public static int KillAll(bool complete, params object?[] except) => Tweens.ForEach(
        static (tween, with) => !Array.Exists(with.except, value => Matches(tween, value)) && End(tween, with.complete),
        (except, complete));

    /// <summary>
    /// Counts each matching tween, even one that Complete has already ended, because End returns
    /// true in every case.
    /// </summary>
    public static int Kill(object? targetOrId, bool complete = false) => Tweens.ForEach(
        static (tween, with) => Matches(tween, with.targetOrId) && End(tween, with.complete),
        (targetOrId, complete));

    public static int PauseAll() => Tweens.ForEach(static (tween, _) => tween.Pause(), 0);

    public static int Pause(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.Pause(), targetOrId);

    public static int PlayAll() => Tweens.ForEach(static (tween, _) => tween.Play(), 0);

    public static int Play(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.Play(), targetOrId);

    /// <summary>
    /// Both must match here, while the overload with one value accepts either. A null for target or
    /// id therefore finds nothing.
    /// </summary>
    public static int Play(object? target, object? id) =>
        Tweens.ForEach(static (tween, with) => Matches(tween, with.target, with.id) && tween.Play(), (target, id));

    public static int PlayBackwardsAll() => Tweens.ForEach(static (tween, _) => tween.PlayBackwards(), 0);

    public static int PlayBackwards(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.PlayBackwards(), targetOrId);

    public static int PlayBackwards(object? target, object? id) =>
        Tweens.ForEach(static (tween, with) => Matches(tween, with.target, with.id) && tween.PlayBackwards(), (target, id));

    public static int PlayForwardAll() => Tweens.ForEach(static (tween, _) => tween.PlayForward(), 0);

    public static int PlayForward(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.PlayForward(), targetOrId);

    public static int PlayForward(object? target, object? id) =>
        Tweens.ForEach(static (tween, with) => Matches(tween, with.target, with.id) && tween.PlayForward(), (target, id));

    public static int RestartAll(bool includeDelay = true) =>
        Tweens.ForEach(static (tween, delay) => tween.Restart(delay), includeDelay);

    /// <param name="changeDelay">The new delay, from 0 up.</param>
    public static int Restart(object? targetOrId, bool includeDelay = true, float changeDelay = -1) => Tweens.ForEach(
        static (tween, with) => Matches(tween, with.targetOrId) && tween.Restart(with.includeDelay, with.changeDelay),
        (targetOrId, includeDelay, changeDelay));

    /// <summary>
    /// A bool as second argument picks the overload above, because it fits there without boxing;
    /// anything else is taken as an id.
    /// </summary>
    public static int Restart(object? target, object? id, bool includeDelay = true, float changeDelay = -1) => Tweens.ForEach(
        static (tween, with) =>
            Matches(tween, with.target, with.id) && tween.Restart(with.includeDelay, with.changeDelay),
        (target, id, includeDelay, changeDelay));

    public static int RewindAll(bool includeDelay = true) =>
        Tweens.ForEach(static (tween, delay) => tween.Rewind(delay), includeDelay);

    public static int Rewind(object? targetOrId, bool includeDelay = true) => Tweens.ForEach(
        static (tween, with) => Matches(tween, with.targetOrId) && tween.Rewind(with.includeDelay),
        (targetOrId, includeDelay));

    public static int SmoothRewindAll() => Tweens.ForEach(static (tween, _) => tween.SmoothRewind(), 0);

    public static int SmoothRewind(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.SmoothRewind(), targetOrId);

    public static int TogglePauseAll() => Tweens.ForEach(static (tween, _) => tween.TogglePause(), 0);

    public static int TogglePause(object? targetOrId) =>
        Tweens.ForEach(static (tween, value) => Matches(tween, value) && tween.TogglePause(), targetOrId);

    /// <summary>
    /// A paused tween counts too unless onlyPlaying is set. The function only reads, so asking
    /// changes nothing.
    /// </summary>
    public static bool IsTweening(object? targetOrId, bool onlyPlaying = false) => Tweens.ForEach(
        static (tween, with) => Matches(tween, with.targetOrId) && (tween.IsPlaying || !with.onlyPlaying),
        (targetOrId, onlyPlaying)) > 0;

    public static int PlayingCount() => Tweens.ForEach(static (tween, _) => tween.IsPlaying, 0);

    /// <summary>None when nothing is found; a list to fill is emptied all the same.</summary>
    public static List<Tween>? PlayingTweens(List<Tween>? into = null) =>
        Collect(static (tween, _) => tween.IsPlaying, 0, into);

    /// <summary>
    /// Takes in every tween that is not playing at the moment, whatever the reason.
    /// </summary>
    public static List<Tween>? PausedTweens(List<Tween>? into = null) =>
        Collect(static (tween, _) => !tween.IsPlaying, 0, into);

    /// <summary>Without an id the list stays as it is.</summary>
    public static List<Tween>? TweensById(object? id, bool onlyPlaying = false, List<Tween>? into = null) => id == null
        ? null
        : Collect(
            static (tween, with) => HasId(tween, with.id) && (tween.IsPlaying || !with.onlyPlaying),
            (id, onlyPlaying),
            into);

    /// <summary>
    /// Unlike TweensById, a null target still empties the given list; as null matches nothing, the
    /// result is then null.
    /// </summary>
    public static List<Tween>? TweensByTarget(object? target, bool onlyPlaying = false, List<Tween>? into = null) => Collect(
        static (tween, with) => HasTarget(tween, with.target) && (tween.IsPlaying || !with.onlyPlaying),
        (target, onlyPlaying),
        into);

    static List<Tween>? Collect<T>(Func<Tween, T, bool> isWanted, T argument, List<Tween>? into)
    {
        // Emptied before the walk, so results of an earlier call do not mix with the new ones.
        into?.Clear();
        var found = into ?? [];
        Tweens.ForEach(
            static (tween, with) =>
            {
                // The filter and the list travel inside the argument, which lets this function
                // stay static.
                if (with.isWanted(tween, with.argument))
                    with.found.Add(tween);
                // The count is not needed here; the list holds the result.
                return false;
            },
            (isWanted, argument, found));
        // Callers must expect null instead of an empty list, even when they passed a list of their
        // own.
        return found.Count > 0 ? found : null;
    }

    static bool End(Tween tween, bool complete)
    {
        // Completes without callbacks. The result is ignored, so a tween that cannot be completed
        // is killed all the same.
        if (complete)
            tween.Complete(false);
        // Completing may have killed it already: it counts all the same.
        tween.Kill();
        return true;
    }

    /// <summary>
    /// One value is tried in both roles, so a string may hit one tween by its target and another by
    /// its text id.
    /// </summary>
    static bool Matches(Tween tween, object? value) => HasTarget(tween, value) || HasId(tween, value);

    /// <summary>
    /// Narrows the choice to tweens of one target that also carry the id.
    /// </summary>
    static bool Matches(Tween tween, object? target, object? id) => HasTarget(tween, target) && HasId(tween, id);

    static bool HasTarget(Tween tween, object? value) => AreEqual(value, tween.target);

    /// <summary>
    /// Text is compared with stringId exactly, including upper and lower case. It may also match
    /// id, when that holds an equal string.
    /// </summary>
    static bool HasId(Tween tween, object? value) =>
        AreEqual(value, tween.id) || (value is string text && text == tween.stringId);

    // A destroyed object equals null, but it must not match every tween without a target.
    static bool AreEqual(object? value, object? own) => value is { } && own is { } && value.Equals(own);
}
