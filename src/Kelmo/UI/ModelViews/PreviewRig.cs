/*
 * Builds two branches below a parent: a canvas with its own camera for pictures, and a shadow
 * camera beside a model camera. The constructor leaves the shadow camera without mask or shader;
 * FollowWithShadows derives its settings and the drawing order of all three from the model camera.
 * Destroy takes both branches down.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The cameras of a preview, in the order in which they draw: pictures, shadows, models. Each keeps what is there already.
/// </summary>
sealed class PreviewRig
{
    static readonly string[] BodyLayers =
        ["LayerMainRole", "LayerOtherRole", "LayerMonster", "LayerNpc", "LayerOtherEntity", "LayerModelView"];

    /// <summary>
    /// The shadow camera's mask leaves these out, so effects get no shadow from it.
    /// </summary>
    static readonly string[] EffectLayers =
        ["LayerEffect", "LayerEntityEffect", "LayerEntityEffectFixed", "LayerScript1", "LayerScript2", "LayerScript3"];

    public PreviewRig(Transform parent)
    {
        (PictureRoot, ModelRoot) = (Below(parent, "Pictures"), Below(parent, "Models"));
        PictureRoot.Transform.LocalPosition = new Vector3(0, 20, 0);
        Pictures = UIRoot.MakeCamera(Below(PictureRoot.Transform, "Camera"));
        Canvas = Below(PictureRoot.Transform, "Canvas").AddComponent<Canvas>();
        (Canvas.RenderMode, Canvas.Camera) = (CanvasRenderMode.BeforeCamera, Pictures);
        // 10 units lie between the clip planes of 0.01 and 50 that MakeCamera sets; beyond them
        // the canvas would not be seen.
        Canvas.PlaneDistance = UIConstants.PlaneDistance;
        Canvas.SceneObject.Layer = UIConstants.UILayer;
        UIRoot.MakeScaler(Canvas);

        Shadows = Below(ModelRoot.Transform, "Shadows").AddComponent<Camera>();
        Models = Below(ModelRoot.Transform, "Camera").AddComponent<Camera>();
        (Models.ClearMode, Models.CullingMask) = (ClearMode.Depth, MaskOf(BodyLayers) | MaskOf(EffectLayers));

        // What glows at the edge fades like the rest.
        Glow = Models.SceneObject.AddComponent<ModelCameraBloom>();
        Fadings = [Models.SceneObject.AddComponent<CameraFadeout>(), Shadows.SceneObject.AddComponent<CameraFadeout>()];
    }

    public SceneObject PictureRoot { get; }

    public SceneObject ModelRoot { get; }

    public Canvas Canvas { get; }

    public Camera Pictures { get; }

    public Camera Shadows { get; }

    public Camera Models { get; }

    public ModelCameraBloom Glow { get; }

    public CameraFadeout[] Fadings { get; }

    /// <summary>After each change of the model camera.</summary>
    public void FollowWithShadows(bool isOn)
    {
        // The copy comes first, because the values set after it are those in which the shadow
        // camera differs.
        Shadows.CopySettings(Models);
        Shadows.Enabled = isOn && Models.Enabled;
        (Shadows.CullingMask, Shadows.Depth) = (MaskOf(BodyLayers), Models.Depth - 0.001f);
        Shadows.SetReplacementShader(ScreenShaders.Find("PreviewShadow"), "");
        // With the models at depth 90, pictures get 89.998 and shadows 89.999; the lower depth
        // draws first.
        Pictures.Depth = Models.Depth - 0.002f;
    }

    public void Destroy()
    {
        EngineObject.DestroyNow(PictureRoot);
        EngineObject.DestroyNow(ModelRoot);
    }

    static SceneObject Below(Transform parent, string name)
    {
        var made = new SceneObject(name);
        made.Transform.SetParent(parent, false);
        return made;
    }

    /// <summary>
    /// Adding works like a bitwise or only while the numbers differ: 8 and 9 give 256 + 512 = 768,
    /// but 8 twice would give 512, which is layer 9.
    /// </summary>
    static int MaskOf(string[] layers) => layers.Sum(static name => 1 << ProjectLayers.Number(name));
}
