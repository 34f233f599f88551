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

    readonly MirrorView view = new("Mirrored scene", FilterMode.Bilinear);

    /// <summary>Layers that are mirrored. That of the water never is.</summary>
    [Stored] int reflectionMask = -1;

    /// <summary>Otherwise the mirror is black where there is nothing.</summary>
    [Stored] bool reflectSkybox;

    /// <summary>The property of the material that takes the picture.</summary>
    [Stored] string reflectionSampler = "_Mirror";

    /// <summary>Metres above the surface where the mirror begins.</summary>
    [Stored] float clipPlaneOffset = 0.07f;

    int lastFrame = -1;

    int Sampler => Shader.PropertyId(reflectionSampler);

    /// <summary>Half as many pixels a side as the camera has.</summary>
    internal void RenderFor(Camera main)
    {
        if (lastFrame == GameClock.FrameCount || !IsActiveAndEnabled || sharedMaterial == null || !sharedMaterial.HasProperty(Sampler))
            return;
        lastFrame = GameClock.FrameCount;
        var eye = view.Prepare(Math.Max(main.PixelWidth / 2, 1), Math.Max(main.PixelHeight / 2, 1), 24);
        (eye.ClearMode, eye.BackgroundColour) = (reflectSkybox ? ClearMode.Sky : ClearMode.Colour, Colour.Black);
        eye.CullingMask = reflectionMask & ~(1 << GameDefines.Current.LayerWater);
        if (view.Draw(main, Transform.Position, Transform.Up, clipPlaneOffset))
            view.ShowIn(sharedMaterial, Sampler);
    }

    protected override void OnDisabled()
    {
        view.Release();
        view.ShowIn(sharedMaterial, Sampler);
    }
}
