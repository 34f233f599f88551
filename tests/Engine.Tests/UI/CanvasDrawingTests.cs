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

    [Fact]
    public void New_characters_reach_the_font_and_nothing_else() => engine.Run(() =>
    {
        var canvas = Screen(320, 180);
        var texture = new Texture2D(64, 64, TextureFormat.Rgba32, false);
        texture.SetPixels(Enumerable.Repeat(new Colour(0, 0, 1), 64 * 64).ToArray());
        texture.Apply();
        Coloured(canvas, "picture", 0, 0, 100, 100, Colour.White).Sprite = Sprite.Create(texture);
        var label = UiWorld.Get<TextLabel>(UiWorld.Below(canvas, "text", 100, 40, typeof(TextLabel)));
        (label.Font, label.FontSize, label.Text) = (Font.CreateDynamic("", 30), 30, "a");
        Draw();
        label.Text = "\u2588\u2588";
        var picture = Draw();
        Assert.Equal(new Colour32(0, 0, 255), picture(50, 50));
        Assert.Equal(new Colour32(255, 255, 255), picture(130, 90));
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
