using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Makes one picture of another. A new effect is a class and, beside it, a shader file of its name: a
/// <see cref="CameraEffect"/> for any camera, a <see cref="PicturePass"/> where the main camera's order of passes counts.
/// </summary>
public abstract class ScreenEffect : ScriptComponent
{
    Shader? chosen;
    Material? material;

    /// <summary>Another class's file, for effects that share one.</summary>
    private protected virtual string ShaderFile => GetType().Name;

    private protected Shader? Chosen
    {
        get => chosen.OrNull() ?? ScreenShaders.Find(ShaderFile);
        set => chosen = value;
    }

    /// <summary>False when nothing is drawn, since the device refuses the shader.</summary>
    internal virtual bool Apply(RenderTexture source, RenderTexture destination)
    {
        if (material == null)
            material = ScreenShaders.MaterialOf(Chosen);
        if (material == null)
            return false;
        Draw(source, destination, material);
        return true;
    }

    protected override void OnDisabled()
    {
        if (material != null)
            EngineObject.DestroyNow(material, assets: true);
        material = null;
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
}
