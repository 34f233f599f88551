/*
 * Copies a panel with a layout group, a slider, a filled image and a label, and checks that the
 * copy draws the same and shares no state with its model. Drawn gathers the vertices of all
 * graphics below a panel, and both panels are stepped before they are compared.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class PanelCopyTests : PointerWorld
{
    [Fact]
    public void A_copied_panel_looks_the_same_and_works_by_itself()
    {
        var panel = Box(Root, "panel", 100, 100, 300, 200, typeof(VerticalLayoutGroup));
        Get<VerticalLayoutGroup>(panel).Padding = new RectOffset(10, 20, 30, 40);
        var slider = Get<Slider>(Below(panel, "slider", typeof(Image), typeof(Slider)));
        slider.HandleRect = Below(slider, "handle", 20, 0, typeof(Image));
        slider.MaxValue = 4;
        slider.Value = 3;
        var image = Get<Image>(panel);
        (image.Kind, image.FillMethod) = (ImageKind.Filled, FillMethod.Radial90);
        (image.FillOrigin, image.FillAmount) = (2, 0.3f);
        image.Colour = new Colour(0.1f, 0.2f, 0.3f);
        var label = Get<TextLabel>(Below(panel, "text", typeof(TextLabel)));
        (label.Font, label.Text, label.Alignment) = (Font.CreateDynamic("", 20), "Hello", TextAnchor.LowerRight);
        Step();

        var copy = (UiRect)((SceneObject)EngineObject.Copy(panel.SceneObject, Root.Transform)).Transform;
        Step();
        Assert.Equal(Drawn(panel), Drawn(copy));
        var other = Get<Slider>(copy.GetChild(0));
        // The reference to the handle must lead to the copy's own handle, not to that of the
        // model.
        Assert.Same(copy.GetChild(0).GetChild(0), other.HandleRect);
        // Moving the copy's slider to 0 leaves the model at 3 of 4, an anchor of 0.75.
        other.Value = 0;
        Assert.Equal((3, 0.75f), (slider.Value, slider.HandleRect.AnchorMin.X));
        // Changes the padding in place, so a padding object shared by both groups would show here.
        Get<VerticalLayoutGroup>(copy).Padding!.Left = 0;
        Assert.Equal(10, Get<VerticalLayoutGroup>(panel).Padding!.Left);
    }

    /// <summary>
    /// Positions are taken to world space, so a difference in place, size or scale of a graphic
    /// shows as well as one in its mesh.
    /// </summary>
    static List<(Vector3, Colour32, Vector4)> Drawn(UiRect panel)
    {
        var drawn = new List<(Vector3, Colour32, Vector4)>();
        foreach (var graphic in panel.SceneObject.ComponentsBelow(typeof(Graphic)).Cast<Graphic>())
            foreach (var vertex in graphic.CanvasRenderer.Mesh.Vertices)
                drawn.Add((graphic.Transform.PointToWorld(vertex.Position), vertex.Colour, vertex.Uv0));
        return drawn;
    }
}
