using Kelmo.Engine;

namespace Kelmo;

/// <summary>Hides what stands between the camera beside it and a target, until the camera has left it behind.</summary>
public sealed class RayExamine : ScriptComponent
{
    readonly List<HiddenObstacle> hidden = [];
    Transform? target;
    int layerMask;

    internal void SetTarget(Transform? target, int layerMask) => (this.target, this.layerMask) = (target, layerMask);

    /// <summary>One look along the line of sight.</summary>
    internal void Examine()
    {
        if (target == null)
            return;
        SceneObject? inTheWay = null;
        if (Physics.LineCast(Transform.Position, target.Position, out var hit, layerMask) && hit.Collider is { } collider)
        {
            inTheWay = collider.SceneObject;
            foreach (var obstacle in hidden)
                if (obstacle.Object == inTheWay)
                    return;
            hidden.Add(new HiddenObstacle(inTheWay));
        }

        for (var i = hidden.Count - 1; i >= 0; i--)
        {
            if (hidden[i].Object == inTheWay || hidden[i].Surrounds(Transform.Position))
                continue;
            hidden[i].Show();
            hidden.RemoveAt(i);
        }
    }

    /// <summary>What is hidden now stays so.</summary>
    internal void ClearHiddenList()
    {
        ClientLog.Info("{0} objects that stood in the way stay hidden", hidden.Count);
        hidden.Clear();
    }
}
