using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Lets the camera beside it draw into pictures of our own, takes them through every <see cref="PicturePass"/> that is
/// needed, and shows the result. While none is, the camera draws as it would without this.
/// </summary>
public sealed class PostRenderEffect : ScriptComponent
{
    readonly List<Component> passes = [];
    Camera? eye;
    RenderTexture? usualTarget;
    Rect usualPart;

    /// <summary>As the camera drew it. Light may be brighter than 1.</summary>
    internal RenderTexture? Scene { get; private set; }

    internal RenderTexture? Depth { get; private set; }

    /// <summary>What was shown last, until the camera draws again. None when nobody would have seen it.</summary>
    internal RenderTexture? LastFrame { get; private set; }

    protected override void OnEnabled()
    {
        eye = SceneObject.FindComponent<Camera>();
        if (GraphicsQuality.Current.SupportsImageEffects())
            return;
        ClientLog.Info("This device shows the scene without effects");
        Enabled = false;
    }

    protected override void OnBeforeRender()
    {
        ReturnLastFrame();
        FindPasses();
        if (eye == null || passes.Count == 0)
            return;
        (usualTarget, usualPart) = (eye.TargetTexture, eye.ViewportRect);
        Scene = Sized(Scene, "Scene", RenderFormat.ArgbHalf, 0);
        Depth = Sized(Depth, "Depth", RenderFormat.Depth, 24);
        eye.SetTargetBuffers(Scene.ColourBuffer, Depth.DepthBuffer);
        eye.ViewportRect = new Rect(0, 0, 1, 1);
    }

    protected override void OnAfterRender()
    {
        if (eye == null || Scene == null || passes.Count == 0)
            return;
        (eye.TargetTexture, eye.ViewportRect) = (usualTarget, usualPart);
        LastFrame = Scene;
        FindPasses();
        foreach (var pass in passes)
            Run((PicturePass)pass, Scene.Descriptor);
        Graphics.Blit(LastFrame, null);
        if (!Camera.FillsPixels)
            ReturnLastFrame();
    }

    protected override void OnDisabled() => ReturnLastFrame();

    protected override void OnDestroyed()
    {
        EngineObject.DestroyNow(Scene, assets: true);
        EngineObject.DestroyNow(Depth, assets: true);
    }

    void Run(PicturePass pass, RenderTextureDescriptor like)
    {
        var next = RenderTexture.GetTemporary(like);
        pass.Stack = this;
        if (pass.Apply(LastFrame!, next))
            (LastFrame, next) = (next, LastFrame!);
        RenderTexture.ReleaseTemporary(next);
    }

    void FindPasses()
    {
        SceneObject.Components(typeof(PicturePass), passes);
        passes.RemoveAll(static pass => !((PicturePass)pass).IsActiveAndEnabled || !((PicturePass)pass).IsNeeded);
        passes.Sort(static (first, second) => ((PicturePass)first).Order.CompareTo(((PicturePass)second).Order));
    }

    /// <summary>The scene's own picture is not borrowed, and stays.</summary>
    void ReturnLastFrame()
    {
        if (LastFrame != null)
            RenderTexture.ReleaseTemporary(LastFrame);
        LastFrame = null;
    }

    RenderTexture Sized(RenderTexture? texture, string name, RenderFormat format, int depthBits)
    {
        var (width, height) = (eye!.PixelWidth, eye.PixelHeight);
        if (texture == null)
            texture = new RenderTexture(width, height, depthBits, format) { Name = name };
        var samples = usualTarget == null ? Quality.AntiAliasing : usualTarget.Samples;
        texture.Descriptor = texture.Descriptor with { Width = width, Height = height, Samples = samples };
        return texture;
    }
}
