/*
 * Renders the scene's depth from the sun into a texture and publishes it to shaders. OnCreated
 * builds the hidden camera and its target once; OnBeforeRender aims and runs it, then publishes
 * the matching matrix. Both values are global to shaders, so a second instance would overwrite
 * them.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Looks down with the sun before the camera draws, so that shaders know what the light does not reach.</summary>
public sealed class SunShadow : ScriptComponent
{
    /// <summary>
    /// The view covers 44 by 44 units around the world's origin, since Reach is half its height.
    /// Things outside it are missing from the depth picture.
    /// </summary>
    const float Reach = 22, Distance = 40;
    const int PictureSize = 2048;

    Camera? view;

    /// <summary>
    /// Assigned after the component has been created, so OnCreated cannot use it. While it is null,
    /// no depth is drawn.
    /// </summary>
    public Light? Sun { get; set; }

    protected override void OnCreated()
    {
        view = (Camera)new SceneObject("Sun view").AddComponent(typeof(Camera));
        // Disabled so that it draws only when Render is called below.
        view.Enabled = false;
        view.Orthographic = true;
        view.OrthographicSize = Reach;
        (view.NearClip, view.FarClip, view.Aspect) = (1, Distance * 2, 1);
        view.ClearMode = ClearMode.Depth;
        view.SetReplacementShader(ShaderHost.ReadEmbedded(typeof(SunShadow).Assembly, "SunDepth.shader"), "RenderType");
        var depth = new RenderTexture(PictureSize, PictureSize, 24, RenderFormat.Depth) { FilterMode = FilterMode.Point };
        view.SetTargetBuffers(default(RenderBuffer), depth.DepthBuffer);
        Shader.SetGlobalTexture("_SunDepth", depth);
    }

    protected override void OnBeforeRender()
    {
        if (Sun == null)
            return;
        // Backs away from the origin against the light. The origin lies 40 ahead, in the middle of
        // a clip range that ends at 80.
        view!.Transform.SetPositionAndRotation(-Sun.Transform.Forward * Distance, Sun.Transform.Rotation);
        view.Render();
        // Must describe the view just rendered, or shaders would look up the wrong spots.
        Shader.SetGlobalMatrix("_WorldToSun", view.ProjectionMatrix * view.WorldToCameraMatrix);
    }
}
