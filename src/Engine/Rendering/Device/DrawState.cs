namespace Kelmo.Engine;

internal enum CullMode : byte
{
    Off,
    Front,
    Back,
}

internal enum CompareMode : byte
{
    Always,
    Never,
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
}

internal enum BlendFactor : byte
{
    Zero,
    One,
    SourceColour,
    OneMinusSourceColour,
    SourceAlpha,
    OneMinusSourceAlpha,
    TargetColour,
    OneMinusTargetColour,
    TargetAlpha,
    OneMinusTargetAlpha,
}

internal enum BlendOperation : byte
{
    Add,
    Subtract,
    ReverseSubtract,
    Min,
    Max,
}

[Flags]
internal enum ColourMask : byte
{
    None = 0,
    Red = 1,
    Green = 2,
    Blue = 4,
    Alpha = 8,
    All = 15,
}

/// <summary>How a source pixel is mixed with what the target already shows.</summary>
internal readonly record struct BlendState(
    BlendFactor Source, BlendFactor Target, BlendFactor SourceAlpha, BlendFactor TargetAlpha, BlendOperation Operation)
{
    public static BlendState Off => new(BlendFactor.One, BlendFactor.Zero, BlendFactor.One, BlendFactor.Zero, BlendOperation.Add);
}

/// <summary>Everything but the stencil that a pass fixes about its draws.</summary>
internal readonly record struct DrawState(
    CullMode Cull, CompareMode Depth, bool WritesDepth, BlendState Blend, ColourMask Mask, float DepthOffset)
{
    /// <summary>Cuts holes and edges that lie within a triangle: there, too, the samples of a pixel differ.</summary>
    public bool IsCutout { get; init; }

    public static DrawState Default => new(CullMode.Back, CompareMode.LessEqual, true, BlendState.Off, ColourMask.All, 0);

    /// <summary>Each covered pixel is written whole, whatever the target held.</summary>
    public bool Covers => Blend == BlendState.Off && Mask == ColourMask.All;

    /// <summary>Nothing shines through what it draws.</summary>
    public bool IsSolid => Covers && WritesDepth;
}
