using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Mirrors the scene in the plane of this object, whose up axis leads out of the mirror. <see cref="WaterTile"/>s ask for
/// it; however many do, it is drawn once a frame.
/// </summary>
public sealed class PlanarReflection : ScriptComponent
{
    /// <summary>Shows the mirror.</summary>
    public Material? sharedMaterial;

    readonly MirrorView view = new();

    /// <summary>Layers that are mirrored. That of the water never is.</summary>
    [Stored] int reflectionMask = -1;

    /// <summary>Otherwise the mirror is black where there is nothing.</summary>
    [Stored] bool reflectSkybox;

    /// <summary>The property of the material that takes the picture.</summary>
    [Stored] string reflectionSampler = "_Mirror";

    /// <summary>Metres above the surface where the mirror begins.</summary>
    [Stored] float clipPlaneOffset = 0.07f;

    Camera? eye;
    RenderTexture? picture;
    int lastFrame = -1;

    internal void RenderFor(Camera main)
    {
        if (lastFrame == GameClock.FrameCount || !Enabled || sharedMaterial == null)
            return;
        lastFrame = GameClock.FrameCount;
        var property = Shader.PropertyId(reflectionSampler);
        if (sharedMaterial.HasProperty(property)
            && view.Draw(main, PreparedEye(main), Transform.Position, Transform.Up, clipPlaneOffset))
            view.ShowIn(sharedMaterial, property, picture);
    }

    protected override void OnDestroyed()
    {
        EngineObject.DestroyNow(picture, assets: true);
        EngineObject.DestroyNow(eye.OrNull()?.SceneObject);
    }

    /// <summary>Half as many pixels a side as the main camera has.</summary>
    Camera PreparedEye(Camera main)
    {
        if (eye == null)
        {
            eye = new SceneObject($"{SceneObject.Name} mirror").AddComponent<Camera>();
            (eye.Enabled, eye.BackgroundColour) = (false, Colour.Black);
        }

        var (width, height) = (Math.Max(main.PixelWidth / 2, 1), Math.Max(main.PixelHeight / 2, 1));
        if (picture == null)
            picture = new RenderTexture(width, height, 24) { Name = eye.SceneObject.Name };
        picture.Descriptor = picture.Descriptor with { Width = width, Height = height };
        (eye.TargetTexture, eye.ClearMode) = (picture, reflectSkybox ? ClearMode.Sky : ClearMode.Colour);
        eye.CullingMask = reflectionMask & ~(1 << GameDefines.Current.LayerWater);
        return eye;
    }
}
