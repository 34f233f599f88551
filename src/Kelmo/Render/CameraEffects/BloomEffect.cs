using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A small glow, for cameras whose assets carry it.</summary>
public sealed class BloomEffect : ImageEffectBase
{
    const int Filter = 0, Blur = 1, Stretch = 2, Combine = 3;

    static readonly int Glow = Shader.PropertyId("_Glow");

    /// <summary>Brightness that each colour must have to glow, and by how much the rest is multiplied.</summary>
    public Vector4 _FilterValue;

    /// <summary>Where the four samples of the blur lie: x and y of one pair, then of the other, in pixels.</summary>
    public Vector4 _Offsets;

    public float _StretchWidth;

    /// <summary>1 lets only parts glow whose alpha says so.</summary>
    public float _AlphaMask;

    /// <summary>Strength of the glow in the picture.</summary>
    public float _Combine;

    /// <summary>Whether the values count; without it those of the shader do.</summary>
    public bool testMode;

    protected override void OnStart() => StopOnWeakDevice();

    private protected override void Draw(RenderTexture source, RenderTexture destination, Material material)
    {
        if (testMode)
            Write(material);
        var glow = PassChain.Begin(source, source.Width / 4, source.Height / 4, material, Filter);
        PassChain.Continue(ref glow, material, Blur);
        PassChain.Continue(ref glow, material, Stretch);
        material.SetTexture(Glow, glow);
        Graphics.Blit(source, destination, material, Combine);
        RenderTexture.ReleaseTemporary(glow);
    }

    void Write(Material material)
    {
        material.SetVector(nameof(_FilterValue), _FilterValue);
        material.SetVector(nameof(_Offsets), _Offsets);
        material.SetFloat(nameof(_StretchWidth), _StretchWidth);
        material.SetFloat(nameof(_AlphaMask), _AlphaMask);
        material.SetFloat(nameof(_Combine), _Combine);
    }
}
