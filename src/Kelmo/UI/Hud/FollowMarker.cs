using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The part of a follower's element that waits far behind the canvas while the target is out of range.
/// </summary>
sealed class FollowMarker
{
    const float HiddenDepth = -2001;
    const float DeepestSeen = -2000;

    float size = 1;

    public SceneObject? Object { get; set; }

    /// <summary>False while it is hidden: then the element need not move either.</summary>
    public bool Update(Vector3 target)
    {
        if (Object == null)
            return true;
        var shared = FollowRange.Current;
        var place = Object.Transform;
        var isHidden = place.LocalPosition.Z < DeepestSeen;
        if (!isHidden && size < 1)
            Grow(place, Math.Min(1, size + shared.GrowStep));
        if (shared.HalfSize <= 0)
            return true;
        var distance = shared.DistanceTo(target);
        if (isHidden && distance <= shared.HalfSize)
        {
            place.LocalPosition = Vector3.Zero;
            Grow(place, 0.1f);
            return true;
        }

        if (!isHidden && distance > shared.HalfSize + shared.HideMargin)
        {
            place.LocalPosition = new Vector3(0, 0, HiddenDepth);
            return false;
        }

        return !isHidden;
    }

    void Grow(Transform place, float to)
    {
        size = to;
        place.LocalScale = new Vector3(to * to, to * to, 1);
    }
}
