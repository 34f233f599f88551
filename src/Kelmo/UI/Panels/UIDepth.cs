using Kelmo.Engine;

namespace Kelmo;

/// <summary>Puts everything on and below its object at one place in the drawing order.</summary>
public class UIDepth : ScriptComponent
{
    /// <summary>In content "type" names the class.</summary>
    [Stored("kind")]
    public UIDepthType type = UIDepthType.Effect;

    /// <summary>Of a sorting layer.</summary>
    public string? layerName;

    public int sortingOrder;

    public void SetDepth(UIDepthType type, string? layerName, int sortingOrder)
    {
        (this.type, this.layerName, this.sortingOrder) = (type, layerName, sortingOrder);
        if (type == UIDepthType.UI)
        {
            var canvas = SceneObject.FindOrAdd<Canvas>();
            canvas.OverrideSorting = true;
            (canvas.SortingLayerName, canvas.SortingOrder) = (layerName ?? "", sortingOrder);
        }
        else if (type == UIDepthType.Effect)
        {
            Sort(Transform);
        }
    }

    /// <summary>All that is to be seen as soon as the component's object is: effects get their place while they are still hidden.</summary>
    void Sort(Transform part)
    {
        foreach (var renderer in part.Components<Renderer>())
            (renderer.SortingLayerName, renderer.SortingOrder) = (layerName ?? "", sortingOrder);
        for (var i = 0; i < part.ChildCount; i++)
            if (part.GetChild(i).SceneObject.OwnActive)
                Sort(part.GetChild(i));
    }
}
