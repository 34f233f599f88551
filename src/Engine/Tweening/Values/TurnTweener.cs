using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Adds a turn, given in Euler angles, to the rotation that was there.</summary>
internal sealed class TurnTweener : ValueTweener<Quaternion>
{
    Quaternion blended;

    public Vector3 Angles { get; set; }

    /// <summary>Swings back to the start instead of turning by the angles.</summary>
    public Swings? Swings { get; set; }

    /// <summary>Turns about the object's own axes, else about those in which its rotation is given.</summary>
    public bool IsAboutOwnAxes { get; set; }

    /// <summary>Whose local rotation turns about the world's axes; none for all other turns.</summary>
    public Transform? WorldAxesOf { get; set; }

    /// <summary>Adds to what it finds at each step, so that several tweens share one rotation.</summary>
    public bool Blends { get; set; }

    public override Tweener ChangeEnd(object? value, float duration = -1, bool snapStart = false)
    {
        Angles = TweenValues.ToVector3(VectorTweener.ToVector(value));
        return base.ChangeEnd(Quaternion.Identity, duration, snapStart);
    }

    public override Tweener From(bool relative)
    {
        if (!IsActive || IsLocked || Swings != null || Blends)
            return this;
        var turn = Turn(Angles);
        SetStart(IsAboutOwnAxes ? Current * turn : turn * Current);
        Angles = -Angles;
        Write(Start);
        return this;
    }

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        IsAboutOwnAxes = Blends = false;
        blended = Quaternion.Identity;
    }

    internal override void Forget()
    {
        base.Forget();
        Swings = null;
        WorldAxesOf = null;
    }

    private protected override void Begin()
    {
        IsSpeedBased &= Swings == null;
        IsRelative = false;
        base.Begin();
    }

    private protected override void Show(double time, int loopsBefore)
    {
        var angles = Angles * (Swings == null ? Eased(time, Duration) + loopsBefore : 0);
        if (Swings != null)
        {
            var swing = Swings.At(time, Duration);
            angles = TweenValues.ToVector3(swing.Between(Eased(swing.Time, swing.Duration)));
        }

        var turn = Turn(angles);
        if (!Blends)
        {
            Write(angles == Vector3.Zero ? Start : IsAboutOwnAxes ? Start * turn : turn * Start);
            return;
        }

        var found = Current;
        var back = Quaternion.Conjugate(blended);
        Write(IsAboutOwnAxes ? found * back * turn : turn * back * found);
        blended = turn;
    }

    private protected override void Rebase(bool fromEnd)
    {
        if (Blends)
        {
            blended = fromEnd && Swings == null ? Turn(Angles) : Quaternion.Identity;
            return;
        }

        SetStart(Current);
        if (!fromEnd || Swings != null)
            return;
        var back = Turn(-Angles);
        SetStart(IsAboutOwnAxes ? Start * back : back * Start);
    }

    private protected override Quaternion Read(object? value) =>
        value is Quaternion rotation ? rotation : Maths.FromEuler(TweenValues.ToVector3(VectorTweener.ToVector(value)));

    private protected override Quaternion Sum(Quaternion left, Quaternion right) => right * left;

    private protected override Quaternion Difference(Quaternion from, Quaternion to) => to * Quaternion.Conjugate(from);

    private protected override Quaternion Between(Quaternion from, Quaternion to, float fraction) => to;

    private protected override double Length() => Angles.Length();

    Quaternion Turn(Vector3 angles)
    {
        var turn = Maths.FromEuler(angles);
        return WorldAxesOf?.Parent is { } parent ? Quaternion.Conjugate(parent.Rotation) * turn * parent.Rotation : turn;
    }
}
