/*
 * Creates the tweens that the shortcut methods hand out. Drive takes a tween from the current
 * Runtime and binds it to a property and an owner; Swing and Jump build on Drive and add their own
 * settings.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>One call, one tween of one property. The object becomes the tween's target.</summary>
public static partial class TweenShortcuts
{
    internal static VectorTweener Drive(TweenProperty<Vector4> property, object owner, Vector4 end, float duration) =>
        Drive<VectorTweener, Vector4>(property, owner, end, duration);

    internal static TTween Drive<TTween, T>(TweenProperty<T> property, object owner, T end, float duration)
        where TTween : ValueTweener<T>, new()
    {
        // Comes before Create, so a null owner throws without a tween having been made.
        ArgumentNullException.ThrowIfNull(owner);
        var tween = Runtime.Current.Tweens.Create<TTween>();
        tween.Drive(property, owner, end, duration);
        return tween;
    }

    internal static Tweener Swing(
        TweenProperty<Vector4> property, object owner, float duration, Swings swings, bool snap = false)
    {
        // No end is given, since the swings define the movement.
        var tween = Drive<SwingTweener, Vector4>(property, owner, default, duration);
        tween.Follow(swings);
        tween.Snaps = snap;
        return tween;
    }

    internal static Sequence Jump(
        TweenProperty<Vector4> property, object owner, Vector4 end, float height, int jumps, float duration, bool snap)
    {
        var tween = Drive<JumpTweener, Vector4>(property, owner, end, duration);
        (tween.Height, tween.Jumps, tween.Snaps) = (height, jumps, snap);
        // The inner tween is linear, so an ease set on the returned sequence is not laid over a
        // second one. The sequence needs its own target, as Drive bound only the inner tween.
        return TweenManager.Sequence().Append(tween.SetEase(Ease.Linear)).SetTarget(owner);
    }
}
