using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Drives whatever fits into four floats: numbers, vectors, colours, rectangles.</summary>
internal class VectorTweener : ValueTweener<Vector4>
{
    Vector4 blended;

    /// <summary>Writes whole numbers only.</summary>
    public bool Snaps { get; set; }

    /// <summary>Adds its own change to what it finds, so that several tweens share one value.</summary>
    public bool Blends { get; set; }

    /// <summary>The end of a blend is a value to reach, not a change. This is what there was when the tween was made.</summary>
    public Vector4? BlendsFrom { get; set; }

    /// <summary>Changes only these components; the others are left as they are found.</summary>
    public VectorParts Parts { get; set; }

    /// <summary>Any value that fits into four floats; a number stands for all of them.</summary>
    public static Vector4 ToVector(object? value) => value switch
    {
        Vector2 vector => new Vector4(vector, 0, 0),
        Vector3 vector => new Vector4(vector, 0),
        Vector4 vector => vector,
        Colour colour => colour,
        Rect rect => new Vector4(rect.X, rect.Y, rect.Width, rect.Height),
        RectOffset offset => TweenValues.ToVector(offset),
        IConvertible number and not string => new Vector4(Convert.ToSingle(number)),
        _ => throw new ArgumentException($"{value ?? "nothing"} is no value for this tween"),
    };

    /// <summary>A change has no place of its own to come from.</summary>
    public override Tweener From(bool relative) => Blends ? this : base.From(relative);

    public override Tweener ChangeEnd(object? value, float duration = -1, bool snapStart = false)
    {
        base.ChangeEnd(value, duration, snapStart && !Blends);
        if (BlendsFrom != null && HasBegun)
            End -= Current - blended;
        return this;
    }

    internal override void Reset(TweenOptions defaults)
    {
        base.Reset(defaults);
        Snaps = Blends = false;
        BlendsFrom = null;
        Parts = VectorParts.All;
        blended = default;
    }

    private protected override void Begin()
    {
        if (Blends)
        {
            // Of several that begin together, none may take the first steps of the others for the start.
            if (BlendsFrom is { } found)
                End -= Parent == null && Delay == 0 ? found : Current;
            SetStart(default);
        }

        base.Begin();
    }

    private protected override void Rebase(bool fromEnd)
    {
        if (Blends)
            blended = fromEnd && LoopsKept > 0 ? Snapped(At(Duration, LoopsKept - 1)) : default;
        else
            base.Rebase(fromEnd);
    }

    private protected override void Show(double time, int loopsBefore)
    {
        var value = Snapped(At(time, loopsBefore));
        if (Blends)
            (value, blended) = (Snapped(Current + value - blended), value);
        if (Parts != VectorParts.All)
            value = Mix(value, Current);
        Write(value);
    }

    private protected virtual Vector4 At(double time, int loopsBefore)
    {
        var fraction = Eased(time, Duration) + loopsBefore;
        return fraction switch
        {
            0 => Start,
            1 => End,
            _ => Between(Start, End, fraction),
        };
    }

    private protected override Vector4 Read(object? value) => ToVector(value);

    private protected override Vector4 Sum(Vector4 left, Vector4 right) => left + right;

    private protected override Vector4 Difference(Vector4 from, Vector4 to) => to - from;

    private protected override Vector4 Between(Vector4 from, Vector4 to, float fraction) => from + (to - from) * fraction;

    private protected override double Length() => Mix(End - Start, default).Length();

    Vector4 Snapped(Vector4 value) => Snaps ? Vector4.Round(value) : value;

    Vector4 Mix(Vector4 own, Vector4 found) => new(
        (Parts & VectorParts.X) != 0 ? own.X : found.X,
        (Parts & VectorParts.Y) != 0 ? own.Y : found.Y,
        (Parts & VectorParts.Z) != 0 ? own.Z : found.Z,
        (Parts & VectorParts.W) != 0 ? own.W : found.W);
}
