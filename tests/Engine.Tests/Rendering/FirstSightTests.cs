namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class FirstSightTests(EngineThread engine)
{
    const string Source = """
        [shader Test/New]
        [pass 0]
        [vertex]
        void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
        [fragment]
        void main() { oColour = vec4(1); }
        """;

    [Fact]
    public void What_is_loaded_is_drawn_once_where_nobody_sees_it() => engine.Run(() =>
    {
        var target = Scenery.Target();
        RenderTexture.Active = target;
        var hidden = Scenery.Quad(Colour.White);
        var shader = Shader.Read(Source, "new");
        hidden.SharedMaterial = new Material(shader);
        hidden.SceneObject.SetActive(false);
        Scenery.Add<TrailRenderer>().SharedMaterial = new Material(Shader.Read(Source, "newer"));
        Scenery.Add<MeshRenderer>();

        PrepareAll();
        Assert.True(shader.HasProgram(0));
        Assert.Same(target, RenderTexture.Active);
        Assert.Equal(default, Scenery.PixelOf(target, 16, 16));
        Assert.True(FirstSight.Prepare(0));

        // Copies of what is known are nothing new, other materials are.
        EngineObject.Copy(hidden);
        Assert.True(FirstSight.Prepare(0));
        hidden.SharedMaterial = new Material(shader);
        Assert.False(FirstSight.Prepare(0));
        EngineObject.DestroyNow(hidden.SceneObject);
        PrepareAll();
    });

    static void PrepareAll()
    {
        var steps = 0;
        while (!FirstSight.Prepare(0))
            Assert.InRange(++steps, 1, 100);
    }
}
