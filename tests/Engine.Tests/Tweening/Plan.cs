namespace Kelmo.Engine.Tests;

/// <summary>
/// A random tween or nested sequence that moves one number, and what its time line says about that number: computed from
/// changes alone, without playing anything.
/// </summary>
internal sealed class Plan
{
    readonly List<Plan> parts = [];
    readonly TweenLoop kind;
    readonly int loops;
    readonly float end;
    readonly float seconds;
    double change;

    /// <summary>Parts without length come later only: one at the very start is there whichever way time goes.</summary>
    public Plan(Random random, int depth, bool isFirst = true)
    {
        kind = (TweenLoop)random.Next(3);
        loops = random.Next(1, 4);
        end = random.Next(10);
        seconds = random.Next(isFirst ? 1 : 0, 5) / 4f;
        for (var i = 0; depth > 0 && i < 3; i++)
            parts.Add(new Plan(random, random.Next(2) == 0 ? 0 : depth - 1, i == 0));
    }

    double PassLength => parts.Count > 0 ? parts.Sum(part => part.Length) : seconds;

    double Length => PassLength * loops;

    double FullChange => kind switch
    {
        TweenLoop.Incremental => change * loops,
        TweenLoop.Yoyo => loops % 2 * change,
        _ => change,
    };

    /// <summary>Finds the changes of the first pass; later passes repeat them.</summary>
    public void Settle(double start)
    {
        change = end - start;
        if (parts.Count == 0)
            return;
        change = 0;
        foreach (var part in parts)
        {
            part.Settle(start + change);
            change += part.FullChange;
        }
    }

    public double OffsetAt(double time)
    {
        if (time >= Length)
            return FullChange;
        var loop = (int)(time / PassLength);
        var inside = time - loop * PassLength;
        if (kind == TweenLoop.Yoyo && loop % 2 == 1)
            inside = PassLength - inside;
        return InPass(inside) + (kind == TweenLoop.Incremental ? loop * change : 0);
    }

    public Tween Make(Func<float, float, Tween> makeTween)
    {
        if (parts.Count == 0)
            return makeTween(end, seconds).SetLoops(loops, kind);
        var sequence = TweenManager.Sequence().SetLoops(loops, kind);
        foreach (var part in parts)
            sequence.Append(part.Make(makeTween));
        return sequence;
    }

    public override string ToString() =>
        $"{loops} x {kind} {(parts.Count > 0 ? $"[{string.Join(", ", parts)}]" : $"to {end} in {seconds}")}";

    double InPass(double time)
    {
        if (parts.Count == 0)
            return change * time / seconds;
        var offset = 0.0;
        foreach (var part in parts)
        {
            if (time < part.Length)
                return offset + part.OffsetAt(time);
            time -= part.Length;
            offset += part.FullChange;
        }

        return offset;
    }
}
