namespace Kelmo.Engine;

/// <summary>A program on the graphics device and what it reads.</summary>
internal sealed record LinkedProgram(uint Id, IReadOnlyList<Uniform> Uniforms);
