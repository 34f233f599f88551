/*
 * Picks the selectable that a direction key should lead to. Find measures from the edge of the
 * present control to the centre of each other usable one and keeps the best score ahead. If
 * nothing lies ahead and wrapping is on, it takes the farthest one behind; otherwise the result is
 * null.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Finds the next control for a key: near ones that lie straight in the direction win.</summary>
internal static class ControlSearch
{
    public static Selectable? Find(Selectable from, Vector3 direction)
    {
        direction = Maths.SafeNormalize(direction);
        var start = EdgePoint(from, direction);
        var wraps = from.Navigation is { WrapAround: true, Mode: NavigationMode.Horizontal or NavigationMode.Vertical };
        // An open list hides what lies behind it.
        var list = from.FindComponent(typeof(DropdownItem)) != null ? from.Transform.Parent : null;
        Selectable? best = null, farthestBehind = null;
        float bestScore = 0, farthest = 0;
        foreach (var other in Runtime.Current.Canvases.Selectables)
        {
            if (other == from || other.Navigation.Mode == NavigationMode.None || !other.IsInteractable()
                || other.OwnRect?.Canvas is { IsShown: false } || (list != null && other.Transform.Parent != list))
                continue;
            var way = Centre(other) - start;
            var ahead = Vector3.Dot(direction, way);
            // Distance counts in favour here: 3 straight behind gives 3 * 9 = 27, and the largest
            // value wins.
            if (wraps && ahead < 0 && -ahead * way.LengthSquared() > farthest)
                (farthestBehind, farthest) = (other, -ahead * way.LengthSquared());
            // Also drops a centre right at the start, which would divide by zero below.
            if (ahead <= 0)
                continue;
            // Straight ahead at distance 2 gives 2 / 4 = 0.5; at (2, 2) it is 2 / 8 = 0.25.
            var score = ahead / way.LengthSquared();
            if (score > bestScore)
                (best, bestScore) = (other, score);
        }

        return best ?? farthestBehind;
    }

    static Vector3 Centre(Selectable control) => control.Transform is UiRect rect
        ? rect.PointToWorld(new Vector3(rect.Rect.Centre, 0))
        : control.Transform.Position;

    static Vector3 EdgePoint(Selectable control, Vector3 direction)
    {
        if (control.Transform is not UiRect rect)
            return control.Transform.Position;
        var local = rect.DirectionToLocal(direction);
        var flat = new Vector2(local.X, local.Y);
        // Scaling the longer part to 1 puts the point on the border: (0.6, 0.8) becomes (0.75, 1).
        // A direction with no part in the plane leaves the centre.
        var longest = Math.Max(Math.Abs(flat.X), Math.Abs(flat.Y));
        if (longest > 0)
            flat /= longest;
        return rect.PointToWorld(new Vector3(rect.Rect.Centre + rect.Rect.Size * flat * 0.5f, 0));
    }
}
