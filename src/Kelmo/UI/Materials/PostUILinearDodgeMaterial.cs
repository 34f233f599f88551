using Kelmo.Engine;

namespace Kelmo;

/// <summary>Adds a colour, as light does.</summary>
public class PostUILinearDodgeMaterial : BasePostUIMaterial
{
    static readonly int colourId = Shader.PropertyId("_DodgeColor");
    static readonly int weightId = Shader.PropertyId("_DodgeWeight");

    /// <summary>Written here, it changes nothing that is shown; the same goes for the weight.</summary>
    public Colour color = Colour.White;

    /// <summary>How much of the colour is added, from 0 to 1.</summary>
    public float weight;

    private protected override string ShaderFile => "PostUILinearDodge";

    public void SetColor(Colour value)
    {
        if (Shared is { } material)
            material.SetColour(colourId, color = value);
    }

    public void SetWeight(float value)
    {
        if (Shared is { } material)
            material.SetFloat(weightId, weight = value);
    }

    /// <summary>Lights up and fades again, also when this component ends meanwhile: others share the light.</summary>
    public void Flash(float duration) => TweenManager.Sequence()
        .Append(TweenManager.To(SetWeight, 0, 1, duration / 2).SetEase(Ease.OutExpo))
        .Append(TweenManager.To(SetWeight, 1, 0, duration / 2).SetEase(Ease.OutExpo));

    private protected override void Fill(Material material)
    {
        material.SetColour(colourId, color);
        material.SetFloat(weightId, weight);
    }
}
