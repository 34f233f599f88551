using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Shadows that are the characters themselves, pressed flat on the ground below one of them. A second camera draws them into
/// the main camera's scene before anything changes its picture.
/// </summary>
public sealed class CharacterPlaneShadow : ScriptComponent
{
    static readonly int GroundId = Shader.PropertyId("_PlaneShadowGround");
    static readonly int LightId = Shader.PropertyId("_PlaneShadowLight");
    static readonly int ColourId = Shader.PropertyId("_PlaneShadowColour");
    static readonly ClientValue<Camera?> camera = new(default(Camera?));
    static readonly ClientValue<bool> isDrawnWithScene = new(true);

    /// <summary>Along the light or against it. Counts from the next <see cref="SetEnabled"/> on.</summary>
    public Vector4 mLightDir;

    Colour colour;
    HeldEntity focus;
    bool isOn;

    public static Camera? PlaneShadowCam
    {
        get => camera.Value.OrNull();
        set => camera.Value = value;
    }

    /// <summary>Otherwise the camera draws by itself, over the finished picture.</summary>
    public static bool OpenHandlePostEffect
    {
        get => isDrawnWithScene.Value;
        set => isDrawnWithScene.Value = value;
    }

    public static CharacterPlaneShadow Current => ClientParts.Component<CharacterPlaneShadow>();

    /// <summary>None while there are no such shadows.</summary>
    public static Camera? GetShadowCamera() =>
        ClientParts.Find<CharacterPlaneShadow>().OrNull() is { SceneObject.Active: true } ? PlaneShadowCam : null;

    /// <summary>Draws the shadows alone, once.</summary>
    public static void RenderInto(RenderTexture? target)
    {
        if (!OpenHandlePostEffect || PlaneShadowCam is not { } eye)
            return;
        eye.TargetTexture = target;
        eye.Render();
        eye.TargetTexture = null;
    }

    /// <param name="cullingMask">Layers of those who have a shadow.</param>
    /// <param name="focus">Whose ground it is; without it there are no shadows.</param>
    /// <returns>False on a device that cannot do it; nothing has changed then.</returns>
    public bool Enable(bool on, Colour shadowColour, Vector4 lightDirection, int cullingMask, SceneEntity? focus)
    {
        if (!GraphicsQuality.Current.SupportsStencil())
            return false;
        SceneObject.SetActive(on);
        if (on)
        {
            (Enabled, colour, mLightDir, this.focus) = (true, shadowColour, lightDirection, new HeldEntity(focus));
            LookAt(cullingMask);
        }

        SetEnabled(on);
        return true;
    }

    public void SetEnabled(bool on)
    {
        isOn = on;
        if (!on)
        {
            if (PlaneShadowCam is { } eye)
                eye.Enabled = false;
            MainPicture.SwitchOff<PlaneShadowPass>();
            return;
        }

        var length = mLightDir.Length();
        mLightDir = length > 0.00001f ? mLightDir / length : Vector4.Zero;
        Shader.SetGlobalVector(LightId, mLightDir);
        Shader.SetGlobalColour(ColourId, colour);
    }

    /// <summary>Into a scene that the main camera has just drawn.</summary>
    internal void Draw(Camera main, RenderTexture scene, RenderTexture depth)
    {
        if (!isOn || !SceneObject.Active || !OpenHandlePostEffect || PlaneShadowCam is not { } eye || !Follow(main, eye))
            return;
        eye.SetTargetBuffers(scene.ColourBuffer, depth.DepthBuffer);
        eye.ViewportRect = new Rect(0, 0, 1, 1);
        eye.Render();
        eye.TargetTexture = null;
    }

    protected override void OnLate()
    {
        if (!isOn || PlaneShadowCam is not { } eye)
            return;
        if (OpenHandlePostEffect)
            MainPicture.Switch<PlaneShadowPass>(true);
        else
            MainPicture.SwitchOff<PlaneShadowPass>();
        eye.Enabled = !OpenHandlePostEffect && Camera.Main is { } main && Follow(main, eye);
    }

    protected override void OnDisabled() => MainPicture.SwitchOff<PlaneShadowPass>();

    void LookAt(int cullingMask)
    {
        if (PlaneShadowCam == null)
        {
            if (CameraEffectControl.Current.MainCamera() is not { } main)
            {
                ClientLog.Warning("There is no main camera that could show shadows on the ground");
                return;
            }

            PlaneShadowCam = SceneObject.FindOrAdd<Camera>();
            PlaneShadowCam.CopySettings(main);
            (PlaneShadowCam.Enabled, PlaneShadowCam.TargetTexture) = (false, null);
            PlaneShadowCam.ClearMode = ClearMode.Nothing;
            PlaneShadowCam.Depth = GameDefines.Current.PlaneShadowCameraDepth;
            PlaneShadowCam.SetReplacementShader(ScreenShaders.Find(nameof(CharacterPlaneShadow)), "");
        }

        PlaneShadowCam.CullingMask = cullingMask;
    }

    /// <summary>False when there is nobody whose ground could bear shadows.</summary>
    bool Follow(Camera main, Camera eye)
    {
        if (focus.Root is not { } root)
            return false;
        eye.Transform.SetPositionAndRotation(main.Transform.Position, main.Transform.Rotation);
        (eye.FieldOfView, eye.NearClip, eye.FarClip) = (main.FieldOfView, main.NearClip, main.FarClip);
        eye.ViewportRect = main.ViewportRect;
        var (point, normal) = (root.Position, Vector3.UnitY);
        if (Ground.Find(point, out var ground))
            (point, normal) = (ground.Point, ground.Normal);
        Shader.SetGlobalVector(GroundId, new Vector4(normal, -Vector3.Dot(normal, point)));
        return true;
    }
}
