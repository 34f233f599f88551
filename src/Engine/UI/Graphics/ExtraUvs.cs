using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Texture coordinates that effects hand to their shaders.</summary>
public record struct ExtraUvs(Vector4 Uv1, Vector4 Uv2, Vector4 Uv3);
