using System.Numerics;
using Kelmo.Engine;
using Matrix4x4 = Kelmo.Engine.Matrix4x4;

namespace Kelmo;

/// <summary>
/// Shows entities, with their shadows and a glow, before pictures in a part of the screen. They stand where its object is:
/// away from the scene. Places and sizes on the screen are in units of the UI, from its middle.
/// </summary>
public sealed partial class ModelPreview : ScriptComponent
{
    static readonly int Ground = Shader.PropertyId("_PreviewGround");
    static readonly int Light = Shader.PropertyId("_PreviewLight");
    static readonly int ShadowColour = Shader.PropertyId("_PreviewShadowColour");

    // The fields of the model camera count from the next call that changes a camera or the shadow.
    public bool modelCameraIsOrthographic;
    public float modelCameraNearClipPlane = 0.01f;
    public float modelCameraFarClipPlane = 110;

    /// <summary>Panels are drawn at 100.</summary>
    public float modelCameraDepth = UIConstants.ModelCameraDepth;

    public Vector3 modelCameraPosition;
    public Vector3 modelCameraRotation;
    public float modelCameraFieldOfView = 60;
    public float modelCameraOrthographicSize = 2;
    public Vector3 modelCameraUIPosition;

    /// <summary>Nothing is seen before it has a size.</summary>
    public Vector3 modelCameraUISize;

    public bool isShadowEnabled = true;
    public Colour shadowColor = new(0, 0, 0, 0.3f);

    /// <summary>From the world to the first entity, on whose ground the shadows lie.</summary>
    [NonSerialized] public Matrix4x4 shadowMatrix = Matrix4x4.Identity;

    public Vector4 shadowLightDirection = new(0.57735026f, 0.57735026f, 0.57735026f, 0);
    public bool isModelCameraFadeoutEnabled = true;
    public float modelCameraFadeoutWidth = 100;
    public bool isModelCameraBloomEnabled;

    /// <summary>Kept for scripts.</summary>
    public bool autoAdjustAtEditor = true;

    PreviewRig? rig;
    (int Width, int Height) screen;

    PreviewRig Rig => rig ?? throw new InvalidOperationException("the preview has been cleared");

    public SceneObject? GetUIRoot() => rig?.PictureRoot.OrNull();

    public SceneObject? GetModelRoot() => rig?.ModelRoot.OrNull();

    /// <param name="lightDirection">Along the light or against it.</param>
    public void SetShadow(bool enable, Colour colour, Vector4 lightDirection)
    {
        var length = lightDirection.Length();
        (isShadowEnabled, shadowColor) = (enable, colour);
        shadowLightDirection = length > 0.00001f ? lightDirection / length : Vector4.Zero;
        PlaceCameras();
    }

    /// <param name="depth">Among the cameras: panels are drawn at 100.</param>
    public void SetCameraParams(
        bool orthographic, float near, float far, float depth, Vector3 position, Vector3 rotation, float fieldOfView,
        float orthographicSize, Vector3 uiPosition, Vector3 uiSize)
    {
        (modelCameraIsOrthographic, modelCameraNearClipPlane, modelCameraFarClipPlane) = (orthographic, near, far);
        (modelCameraDepth, modelCameraPosition, modelCameraRotation) = (depth, position, rotation);
        (modelCameraFieldOfView, modelCameraOrthographicSize) = (fieldOfView, orthographicSize);
        (modelCameraUIPosition, modelCameraUISize) = (uiPosition, uiSize);
        PlaceCameras();
    }

    /// <summary>Lets the edges fade into what lies beneath.</summary>
    public void SetCameraFadeout(bool enable, float width)
    {
        (isModelCameraFadeoutEnabled, modelCameraFadeoutWidth) = (enable, width);
        foreach (var fading in Rig.Fadings)
            (fading.Enabled, fading.fadeoutWidth) = (enable, width * UIUtil.ScreenAspectFactor());
    }

    public void SetCameraBloomEnabled(bool enable)
    {
        if (enable != isModelCameraBloomEnabled)
            Rig.Glow.Enabled = isModelCameraBloomEnabled = enable;
    }

    /// <summary>See <see cref="BloomLook"/>.</summary>
    public void SetBloomParams(
        float intensity, float threshold, float softThreshold, float anamorphicRatio, float diffusion, Colour addColour,
        bool fastMode)
    {
        var glow = Rig.Glow;
        (glow.intensity, glow.threshold, glow.softThreshold) = (intensity, threshold, softThreshold);
        (glow.anamorphicRatio, glow.diffusion) = (anamorphicRatio, diffusion);
        (glow.addColour, glow.isFast) = (addColour, fastMode);
    }

    public void SetCamerasEnabled(bool modelCamera, bool uiCamera)
    {
        (Rig.Models.Enabled, Rig.Pictures.Enabled) = (modelCamera, uiCamera);
        Rig.Shadows.Enabled = modelCamera && isShadowEnabled;
        Rig.Glow.Enabled = isModelCameraBloomEnabled;
    }

    /// <summary>Ends the preview with all that it shows. It cannot be used again.</summary>
    public void Clear()
    {
        ClearModels();
        ClearRawImages();
        Rig.Destroy();
        (rig, models, rawImages) = (null, null, null);
    }

    protected override void OnCreated()
    {
        EngineObject.Keep(SceneObject);
        rig = new PreviewRig(Transform);
        PlaceCameras();
        SetCameraFadeout(isModelCameraFadeoutEnabled, modelCameraFadeoutWidth);
        rig.Glow.Enabled = isModelCameraBloomEnabled;
    }

    protected override void OnLate()
    {
        if (rig != null && screen != (Screen.Width, Screen.Height))
            PlaceCameras();
        if (models is [var first, ..] && first?.GetModelTransform() is { } root)
            shadowMatrix = root.WorldToLocalMatrix;
        Shader.SetGlobalMatrix(Ground, shadowMatrix);
        Shader.SetGlobalColour(ShadowColour, shadowColor);
        Shader.SetGlobalVector(Light, shadowLightDirection);
    }

    protected override void OnDestroyed()
    {
        if (rawImages != null)
            ClearRawImages();
    }

    void PlaceCameras()
    {
        var camera = Rig.Models;
        (camera.Orthographic, camera.OrthographicSize) = (modelCameraIsOrthographic, modelCameraOrthographicSize);
        (camera.NearClip, camera.FarClip) = (modelCameraNearClipPlane, modelCameraFarClipPlane);
        (camera.Depth, camera.FieldOfView) = (modelCameraDepth, modelCameraFieldOfView);
        (camera.Transform.LocalPosition, camera.Transform.LocalEulerAngles) = (modelCameraPosition, modelCameraRotation);
        screen = (Screen.Width, Screen.Height);
        var scale = new Vector2(UIUtil.UIScaleFactor()) / new Vector2(screen.Width, screen.Height);
        var size = new Vector2(modelCameraUISize.X, modelCameraUISize.Y) * scale;
        var middle = new Vector2(0.5f) + new Vector2(modelCameraUIPosition.X, modelCameraUIPosition.Y) * scale;
        camera.ViewportRect = new Rect(middle - size / 2, size);
        Rig.FollowWithShadows(isShadowEnabled);
    }
}
