using Kelmo.Engine;

namespace Kelmo;

/// <summary>The shaders of this room. A game that brings one of the same name replaces ours.</summary>
static class ScreenShaders
{
    /// <summary>White, and with the right depth: for cameras that only ask where bodies are.</summary>
    public static Shader WhiteShape => Find(nameof(WhiteShape));

    /// <param name="file">Without folder and ending; the shader's own name is "Screen/" and this.</param>
    public static Shader Find(string file) =>
        ShaderRegistry.Current.FindOwn("Screen/" + file, file + ".shader");

    /// <summary>None when the device refuses the shader.</summary>
    public static Material? MaterialOf(Shader? shader) =>
        shader.OrNull() is { IsSupported: true } works ? new Material(works) : null;
}
