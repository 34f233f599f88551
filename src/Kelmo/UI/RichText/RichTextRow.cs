/*
 * A pooled line object whose horizontal layout group places the labels and pictures that join it.
 * ShowLine takes a row, joins the parts and calls SetSize last, when their total width and
 * greatest height are known.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>One line. Its texts and pictures keep their sizes and stand side by side.</summary>
sealed class RichTextRow : RichTextPoolEntry
{
    /// <summary>
    /// When a text is first prepared, children of this name count as lines copied from another
    /// text.
    /// </summary>
    public const string Name = "line";

    readonly UILib.HorizontalLayoutGroup group;
    readonly UILib.LayoutElement size;
    (int Width, int Height) asked;

    public RichTextRow(UiRect parent, TextAnchor alignment)
        : base(Make(Name, typeof(UILib.HorizontalLayoutGroup), typeof(UILib.LayoutElement)))
    {
        group = SceneObject!.FindComponent<UILib.HorizontalLayoutGroup>()!;
        size = SceneObject!.FindComponent<UILib.LayoutElement>()!;
        (group.ControlWidth, group.ControlHeight) = (false, false);
        (group.ForceExpandWidth, group.ForceExpandHeight) = (false, false);
        Align(alignment);
        Rect.SetParent(parent, false);
    }

    public void Align(TextAnchor alignment) => group.ChildAlignment = alignment;

    /// <summary>The group above may stretch it afterwards.</summary>
    public void SetSize(int width, int height)
    {
        // Compared with the last request, not with the rectangle, which may have been stretched
        // since.
        if (asked == (width, height))
            return;
        asked = (width, height);
        Rect.SizeDelta = new Vector2(width, height);
        size.MinHeight = height;
    }
}
