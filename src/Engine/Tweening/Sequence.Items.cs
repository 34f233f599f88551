/*
 * Places tweens, callbacks and pauses on a sequence. Each method works out a position, passes
 * times given by the caller through Clean and leaves the rest to the Add, Append and Prepend
 * methods of the instance, which ignore the call when the sequence is dead or locked. The sequence
 * comes back even then, and null for null, so calls can be chained.
 */
namespace Kelmo.Engine;

public sealed partial class Sequence
{
    public static Sequence? InsertCallback(Sequence? sequence, float at, TweenCallback? callback)
    {
        sequence?.AddCallback(Clean(at), callback);
        return sequence;
    }

    public static Sequence? PrependCallback(Sequence? sequence, TweenCallback? callback)
    {
        // Nothing moves later, and the callback comes after items that already start at 0.
        sequence?.AddCallback(0, callback);
        return sequence;
    }

    public static Sequence? AppendCallback(Sequence? sequence, TweenCallback? callback)
    {
        sequence?.AddCallback(sequence.Duration, callback);
        return sequence;
    }

    /// <summary>Moves everything placed so far later.</summary>
    public static Sequence? PrependInterval(Sequence? sequence, float seconds)
    {
        sequence?.PrependTime(Clean(seconds));
        return sequence;
    }

    public static Sequence? AppendInterval(Sequence? sequence, float seconds)
    {
        // The pause is no item, only a longer Duration. LastStart becomes its beginning, so a Join
        // after it starts with the pause.
        sequence?.AppendTime(Clean(seconds));
        return sequence;
    }

    public static Sequence? Insert(Sequence? sequence, float at, Tween? tween)
    {
        sequence?.AddTween(Clean(at), tween);
        return sequence;
    }

    /// <summary>Starts the tween together with the item placed last.</summary>
    public static Sequence? Join(Sequence? sequence, Tween? tween)
    {
        // LastStart leaves out the delay of the last tween: one appended at 2 with a delay of 1
        // begins at 3, yet a joined one is placed at 2 plus its own delay.
        sequence?.AddTween(sequence.LastStart, tween);
        return sequence;
    }

    /// <summary>Moves everything placed so far later by the tween's length.</summary>
    public static Sequence? Prepend(Sequence? sequence, Tween? tween)
    {
        // That length includes the delay: 1 of delay and 2 of play move the others by 3.
        sequence?.PrependTween(tween);
        return sequence;
    }

    public static Sequence? Append(Sequence? sequence, Tween? tween)
    {
        sequence?.AddTween(sequence.Duration, tween);
        return sequence;
    }
}
