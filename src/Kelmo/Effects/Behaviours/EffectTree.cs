using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Walks through the parts of an effect, inactive ones included.</summary>
static class EffectTree
{
    /// <summary>Lists for walks within walks, since whoever is called may walk too.</summary>
    static readonly Stack<List<Component>> spare = new();

    static readonly ClientValue<Transform?> outsideOfScene = new(default(Transform?));
    static readonly ClientValue<Transform> outsideOfAll = new(static () => ObjectParkingRoots.NewRoot("Effect parts"));

    /// <summary>
    /// Where parts are that no longer move with their effect. It ends with the scene when the effect does, else it goes along.
    /// </summary>
    public static Transform OutsideOf(SceneObject part) => part.Scene == outsideOfAll.Value.SceneObject.Scene
        ? outsideOfAll.Value
        : outsideOfScene.Value = outsideOfScene.Value.OrNull() ?? new SceneObject("Effect parts").Transform;

    /// <summary>Up to so far away on each axis, by chance.</summary>
    public static Vector3 Scatter(Vector3 range) =>
        range == Vector3.Zero ? range : range * new Vector3(Chance(), Chance(), Chance());

    /// <summary>The object's own components first. They may come, go and be switched meanwhile.</summary>
    public static void Each<T>(SceneObject root, Action<T> action)
        where T : Component
    {
        var found = spare.TryPop(out var list) ? list : [];
        Collect(root, found);
        foreach (var component in found)
            if (component is T wanted && wanted != null)
                action(wanted);
        found.Clear();
        spare.Push(found);
    }

    /// <summary>The object's component of that kind; one is added when it has none.</summary>
    public static T Use<T>(SceneObject target)
        where T : Component => target.FindComponent<T>().OrNull() ?? target.AddComponent<T>();

    static void Collect(SceneObject root, List<Component> into)
    {
        var own = spare.TryPop(out var list) ? list : [];
        root.Components(typeof(Component), own);
        into.AddRange(own);
        own.Clear();
        spare.Push(own);
        for (var i = 0; i < root.Transform.ChildCount; i++)
            Collect(root.Transform.GetChild(i).SceneObject, into);
    }

    static float Chance() => Random.Shared.NextSingle() * 2 - 1;
}
