using System.Numerics;

namespace Kelmo.Makers;

/// <summary>A shape standing somewhere, to be photographed.</summary>
internal readonly record struct Exhibit(Shape Shape, Matrix4x4 Place, Picture Texture, float Opacity = 1,
    Matrix4x4[]? Bones = null);
