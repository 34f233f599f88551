namespace Kelmo.Engine;

/// <summary>The colour or the depth half of a target. The default stands for no target.</summary>
public readonly struct RenderBuffer
{
    internal RenderBuffer(RenderTexture owner) => Owner = owner;

    internal RenderTexture? Owner { get; }
}
