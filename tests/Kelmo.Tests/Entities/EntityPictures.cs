/*
 * Sets up a lit scene with a ground slab and a camera that draws into its own texture, so that
 * entities standing there can be photographed. The constructor builds it all once; Take renders
 * the scene as it stands at that moment and returns the pixels. The ambient light goes into the
 * global RenderSettings, so it reaches beyond this object.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>A sunny place with a camera, and the picture that it takes.</summary>
sealed class EntityPictures
{
    readonly RenderTexture target;
    readonly Camera camera;

    public EntityPictures(int width, int height, Vector3 eye, Vector3 goal)
    {
        target = new RenderTexture(width, height, 24);
        camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.TargetTexture, camera.FieldOfView) = (target, 40);
        (camera.ClearMode, camera.BackgroundColour) = (ClearMode.Colour, new Colour(0.7f, 0.8f, 0.85f));
        camera.Transform.Position = eye;
        camera.Transform.LookAt(goal);
        var sun = new SceneObject("Sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(45, 20, 0);
        var shade = new Colour(0.5f, 0.5f, 0.55f);
        (RenderSettings.AmbientSky, RenderSettings.AmbientEquator) = (shade, shade);
        RenderSettings.AmbientGround = shade;

        var ground = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        ground.Layer = GameDefines.Current.LayerGround;
        // The cube is one unit high, so centring it at -0.5 puts its top at height 0.
        ground.Transform.Position = new Vector3(0, -0.5f, 0);
        ground.Transform.LocalScale = new Vector3(60, 1, 60);
        var shader = ShaderRegistry.Current.FindShader("Scene/Prop")!;
        ground.FindComponent<MeshRenderer>()!.SharedMaterial =
            new Material(shader) { Colour = new Colour(0.55f, 0.65f, 0.4f) };
    }

    public Colour32[] Take(string? file = null)
    {
        camera.Render();
        // ReadPixels copies from the active render texture, so the target takes that place and the
        // former one returns afterwards.
        var before = RenderTexture.Active;
        RenderTexture.Active = target;
        var picture = new Texture2D(target.Width, target.Height);
        picture.ReadPixels(new Rect(0, 0, target.Width, target.Height), 0, 0);
        RenderTexture.Active = before;
        if (file != null)
            File.WriteAllBytes(file, picture.EncodePng());
        return picture.GetPixels32();
    }
}
