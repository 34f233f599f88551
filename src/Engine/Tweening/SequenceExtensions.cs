/*
 * Places tweens, callbacks and gaps on a Sequence. A method works out a start time or a shift,
 * hands it to the sequence and returns the same instance, so that calls can be chained. Start
 * times come from the caller, from Duration when appending, or from LastStart when joining, so the
 * order of the calls decides the layout. A null sequence skips the work and comes back as null.
 */
using System.Diagnostics.CodeAnalysis;

namespace Kelmo.Engine;

/// <summary>Builds a time line, call by call. What cannot be placed is left out, and no sequence gives none.</summary>
public static class SequenceExtensions
{
    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? InsertCallback(this Sequence? sequence, float at, TweenCallback? callback)
    {
        // Times given by the caller go through Tween.Clean first; times read from the sequence
        // itself are passed on as they are.
        sequence?.AddCallback(Tween.Clean(at), callback);
        return sequence;
    }

    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? PrependCallback(this Sequence? sequence, TweenCallback? callback)
    {
        // The time is zero, as in InsertCallback(0, callback); the extra true is what tells the
        // two requests apart.
        sequence?.AddCallback(0, callback, true);
        return sequence;
    }

    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? AppendCallback(this Sequence? sequence, TweenCallback? callback)
    {
        // Duration is read before the callback is added: with 2 seconds placed so far, the
        // callback goes in at 2.
        sequence?.AddCallback(sequence.Duration, callback);
        return sequence;
    }

    /// <summary>Moves everything placed so far later.</summary>
    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? PrependInterval(this Sequence? sequence, float seconds)
    {
        sequence?.PrependTime(Tween.Clean(seconds));
        return sequence;
    }

    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? AppendInterval(this Sequence? sequence, float seconds)
    {
        sequence?.AppendTime(Tween.Clean(seconds));
        return sequence;
    }

    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? Insert(this Sequence? sequence, float at, Tween? tween)
    {
        sequence?.AddTween(Tween.Clean(at), tween);
        return sequence;
    }

    /// <summary>Starts the tween together with the item placed last.</summary>
    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? Join(this Sequence? sequence, Tween? tween)
    {
        // With A from 0 to 2 and B appended at 2, LastStart is 2, so a joined tween also starts at
        // 2, not at the end of B.
        sequence?.AddTween(sequence.LastStart, tween);
        return sequence;
    }

    /// <summary>Moves everything placed so far later by the tween's length.</summary>
    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? Prepend(this Sequence? sequence, Tween? tween)
    {
        sequence?.PrependTween(tween);
        return sequence;
    }

    [return: NotNullIfNotNull(nameof(sequence))]
    public static Sequence? Append(this Sequence? sequence, Tween? tween)
    {
        // The end is read anew at each call, so two appended tweens of 1 and 2 seconds start at 0
        // and 1 on an empty sequence.
        sequence?.AddTween(sequence.Duration, tween);
        return sequence;
    }
}
