/*
 * Turns every Lua file embedded in this assembly into a demo. Embedded finds and reads the
 * sources; Build runs one of them in a new script host and hands its update function to a
 * ScriptFrames component, which calls it from then on.
 */
using System.Reflection;
using System.Text;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Demos;

/// <summary>
/// A scene that a script builds. Its first line says what there is to see; its function "update" runs every frame.
/// </summary>
public sealed class ScriptDemo(string name, string source) : Demo
{
    const string Suffix = ".lua";

    static readonly Assembly Own = typeof(ScriptDemo).Assembly;

    public static IEnumerable<Demo> Embedded => Own.GetManifestResourceNames()
        .Where(file => file.EndsWith(Suffix, StringComparison.Ordinal))
        .Select(file => new ScriptDemo(file[..^Suffix.Length], Read(file)));

    public override string Name => name;

    /// <summary>
    /// The source has to hold a line break, as the text before the first one is taken. "-- A lamp"
    /// becomes "A lamp".
    /// </summary>
    public override string Summary => source[..source.IndexOf('\n')].TrimStart('-', ' ');

    public override void Build()
    {
        var sun = new SceneObject("Sun", typeof(Light));
        sun.Transform.EulerAngles = new(45, 30, 0);
        LuaDelegateFactory.Init();
        var scripts = new ScriptHost();
        // The bindings must be there before the source runs, since it builds its scene while it is
        // being loaded.
        LuaBindingRegistrar.RegisterAll(scripts.State);
        scripts.State.DoBuffer(Encoding.UTF8.GetBytes(source), name + Suffix);
        // The function exists only once the source has run, so it is fetched last.
        new SceneObject("Script").AddComponent<ScriptFrames>().Update = scripts.State.DoString<LuaFunctionRef>("return update");
    }

    static string Read(string file)
    {
        using var reader = new StreamReader(Own.GetManifestResourceStream(file)!);
        return reader.ReadToEnd();
    }
}
