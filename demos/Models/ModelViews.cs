/*
 * Shows entities from Cast inside the user interface in two ways. On the left, Show gives each
 * figure its own view, bound to a raw image in a panel. On the right, Preview sets up a
 * ModelPreview with its own camera, backdrop, shadow and bloom.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class ModelViews : Demo
{
    public override string Summary =>
        "two figures in a panel, another one with shadow and glow before a picture: all can be turned with the mouse";

    public override void Build()
    {
        var page = Workshop.OpenOverVillage();
        var panel = Workshop.Panel(page, "Panel", 40, 80, 560, 560, Workshop.Slate);
        Show(panel, Cast.Swordsman(), 20, 3.4f);
        Show(panel, Cast.Farmer(), 290, 4.2f);
        Preview();
    }

    static void Show(Component panel, SceneEntity entity, float x, float distance)
    {
        // The view has the same 250 by 520 as the image it is bound to, so the figure isn't
        // stretched.
        var view = ModelViewManager.Current.Create(entity, 250, 520, 30, copyModel: false)!;
        view.BindRawImage(Workshop.Add<UILib.RawImage>(panel, "View", x, 20, 250, 520), enableDrag: true);
        view.SetModelOffset(new Vector3(0, 0.85f, distance));
    }

    static void Preview()
    {
        var preview = new SceneObject("Preview").AddComponent<ModelPreview>();
        // With a far plane of 50, a camera standing 1000 units aside doesn't reach what is around
        // the origin.
        preview.Transform.Position = new Vector3(1000, 0, 0);
        // From 2 up and 5 away, a tilt of 13 degrees drops the line of sight by about 1.15, so it
        // meets the middle at a height of 0.85, the same as in Show.
        preview.SetCameraParams(
            orthographic: false, near: 0.1f, far: 50, depth: 90, new Vector3(0, 2, 5), new Vector3(13, 180, 0), 28, 0,
            uiPosition: new Vector3(320, 0, 0), uiSize: new Vector3(520, 560, 0));
        // Two pixels stretched over the whole picture make a gradient; clamping keeps the ends
        // from blending into each other.
        var evening = new Texture2D(1, 2) { WrapMode = TextureWrapMode.Clamp };
        evening.SetPixels([new Colour(0.5f, 0.4f, 0.45f), Workshop.Night]);
        evening.Apply();
        preview.CreateRawImage(evening, new Vector3(440, 520, 0), new Vector3(320, 0, 0));
        preview.AddModel(Cast.Swordsman());
        preview.SetShadow(true, new Colour(0, 0, 0.1f, 0.5f), new Vector4(1, 2, -1, 0));
        preview.SetBloomParams(8, 0.75f, 0.2f, 0, 7, Colour.Clear, false);
        preview.SetCameraBloomEnabled(true);
    }
}
