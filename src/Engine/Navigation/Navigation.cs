using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Where people can walk in the present scene. Radii count in plan; heights only tell floors apart.</summary>
public static class Navigation
{
    /// <summary>
    /// The shortest way. An end up to a metre beside the ground counts as the nearest point there. False, without
    /// corners, when an end lies farther off or there is no ground.
    /// </summary>
    public static bool FindWay(Vector3 from, Vector3 to, NavigationWay way) =>
        Runtime.Current.Navigation.FindWay(from, to, way);

    /// <summary>Whether one can walk there without a bend.</summary>
    public static bool IsStraightWayFree(Vector3 from, Vector3 to) =>
        Runtime.Current.Navigation.IsStraightWayFree(from, to);

    public static bool FindNearest(Vector3 point, float radius, out Vector3 nearest) =>
        Runtime.Current.Navigation.FindNearest(point, radius, out nearest);

    /// <summary>
    /// It stays until it is removed or the scene ends. Without ground at both ends the handle is not valid.
    /// </summary>
    public static NavigationLinkHandle AddLink(in NavigationLink link) => Runtime.Current.Navigation.AddLink(link);

    public static void RemoveLink(NavigationLinkHandle link) => Runtime.Current.Navigation.RemoveLink(link.Id);
}
