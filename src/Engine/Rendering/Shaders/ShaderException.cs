namespace Kelmo.Engine;

/// <summary>A shader file or its source is wrong. The message names the line.</summary>
public sealed class ShaderException(string message) : Exception(message);
