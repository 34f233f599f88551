/*
 * Draws the camera's models a second time, alone, and makes the glow from that picture. Draw
 * borrows a texture, lets See fill it through a second camera, and passes it with the source to
 * the pyramid, which writes the destination. The texture goes back to the pool afterwards.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A glow around the models that a camera draws, and around nothing that lies beneath its picture.</summary>
public sealed class ModelCameraBloom : CameraEffect
{
    readonly BloomPyramid pyramid = new();

    public float intensity = 1.2f;
    public float threshold = 1;
    public float softThreshold;
    public float anamorphicRatio;
    public float diffusion = 7;
    public Colour addColour;
    public bool isFast;

    /// <summary>Without the models.</summary>
    public bool showsGlowAlone;

    Camera? eye;

    private protected override string ShaderFile => nameof(BloomPyramid);

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        var models = RenderTexture.GetTemporary(source.Width, source.Height, 24, RenderFormat.ArgbHalf);
        See(models);
        var look = BloomLook.Of(intensity, threshold, softThreshold, anamorphicRatio, diffusion, addColour, isFast);
        pyramid.Draw(models, source, destination, material, look, shownLevel: showsGlowAlone ? 1 : 0);
        RenderTexture.ReleaseTemporary(models);
    }

    /// <summary>Draws the same models over nothing. Light may be brighter than 1 there.</summary>
    void See(RenderTexture picture)
    {
        if (eye == null)
        {
            eye = new SceneObject("Glowing models").AddComponent<Camera>();
            // Switched off, it draws only when Render is called below.
            eye.Enabled = false;
            eye.Transform.SetParent(Transform, false);
        }

        // Copied for each picture, so changes to the main camera carry over. Background, target
        // and viewport must be set after this, or the copy would overwrite them.
        eye.CopySettings(SceneObject.FindComponent<Camera>()!);
        (eye.ClearMode, eye.BackgroundColour) = (ClearMode.Colour, Colour.Clear);
        (eye.TargetTexture, eye.ViewportRect) = (picture, new Rect(0, 0, 1, 1));
        eye.Render();
        // Detached because Draw returns the texture to the pool.
        eye.TargetTexture = null;
    }
}
