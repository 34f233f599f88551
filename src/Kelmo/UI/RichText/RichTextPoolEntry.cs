using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>An object that shows a part of a rich text, and other parts after the next build.</summary>
public class RichTextPoolEntry(SceneObject? target)
{
    /// <summary>Takes the picture off, and its tint.</summary>
    public void ResetImage()
    {
        if (SceneObject.OrNull()?.FindComponent<UILib.Image>() is { } image)
            (image.Sprite, image.Colour) = (null, Colour.White);
    }

    public SceneObject? SceneObject { get; set; } = target;

    public bool InUse { get; set; }

    internal UiRect Rect => (UiRect)SceneObject!.Transform;

    /// <summary>Makes it a child at a place among the others.</summary>
    internal void Join(UiRect parent, int place)
    {
        if (Rect.Parent != parent)
            Rect.SetParent(parent, false);
        Rect.SetSiblingIndex(place);
    }

    private protected static SceneObject Make(string name, params Type[] parts) =>
        new(name, [typeof(UiRect), .. parts]) { Layer = UIConstants.UILayer };

    /// <summary>Without a function clicks pass to whoever stands above.</summary>
    private protected static void SetClick(Graphic graphic, LuaFunctionRef? onClick, bool takesHits)
    {
        var isClickable = LuaReference.IsSet(onClick);
        graphic.RaycastTarget = isClickable || takesHits;
        var listener = isClickable
            ? ClickLuaListener.Get(graphic)
            : graphic.SceneObject.FindComponent<ClickLuaListener>();
        if (listener != null)
            (listener.onClick, listener.Enabled) = (onClick, isClickable);
    }
}
