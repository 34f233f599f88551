using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Small things to put before a camera, and a look at what came of it.</summary>
internal static class Scenery
{
    /// <summary>Sees two units up and down, one pixel is one eighth of a unit on a square target of 32 pixels.</summary>
    public static Camera Camera(RenderTexture? target = null, float depth = 0)
    {
        var camera = Add<Camera>("Camera");
        camera.Transform.Position = new Vector3(0, 0, -10);
        camera.Orthographic = true;
        camera.OrthographicSize = 2;
        camera.ClearMode = ClearMode.Colour;
        camera.BackgroundColour = Colour.Black;
        camera.TargetTexture = target;
        camera.Depth = depth;
        return camera;
    }

    public static RenderTexture Target(int side = 32) => new(side, side, 24);

    /// <summary>One unit in size, facing the camera.</summary>
    public static MeshRenderer Quad(Colour colour, Vector3 position = default, string shader = "Unlit")
    {
        var quad = SceneObject.CreatePrimitive(PrimitiveKind.Quad);
        quad.Transform.Position = position;
        var renderer = (MeshRenderer)quad.FindComponent(typeof(MeshRenderer))!;
        renderer.SharedMaterial = new Material(Shader.Find(shader)!) { Colour = colour };
        return renderer;
    }

    public static T Add<T>(string name = "Object") where T : Component => (T)new SceneObject(name).AddComponent(typeof(T));

    public static Colour32 PixelOf(RenderTexture? target, int x, int y)
    {
        var before = RenderTexture.Active;
        RenderTexture.Active = target;
        var pixel = new Texture2D(1, 1);
        pixel.ReadPixels(new Rect(x, y, 1, 1), 0, 0);
        RenderTexture.Active = before;
        return pixel.GetPixels32()[0];
    }
}
