/*
 * Blends a camera's picture at its edges with a copy of what was there before it drew.
 * OnBeforeRender takes that copy from the active target, and Draw later hands it to the material
 * with the width of the fade. The copy is a pooled texture, held between those two calls and given
 * back by Forget.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets the edges of a camera's picture fade into what lies beneath it.</summary>
public sealed class CameraFadeout : CameraEffect
{
    static readonly int Beneath = Shader.PropertyId("_Beneath");
    static readonly int FadingWidth = Shader.PropertyId("_FadingWidth");

    /// <summary>Of a screen whose height is that of the UI's reference.</summary>
    public float fadeoutWidth = 100;

    Camera? eye;
    RenderTexture? beneath;

    protected override void OnCreated()
    {
        eye = SceneObject.FindComponent<Camera>();
        if (eye == null)
            ClientLog.Error("{0} has no camera whose edges could fade", SceneObject.Name);
    }

    protected override void OnBeforeRender()
    {
        // The copy of the last rendering is kept until here, so it must go back before the field
        // is overwritten.
        Forget();
        if (eye == null)
            return;
        beneath = RenderTexture.GetTemporary(eye.PixelWidth, eye.PixelHeight);
        Graphics.CopyActive(beneath);
    }

    protected override void OnDisabled()
    {
        Forget();
        base.OnDisabled();
    }

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        material.SetTexture(Beneath, beneath);
        // On a screen twice as high as the reference, a width of 100 becomes 200.
        material.SetFloat(FadingWidth, fadeoutWidth * Screen.Height / UIConstants.ReferenceResolution.Y);
        Graphics.Blit(source, destination, material);
    }

    void Forget()
    {
        if (beneath != null)
            RenderTexture.ReleaseTemporary(beneath);
        beneath = null;
    }
}
