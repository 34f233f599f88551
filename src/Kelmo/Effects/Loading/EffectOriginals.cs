using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Loaded objects that effects are copies of. An effect holds its own and those of the effects that it attaches; whoever
/// lets go last ends them.
/// </summary>
sealed class EffectOriginals
{
    readonly Dictionary<SceneObject, int> holders = [];

    public void Hold(List<SceneObject> originals)
    {
        foreach (var original in originals)
            holders[original] = holders.GetValueOrDefault(original) + 1;
    }

    public void LetGo(List<SceneObject> originals)
    {
        foreach (var original in originals)
        {
            if (--holders[original] > 0)
                continue;
            holders.Remove(original);
            EngineObject.DestroyNow(original);
        }

        originals.Clear();
    }
}
