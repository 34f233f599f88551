/*
 * Shows two ways of cutting, by the shape of a picture and by plain rectangles, each nested in
 * another of its kind, and a 3D cube sorted between two panels. Buttons reach beyond their masks
 * and report clicks in one label outside them, so picture and click area can be compared. The
 * panels and the cube share the sorting layer that Workshop.Open names, and their orders 0, 10 and
 * 20 decide what covers what.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryMasks : Demo
{
    public override string Summary => "nested masks that cut picture and clicks, and a cube between two panels";

    public override void Build()
    {
        var canvas = Workshop.Open();
        var page = Workshop.Page(canvas);
        var said = Workshop.Label(page, "", 40, 650, 600, 40);

        var outer = Workshop.Panel(page, "Outer", 40, 60, 400, 300, Workshop.Slate);
        Workshop.Add<Mask>(outer);
        var inner = Workshop.Panel(outer, "Inner", 200, 120, 400, 300, Workshop.Sky);
        Workshop.Add<Mask>(inner);
        // On the page the button spans 160 to 520 by 140 to 300. The masks have 240 to 440 by 180
        // to 360 in common, so 200 x 120 of it remain.
        var button = Workshop.Button(inner, "only the middle is here", -80, -40, 360, 160);
        button.Clicked!.AddListener(() => said.Text = "hit inside both masks");

        var window = Workshop.Panel(page, "Window", 40, 400, 400, 200, Workshop.Slate);
        Workshop.Add<RectMask2D>(window);
        var part = Workshop.Panel(window, "Part", 250, 100, 400, 200, Workshop.Night);
        Workshop.Add<RectMask2D>(part);
        // Here 150 x 70 remain: 290 to 440 across and 500 to 570 down.
        var cut = Workshop.Button(part, "cut by two rectangles", -100, -50, 400, 120);
        cut.Clicked!.AddListener(() => said.Text = "hit inside both rectangles");

        var back = OwnOrder(Workshop.Panel(page, "Back", 560, 120, 400, 400, Workshop.Slate), 0);
        Workshop.Label(back, "behind the cube", 20, 20, 300, 40);
        var front = OwnOrder(Workshop.Panel(page, "Front", 800, 300, 400, 300, Workshop.Sky * 0.8f), 20);
        Workshop.Label(front, "before the cube", 120, 240, 300, 40);
        Between(page, 10);
    }

    static Canvas OwnOrder(Image panel, int order)
    {
        // A canvas on the panel itself lets the panel and its children sort apart from the page.
        // It gets a raycaster of its own as well.
        var canvas = Workshop.Add<Canvas>(panel);
        (canvas.OverrideSorting, canvas.SortingLayerName, canvas.SortingOrder) = (true, "Panels", order);
        Workshop.Add<CanvasRaycaster>(panel);
        return canvas;
    }

    static void Between(UiRect page, int order)
    {
        var cube = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        // Keeping local values puts the cube into the page's units, so a scale of 180 compares
        // with panels 400 wide.
        cube.Transform.SetParent(page, false);
        cube.Transform.LocalPosition = new Vector3(230, -10, 0);
        cube.Transform.LocalScale = new Vector3(180);
        cube.Transform.LocalEulerAngles = new Vector3(30, 40, 0);
        var renderer = (MeshRenderer)cube.FindComponent(typeof(MeshRenderer))!;
        renderer.Material = new Material(Canvas.DefaultMaterial()) { Colour = new Colour(1, 0.7f, 0.2f) };
        (renderer.SortingLayerName, renderer.SortingOrder) = ("Panels", order);
    }
}
