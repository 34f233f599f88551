using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class CanvasDrawingTests(EngineThread engine)
{
    [Fact]
    public void Graphics_are_drawn_in_the_order_of_the_tree() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        Coloured(canvas, "back", 0, 0, 100, 100, new Colour(1, 0, 0));
        Coloured(canvas, "front", 50, 0, 100, 100, new Colour(0, 1, 0));
        var picture = Draw();
        Assert.Equal(new Colour32(255, 0, 0), picture(10, 50));
        Assert.Equal(new Colour32(0, 255, 0), picture(60, 50));
        Assert.Equal(new Colour32(0, 255, 0), picture(140, 50));
        Assert.NotEqual(new Colour32(0, 255, 0), picture(160, 50));
    });

    static Canvas Screen(int width, int height)
    {
        Runtime.Current.Rendering.ScreenSize = (width, height);
        return (Canvas)new SceneObject("Canvas").AddComponent(typeof(Canvas));
    }

    static Image Coloured(Component parent, string name, float x, float y, float width, float height, Colour colour)
    {
        var rect = UiWorld.Below(parent, name, typeof(Image));
        rect.SetInset(UiEdge.Left, x, width);
        rect.SetInset(UiEdge.Bottom, y, height);
        var image = UiWorld.Get<Image>(rect);
        image.Colour = colour;
        return image;
    }

    static Func<int, int, Colour32> Draw()
    {
        Runtime.Current.Step();
        var picture = Runtime.Current.Rendering.ReadScreen();
        return (x, y) => picture[x, y];
    }
}
