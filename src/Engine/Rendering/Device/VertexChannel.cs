namespace Kelmo.Engine;

/// <summary>Attribute numbers that every shader shares.</summary>
internal enum VertexAttribute : byte
{
    Position = 0,
    Normal = 1,
    Tangent = 2,
    Colour = 3,
    Uv0 = 4,
    Uv1 = 5,
    Uv2 = 6,
    Uv3 = 7,
    Bones = 8,
    Weights = 9,
}

internal enum VertexValue : byte
{
    /// <summary>Single precision.</summary>
    Number,

    /// <summary>A byte that shaders see as 0 to 1.</summary>
    Fraction,

    /// <summary>A 16-bit index.</summary>
    Index,
}

/// <summary>Where one attribute lies in a vertex buffer. Offset and stride in bytes.</summary>
internal readonly record struct VertexChannel(VertexAttribute Attribute, int Count, VertexValue Value, int Offset, int Stride);
