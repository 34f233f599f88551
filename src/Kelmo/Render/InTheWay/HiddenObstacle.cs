/*
 * Creating an instance hides the object at once, by switching off its own mesh renderers and its
 * active direct children, and Show switches those back on. The object itself stays active.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>An object that is not drawn for a while, and remembers what of it was.</summary>
sealed class HiddenObstacle
{
    readonly List<Renderer> renderers = [];
    readonly List<SceneObject> children = [];

    public HiddenObstacle(SceneObject hidden)
    {
        Object = hidden;
        foreach (var part in hidden.Components(typeof(Renderer)))
        {
            // Renderers that are already off are not noted, so Show does not reveal them.
            if (part is not (MeshRenderer or SkinnedMeshRenderer) || part is not Renderer { Enabled: true } renderer)
                continue;
            renderer.Enabled = false;
            renderers.Add(renderer);
        }

        for (var i = 0; i < hidden.Transform.ChildCount; i++)
        {
            var child = hidden.Transform.GetChild(i).SceneObject;
            // Likewise, a child that was inactive before stays so after Show.
            if (!child.OwnActive)
                continue;
            child.SetActive(false);
            children.Add(child);
        }
    }

    public SceneObject Object { get; }

    /// <summary>Nobody can be within something that has no box.</summary>
    public bool Surrounds(Vector3 point) =>
        Object != null && Object.FindComponent<BoxCollider>() is { } box && box.Bounds.Contains(point);

    public void Show()
    {
        // A renderer or child may have been destroyed while hidden, hence the checks for null.
        foreach (var renderer in renderers)
            if (renderer != null)
                renderer.Enabled = true;
        foreach (var child in children)
            if (child != null)
                child.SetActive(true);
    }
}
