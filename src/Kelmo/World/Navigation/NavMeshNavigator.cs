using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Ways on the scene's ground in three dimensions, for scripts: around the boxes and over the links that they add.
/// Boxes and links end with their scene.
/// </summary>
public sealed class NavMeshNavigator : Singleton<NavMeshNavigator>
{
    const float StepLength = 0.5f;

    /// <summary>Nobody goes farther at once. Along a steep direction one hardly leaves the spot, and would never arrive.</summary>
    const float LongestMove = 10_000;

    const float LeastDirection = 1e-5f;

    readonly List<NavObstacleBox> obstacles = [];
    readonly Dictionary<int, NavigationLinkHandle> linkInstances = [];
    NavigationWay path = new();
    Vector3[] corners = [];
    int nextLinkId;
    SceneObject? obstacleHolder;

    /// <summary>
    /// Paths have at most so many corners. What was added before stays, but nobody can take it away here.
    /// </summary>
    public void Init(int cornerCapacity = 128)
    {
        path = new NavigationWay();
        corners = new Vector3[Math.Max(cornerCapacity, 0)];
        linkInstances.Clear();
        obstacles.Clear();
        (nextLinkId, obstacleHolder) = (0, null);
    }

    /// <summary>
    /// Calls the function at once: whether there is a path, 0 for a whole one, 1 for one that ends as near as one can
    /// get, 2 for none, the corners, and how many. The next path fills the same array.
    /// </summary>
    public void CalculatePath(Vector3 from, Vector3 to, LuaFunctionRef? callback)
    {
        using var function = callback;
        if (!LuaReference.IsSet(function))
            return;
        var isFound = Navigation.FindWay(from, MoveOutOfObstacle(to), path);
        function!.Call(isFound, (int)path.Status, corners, path.CopyCorners(corners));
    }

    /// <summary>The heights of both ends are those of the ground.</summary>
    public bool CanWalkStraight(Vector3 from, Vector3 to) => Ground.Find(from.X, from.Z, out var start)
        && Ground.Find(to.X, to.Z, out var end) && Navigation.IsStraightWayFree(start.Point, end.Point);

    public bool IsOffNavMesh(float x, float z, float radius = 0.08f) =>
        !Ground.Find(x, z, out var ground) || !Navigation.FindNearest(ground.Point, radius, out _);

    /// <summary>How far one gets straight on, in whole steps and never quite to the end.</summary>
    public Vector3 GetMoveEnd(Vector3 from, Vector3 direction, float distance)
    {
        var length = direction.Length();
        if ((direction.X == 0 && direction.Z == 0) || !(length > LeastDirection))
            return from;
        distance = Math.Min(distance, LongestMove);
        var (last, next) = (from, from);
        for (var walked = 0f; walked < distance;)
        {
            walked = Math.Min(walked + StepLength, distance);
            last = next;
            if (!Ground.Find(from.X + direction.X / length * walked, from.Z + direction.Z / length * walked, out var ground)
                || !Navigation.IsStraightWayFree(from, ground.Point))
                break;
            next = ground.Point;
        }

        return last;
    }

    /// <summary>Puts a box onto the ground at its centre, or takes away the one that was put there.</summary>
    public void SetObstacle(Vector3 centre, Vector3 size, bool add)
    {
        ForgetOldScene();
        if (!Ground.Find(centre.X, centre.Z, out var ground) || !float.IsFinite(size.LengthSquared()))
        {
            ClientLog.Info("No ground for an obstacle at {0}, size {1}, add {2}", centre, size, add);
            return;
        }

        centre.Y = ground.Point.Y;
        var index = obstacles.FindIndex(box => box.IsLike(centre, size));
        if (add && index < 0)
        {
            index = AddBox(centre, size);
        }
        else if (!add && index >= 0)
        {
            EngineObject.DestroyNow(obstacles[index].Object);
            obstacles.RemoveAt(index);
        }

        ClientLog.Info("Obstacle at {0}, size {1}, add {2}: number {3}", centre, size, add, index);
    }

    public void RemoveAllObstacles()
    {
        foreach (var box in obstacles)
            EngineObject.DestroyNow(box.Object);
        obstacles.Clear();
        obstacleHolder = null;
        ClientLog.Info("All obstacles are gone");
    }

    /// <summary>
    /// Lets people go between two places where there is no ground. -1 when one of them lies beside the ground.
    /// </summary>
    public int AddLink(Vector3 start, Vector3 end, bool bidirectional, float width, float costModifier)
    {
        ForgetOldScene();
        var link = Navigation.AddLink(new NavigationLink(start, end, width, bidirectional, costModifier));
        var id = link.IsValid ? nextLinkId++ : -1;
        if (id >= 0)
            linkInstances.Add(id, link);
        ClientLog.Info("Link from {0} to {1}, both ways {2}, width {3}, cost {4}: number {5}",
            start, end, bidirectional, width, costModifier, id);
        return id;
    }

    public bool RemoveLink(int id)
    {
        ForgetOldScene();
        var isKnown = linkInstances.Remove(id, out var link);
        ClientLog.Info("Link {0} goes: {1}", id, isKnown ? link.IsValid : "unknown");
        if (isKnown)
            Navigation.RemoveLink(link);
        return isKnown;
    }

    public void RemoveAllLinks()
    {
        foreach (var id in linkInstances.Keys.ToArray())
            RemoveLink(id);
        nextLinkId = 0;
        linkInstances.Clear();
        ClientLog.Info("All links are gone");
    }

    internal void Shutdown() => RemoveAllLinks();

    /// <summary>Nobody can stand in a box, so a way there ends at its corner.</summary>
    Vector3 MoveOutOfObstacle(Vector3 point)
    {
        ForgetOldScene();
        foreach (var box in obstacles)
            if (box.Contains(point))
                return box.Corner;
        return point;
    }

    int AddBox(Vector3 centre, Vector3 size)
    {
        if (obstacleHolder == null)
            obstacleHolder = new SceneObject("obstacles");
        var target = new SceneObject($"obstacle{obstacles.Count}");
        target.Transform.SetParent(obstacleHolder.Transform, false);
        target.Transform.Position = centre;
        target.AddComponent<NavigationObstacle>().Size = size;
        obstacles.Add(new NavObstacleBox(centre, size, target));
        return obstacles.Count - 1;
    }

    /// <summary>The objects and links of a scene end with it, whoever had added them.</summary>
    void ForgetOldScene()
    {
        obstacles.RemoveAll(static box => box.Object == null);
        foreach (var (id, link) in linkInstances)
            if (!link.IsValid)
                linkInstances.Remove(id);
    }
}
