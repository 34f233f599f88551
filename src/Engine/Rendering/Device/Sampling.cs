namespace Kelmo.Engine;

/// <summary>How shaders read a texture between and beyond its pixels.</summary>
internal readonly record struct Sampling(
    FilterMode Filter, TextureWrapMode WrapU, TextureWrapMode WrapV, bool HasMips, int Anisotropy, float MipBias);
