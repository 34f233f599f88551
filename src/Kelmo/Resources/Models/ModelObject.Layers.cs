using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Changes of the layer run down from the object. Whatever is on its new layer already, or on one that is protected,
/// stays as it is with everything below it.
/// </summary>
public partial class ModelObject
{
    const int None = -1;

    /// <summary>Names of what lies on a layer of its own.</summary>
    static readonly string[] Marks = ["fx_", "trail", "_layer"];

    public int Layer => node == null ? 0 : node.Layer;

    public virtual void SetLayer(int layer) => SetLayer(Node, layer, None, skipsMarked: false);

    public void SetLayerExcept(int layer, int keptLayer) => SetLayer(Node, layer, keptLayer, skipsMarked: false);

    /// <summary>Leaves marked objects below this one alone.</summary>
    public void SetLayerSkippingMarked(int layer) => SetLayer(Node, layer, None, skipsMarked: true);

    static void SetLayer(SceneObject? target, int layer, int keptLayer, bool skipsMarked)
    {
        if (target == null || target.Layer == layer || target.Layer == keptLayer
            || target.Layer == GameDefines.Current.LayerUI2 || target.Layer == GameDefines.Current.LayerEntityEffectFixed)
            return;
        target.Layer = layer;
        for (var i = 0; i < target.Transform.ChildCount; i++)
        {
            var child = target.Transform.GetChild(i).SceneObject;
            if (!skipsMarked || !Array.Exists(Marks, mark => child.Name.Contains(mark, StringComparison.Ordinal)))
                SetLayer(child, layer, keptLayer, skipsMarked);
        }
    }
}
