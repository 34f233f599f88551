using System.Reflection;

namespace Kelmo.Engine;

/// <summary>What the program itself needs of shaders; scripts do not see it.</summary>
public static class ShaderHost
{
    const string Include = "#include ";

    extension(Shader shader)
    {
        /// <summary>False for flames, halos and the like: what lies behind them is drawn as if they were not there.</summary>
        public bool HidesWhatIsBehind => shader.Passes is not [{ State.WritesDepth: false }, ..];

        /// <summary>What lies behind can be seen through it, as with glass.</summary>
        public bool IsClear => shader.Passes is [var first, ..] && first.State.Blend != BlendState.Off;
    }

    /// <summary>
    /// Reads a shader file that is embedded in a program part under its bare name. A line "#include NAME" takes in
    /// another file from there.
    /// </summary>
    public static Shader ReadEmbedded(Assembly assembly, string fileName) =>
        Shader.Read(Text(assembly, fileName), fileName).ForAll();

    static string Text(Assembly assembly, string fileName)
    {
        using var stream = assembly.GetManifestResourceStream(fileName)
            ?? throw new ArgumentException($"{assembly.GetName().Name} has no file {fileName}");
        using var reader = new StreamReader(stream);
        return string.Join('\n', reader.ReadToEnd().Split('\n').Select(line =>
            line.StartsWith(Include, StringComparison.Ordinal) ? Text(assembly, line[Include.Length..].Trim()) : line));
    }
}
