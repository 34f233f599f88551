/*
 * Draws a camera on demand, swaps its shader for another, and copies or resets its settings.
 * RenderWithShader sets the replacement only around one call of Render, while SetReplacementShader
 * keeps it until it is changed. Reset and CopySettings both go through TakeSettings, the one list
 * of what counts as a setting. Command buffers are not in that list, so they stay with their
 * camera.
 */
using System.Numerics;

namespace Kelmo.Engine;

public sealed partial class Camera
{
    Shader? replacement;
    string replacementTag = "";

    /// <summary>Every setting as it was when the camera was new.</summary>
    public void Reset()
    {
        // A new camera supplies the starting values, so they need no second list here.
        // TakeSettings is called directly, which leaves the pose alone.
        var fresh = new Camera();
        TakeSettings(fresh);
        fresh.End();
    }

    public void ResetTransparencySort() => (TransparencySort, TransparencySortAxis) = (0, Vector3.UnitZ);

    /// <summary>
    /// Draws everything with another shader. With a tag, a pass of it draws only shaders that bear the value it names.
    /// </summary>
    public void SetReplacementShader(Shader? shader, string tag) => (replacement, replacementTag) = (shader, tag ?? "");

    public void RemoveReplacementShader() => SetReplacementShader(null, "");

    /// <summary>Draws now, also while the camera is switched off.</summary>
    public void Render()
    {
        if (GraphicsDevice.Current == null)
            return;
        Rendering.Shadows.Forget();
        Rendering.Draw(this);
    }

    public void RenderWithShader(Shader? shader, string tag)
    {
        // Put back in the finally block, so a replacement set earlier survives even when drawing
        // throws.
        var before = (replacement, replacementTag);
        SetReplacementShader(shader, tag);
        try
        {
            Render();
        }
        finally
        {
            (replacement, replacementTag) = before;
        }
    }

    public void RenderWithoutRestore() => Render();

    /// <summary>Takes over all settings, the target and the pose of the other.</summary>
    public void CopySettings(Camera other)
    {
        TakeSettings(other);
        // The pose is copied only when both cameras have an owner; otherwise the settings alone
        // are taken over.
        if (Owner is not null && other.Owner is not null)
            Transform.SetPositionAndRotation(other.Transform.Position, other.Transform.Rotation);
    }

    /// <summary>
    /// A setting missing here would survive Reset and be lost in CopySettings. The angle is copied
    /// through its field, since the property may answer with the lens's value: with physical
    /// properties, a sensor height of 24 and a focal length of 50 it gives about 27 degrees, even
    /// if 60 is stored. Setting the property could also change the focal length.
    /// </summary>
    void TakeSettings(Camera other)
    {
        (NearClip, FarClip, fieldOfView) = (other.NearClip, other.FarClip, other.fieldOfView);
        (Orthographic, OrthographicSize) = (other.Orthographic, other.OrthographicSize);
        (RenderingPath, AllowHdr, AllowMultisample) = (other.RenderingPath, other.AllowHdr, other.AllowMultisample);
        (AllowDynamicResolution, ForceIntermediateTexture) = (other.AllowDynamicResolution, other.ForceIntermediateTexture);
        (OpaqueSort, TransparencySort, TransparencySortAxis) = (other.OpaqueSort, other.TransparencySort,
            other.TransparencySortAxis);
        (Depth, CullingMask, EventMask, Kind) = (other.Depth, other.CullingMask, other.EventMask, other.Kind);
        (layerCullDistances, SphericalLayerCull) = (other.layerCullDistances, other.SphericalLayerCull);
        (OcclusionCulling, DepthTextureMode) = (other.OcclusionCulling, other.DepthTextureMode);
        (BackgroundColour, ClearMode) = (other.BackgroundColour, other.ClearMode);
        (ClearStencilAfterLighting, TargetDisplay, Scene) = (other.ClearStencilAfterLighting, other.TargetDisplay, other.Scene);
        (ViewportRect, targetTexture, buffers) = (other.ViewportRect, other.targetTexture, other.buffers);
        (aspect, view, projection, culling) = (other.aspect, other.view, other.projection, other.culling);
        (replacement, replacementTag) = (other.replacement, other.replacementTag);
        (PhysicalProperties, SensorSize, LensShift) = (other.PhysicalProperties, other.SensorSize, other.LensShift);
        (FocalLength, GateFit, JitterTransparent) = (other.FocalLength, other.GateFit, other.JitterTransparent);
        (StereoSeparation, StereoConvergence) = (other.StereoSeparation, other.StereoConvergence);
        (StereoTargetEye, left, right) = (other.StereoTargetEye, other.left, other.right);
    }
}
