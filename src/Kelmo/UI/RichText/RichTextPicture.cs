/*
 * Pooled object for one picture element: the constructor makes it once, and Show overwrites what
 * an earlier element left on it.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

sealed class RichTextPicture : RichTextPoolEntry
{
    public RichTextPicture()
        : base(Make("picture", typeof(UILib.Image))) => Image = SceneObject!.FindComponent<UILib.Image>()!;

    public UILib.Image Image { get; }

    public void Show(in RenderElement element, bool takesHits)
    {
        var picture = (RichSpriteElement)element.Source;
        ResetImage();
        Rect.SizeDelta = new Vector2(element.Width, element.Height);
        (Image.atlas, Image.spriteList, Image.curSpriteIndex) = (picture.Atlas, picture.SpriteNames, 1);
        // May be null: a missing sprite passes Measure if both sizes were given.
        Image.Sprite = element.Sprite;
        SetClick(Image, picture.onClick, takesHits);
    }
}
