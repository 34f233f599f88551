namespace Kelmo.Engine;

internal enum ShaderPropertyKind : byte
{
    Number,
    Vector,
    Colour,
    Matrix,
    Texture,
    Cube,
}

/// <summary>A value that materials of a shader can set, and what it is until they do.</summary>
/// <param name="DefaultTexture">Name of a built-in texture: white, black, grey, normal or none.</param>
internal sealed record ShaderProperty(string Name, ShaderPropertyKind Kind, PropertyValue Default, string DefaultTexture = "")
{
    public int Id { get; } = PropertyIds.Of(Name);
}
