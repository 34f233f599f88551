/*
 * Plays a row of Swings on top of the start value, easing each swing by itself. Follow must supply
 * the row before the tween begins, since Begin may convert it.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Takes a value through a row of offsets: punches, shakes and lists of points.</summary>
internal sealed class SwingTweener : VectorTweener
{
    Swings swings = new([]);
    bool areEnds;

    public void Follow(Swings row, bool areEndValues = false)
    {
        swings = row;
        areEnds = areEndValues;
    }

    public override Tweener From(bool relative) => this;

    private protected override void Begin()
    {
        IsSpeedBased = false;
        base.Begin();
        // End values become offsets once the start is known: from a start of 2, an end of 5 is
        // stored as 3.
        if (areEnds && !IsRelative)
            swings = swings.Minus(Start);
    }

    private protected override void Measure() => IsSpeedBased = false;

    private protected override Vector4 At(double time, int loopsBefore)
    {
        var swing = swings.At(time, Duration);
        // Each loop before adds the last offset, which is 0 for a row that returns to its start.
        return Start + swing.Between(Eased(swing.Time, swing.Duration)) + swings.Last * loopsBefore;
    }

    private protected override Vector4 Read(object? value) =>
        throw new InvalidOperationException("A tween through several points has no single value to change");

    private protected override Vector4 Change => swings.Last;
}
