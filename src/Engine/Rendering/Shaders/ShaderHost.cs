using System.Reflection;

namespace Kelmo.Engine;

/// <summary>Loading of shaders, which scripts do not see.</summary>
public static class ShaderHost
{
    /// <summary>Reads a shader file that is embedded in a program part under its bare name.</summary>
    public static Shader ReadEmbedded(Assembly assembly, string fileName)
    {
        using var stream = assembly.GetManifestResourceStream(fileName)
            ?? throw new ArgumentException($"{assembly.GetName().Name} has no file {fileName}");
        using var reader = new StreamReader(stream);
        return Shader.Read(reader.ReadToEnd(), fileName);
    }
}
