namespace Kelmo;

/// <summary>How a material mixes with what lies behind it.</summary>
public enum MaterialBlend
{
    AlphaBlend = 0,
    Additive = 1,
}
