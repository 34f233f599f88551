using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class FirstSightTests(EngineThread engine)
{
    [Fact]
    public void On_the_screen_new_shaders_come_one_after_another_and_in_other_pictures_at_once() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        FirstSight.Current.Milliseconds = 0;
        var camera = Scenery.Camera();
        Show("screen");
        var seen = new List<int>();
        do
        {
            Runtime.Current.Step();
            seen.Add(CountIn(null));
        }
        while (!FirstSight.Current.IsComplete && seen.Count < 20);
        Assert.Equal([0, 1, 2, 3], seen.Prepend(0).Distinct());

        Show("texture");
        camera.TargetTexture = Scenery.Target();
        Runtime.Current.Step();
        Assert.Equal((3, true), (CountIn(camera.TargetTexture), FirstSight.Current.IsComplete));
    });

    static void Show(string name)
    {
        for (var i = 0; i < 3; i++)
        {
            var quad = Scenery.Quad(Colour.White, new Vector3(i - 1, 0, 0));
            quad.SharedMaterial = new Material(Shader.Read($$"""
                [shader Test/New]
                [pass 0]
                [vertex]
                void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
                [fragment]
                void main() { oColour = vec4(1); } // {{name}} {{i}}
                """, "new"));
        }
    }

    static int CountIn(RenderTexture? picture) =>
        Enumerable.Range(1, 3).Count(place => Scenery.PixelOf(picture, place * 8, 16).R > 0);
}
