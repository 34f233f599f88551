using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Server;

/// <summary>How monsters get about in a scene: over its bridges and around its walls.</summary>
internal sealed class SceneWays
{
    const int MostCorners = 32;

    readonly NavigationWorld ground = new();
    readonly NavigationWay way = new();
    readonly Vector3[] corners = new Vector3[MostCorners];

    /// <param name="bundle">Of the scene, as the packer wrote it. Without ground in it all ways are straight.</param>
    public SceneWays(string bundle)
    {
        if (GroundIn(bundle) is { } mesh)
            ground.Enter(mesh);
        else
            IsOpen = true;
    }

    bool IsOpen { get; }

    static NavigationMesh? GroundIn(string bundle)
    {
        try
        {
            return File.Exists(bundle) ? NavigationMesh.Find(bundle) : null;
        }
        catch (AssetFormatException exception)
        {
            Console.Error.WriteLine(
                $"Monsters walk through walls until you delete {bundle} and pack the game again: {exception.Message}");
            return null;
        }
    }

    /// <summary>As near to the goal as one can get; nothing when one cannot get anywhere.</summary>
    public Vector2[] Find(Vector2 from, Vector2 to)
    {
        if (IsOpen)
            return [to];
        if (!ground.FindWay(new Vector3(from.X, 0, from.Y), new Vector3(to.X, 0, to.Y), way))
            return [];
        var count = way.CopyCorners(corners);
        return [.. corners[..count].Skip(1).Select(static corner => new Vector2(corner.X, corner.Z))];
    }
}
