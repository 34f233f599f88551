using System.Reflection;

namespace Kelmo.Engine;

/// <summary>The engine's own shaders, read when they are first asked for, and a search through all loaded ones.</summary>
internal sealed class ShaderLibrary
{
    const string Suffix = ".shader";

    readonly Dictionary<string, Shader> own = [];

    /// <summary>Draws whatever has no shader that works.</summary>
    public Shader Broken => Own("Broken");

    /// <summary>An embedded file by its name without folder and suffix.</summary>
    public Shader Own(string fileName)
    {
        if (own.TryGetValue(fileName, out var shader))
            return shader;
        shader = ShaderHost.ReadEmbedded(Assembly.GetExecutingAssembly(), fileName + Suffix);
        own.Add(fileName, shader);
        return shader;
    }

    /// <summary>
    /// Of several with one name the last that was loaded: it belongs to the newest release. The engine's own stand back.
    /// </summary>
    public Shader? Find(string name)
    {
        foreach (var file in Assembly.GetExecutingAssembly().GetManifestResourceNames())
            if (file.EndsWith(Suffix, StringComparison.Ordinal))
                Own(file[..^Suffix.Length]);
        return Runtime.Current.Objects.All<Shader>().FindLast(shader => shader.Name == name && !own.ContainsValue(shader))
            ?? own.Values.FirstOrDefault(shader => shader.Name == name);
    }
}
