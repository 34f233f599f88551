using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Changes the whole picture of the camera beside it. A new effect is a class and, beside it, a shader file of its name.
/// While that shader does not work, the picture stays as it is.
/// </summary>
public abstract class CameraEffect : ScriptComponent
{
    Shader? chosen;
    Material? material;

    /// <summary>Another class's file, for effects that share one.</summary>
    private protected virtual string ShaderFile => GetType().Name;

    private protected Shader? Chosen
    {
        get => chosen.OrNull() ?? (chosen = ScreenShaders.Find(ShaderFile));
        set
        {
            chosen = value;
            ForgetMaterial();
        }
    }

    protected override void OnDisabled() => ForgetMaterial();

    protected sealed override void OnPicture(RenderTexture source, RenderTexture destination)
    {
        if (material == null)
            material = ScreenShaders.MaterialOf(Chosen);
        if (material != null)
            Draw(source, destination, material);
    }

    /// <summary>The material is a new one after each switching on: it knows only what is written here.</summary>
    private protected virtual void Draw(RenderTexture source, RenderTexture destination, Material material) =>
        Graphics.Blit(source, destination, material);

    /// <summary>For effects that weak devices do without.</summary>
    private protected void StopOnWeakDevice()
    {
        if (!GraphicsQuality.Current.SupportsImageEffects())
            Enabled = false;
    }

    void ForgetMaterial()
    {
        if (material != null)
            EngineObject.DestroyNow(material);
        material = null;
    }
}
