using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Adds a turn, given in Euler angles, to the rotation that was there.</summary>
internal sealed class TurnTweener : RotationTweener
{
    Quaternion blended;
    bool comesFromEnd;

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
        if (!IsActive || IsLocked || Swings != null || Blends || comesFromEnd)
            return this;
        SetStart(Current);
        comesFromEnd = true;
        Show(BeforeStart, 0);
        return this;
    }

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        IsAboutOwnAxes = Blends = comesFromEnd = false;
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
        var angles = Swings == null ? AnglesAfter(Eased(time, Duration) + loopsBefore) : SwungAngles(Swings.At(time, Duration));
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
        var done = Swings == null ? Turn(AnglesAfter(fromEnd ? LoopsKept : 0)) : Quaternion.Identity;
        if (Blends)
        {
            blended = done;
            return;
        }

        var back = Quaternion.Conjugate(done);
        SetStart(IsAboutOwnAxes ? Current * back : back * Current);
    }

    private protected override double Length() => Angles.Length();

    Vector3 AnglesAfter(float loops) => Angles * (comesFromEnd ? 1 - loops : loops);

    Vector3 SwungAngles(Swing swing) => TweenValues.ToVector3(swing.Between(Eased(swing.Time, swing.Duration)));

    Quaternion Turn(Vector3 angles)
    {
        var turn = Maths.FromEuler(angles);
        return WorldAxesOf?.Parent is { } parent ? Quaternion.Conjugate(parent.Rotation) * turn * parent.Rotation : turn;
    }
}
