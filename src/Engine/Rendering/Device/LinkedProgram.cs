namespace Kelmo.Engine;

/// <summary>A program on the graphics device and what it reads.</summary>
internal sealed class LinkedProgram(uint id, IReadOnlyList<Uniform> uniforms)
{
    public uint Id { get; } = id;

    public IReadOnlyList<Uniform> Uniforms { get; } = uniforms;

    /// <summary>Who wrote the values that it holds: two shaders with the same text share one program.</summary>
    public object? User { get; set; }
}
