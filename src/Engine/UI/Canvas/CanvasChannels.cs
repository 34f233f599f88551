namespace Kelmo.Engine;

/// <summary>What vertices carry besides position, colour and the first texture coordinates.</summary>
[Flags]
public enum CanvasChannels
{
    None = 0,
    Uv1 = 1,
    Uv2 = 2,
    Uv3 = 4,
    Normal = 8,
    Tangent = 16,
}
