using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>
/// Clips and controllers written by hand, for an object whose file stands beside them: door.open.clip.json and
/// door.controller.json go into the bundle of door.json.
/// </summary>
internal static class MotionFile
{
    const string ClipEnding = ".clip.json", ControllerEnding = ".controller.json";

    public static bool IsClip(string path) => path.EndsWith(ClipEnding, StringComparison.Ordinal);

    public static bool IsController(string path) => path.EndsWith(ControllerEnding, StringComparison.Ordinal);

    /// <summary>The last name before the ending.</summary>
    public static string NameOf(string path) => Path.GetFileName(path).Split('.')[^3];

    public static byte[] BuildClip(string path, SourceReader sources, ReferenceList references) =>
        Build(sources.Json(path), references, "WrapMode", "Curves", "Events");

    public static byte[] BuildController(string path, SourceReader sources, ReferenceList references) =>
        Build(sources.Json(path), references, "Parameters", "Layers");

    static byte[] Build(SourceValue file, ReferenceList references, params string[] fields)
    {
        foreach (var (name, value) in file.Record())
            if (!fields.Contains(name))
                throw value.Error($"there is no \"{name}\" here, only {string.Join(", ", fields)}");
        return RecordData.ToArray(writer => new ValueBuilder(references).Write(writer, file));
    }
}
