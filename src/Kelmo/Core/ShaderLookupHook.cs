using Kelmo.Engine;

namespace Kelmo;

/// <summary>Where the shader registry leaves its look-up: by name, with or without the fallback shader.</summary>
public class ShaderLookupHook : Singleton<ShaderLookupHook>
{
    public Func<string, bool, Shader?>? FindShader { get; set; }
}
