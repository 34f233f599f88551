namespace Kelmo.Engine;

/// <summary>Builds a time line in C#, call by call.</summary>
public static class SequenceExtensions
{
    public static Sequence InsertCallback(this Sequence sequence, float at, TweenCallback? callback) =>
        Sequence.InsertCallback(sequence, at, callback)!;

    public static Sequence PrependCallback(this Sequence sequence, TweenCallback? callback) =>
        Sequence.PrependCallback(sequence, callback)!;

    public static Sequence AppendCallback(this Sequence sequence, TweenCallback? callback) =>
        Sequence.AppendCallback(sequence, callback)!;

    public static Sequence PrependInterval(this Sequence sequence, float seconds) =>
        Sequence.PrependInterval(sequence, seconds)!;

    public static Sequence AppendInterval(this Sequence sequence, float seconds) =>
        Sequence.AppendInterval(sequence, seconds)!;

    public static Sequence Insert(this Sequence sequence, float at, Tween? tween) => Sequence.Insert(sequence, at, tween)!;

    public static Sequence Join(this Sequence sequence, Tween? tween) => Sequence.Join(sequence, tween)!;

    public static Sequence Prepend(this Sequence sequence, Tween? tween) => Sequence.Prepend(sequence, tween)!;

    public static Sequence Append(this Sequence sequence, Tween? tween) => Sequence.Append(sequence, tween)!;
}
