namespace Kelmo.Engine;

/// <summary>A tween of one value.</summary>
public abstract partial class Tweener : Tween
{
    /// <summary>Numbers may come as doubles whatever the tween drives. A duration of -1 keeps the present one.</summary>
    public abstract Tweener ChangeStart(object? value, float duration = -1);

    /// <summary>Snapping the start lets the tween run again from the present value.</summary>
    public abstract Tweener ChangeEnd(object? value, float duration = -1, bool snapStart = false);

    public Tweener ChangeEnd(object? value, bool snapStart) => ChangeEnd(value, -1, snapStart);

    public abstract Tweener ChangeValues(object? start, object? end, float duration = -1);

    /// <summary>Puts the end value in place at once and runs from there to the value found now.</summary>
    public Tweener From() => From(false);

    public abstract Tweener From(bool relative);

    private protected void ChangeDuration(float duration)
    {
        if (duration >= 0 && Parent == null)
            Duration = Clean(duration);
    }
}
