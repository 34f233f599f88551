/*
 * Turns a clip or controller written as JSON into bytes. BuildClip and BuildController differ only
 * in the members they allow at the top level; both go through Build, which first checks the names
 * of all members down through the nested lists and then lets a ValueBuilder write the values. The
 * ReferenceList comes from the caller and is handed on to that builder.
 */
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>
/// Clips and controllers written by hand, for an object whose file stands beside them: door.open.clip.json and
/// door.controller.json go into the bundle of door.json.
/// </summary>
internal static class MotionFile
{
    const string ClipEnding = ".clip.json", ControllerEnding = ".controller.json";

    /// <summary>What the entries of each list consist of.</summary>
    static readonly Dictionary<string, string[]> Parts = new(StringComparer.Ordinal)
    {
        ["Curves"] = ["Path", "Component", "Property", "Curve"],
        ["Events"] = ["Time", "Method", "Argument"],
        ["Parameters"] = ["Name", "Kind", "Start"],
        ["Layers"] = ["Name", "Weight", "States", "Transitions"],
        ["States"] = ["Name", "Clip", "Speed", "LoopParameter"],
        ["Transitions"] = ["From", "To", "Duration", "After", "Conditions"],
        ["Conditions"] = ["Parameter", "Test", "Value"],
    };

    public static bool IsClip(string path) => path.EndsWith(ClipEnding, StringComparison.Ordinal);

    public static bool IsController(string path) => path.EndsWith(ControllerEnding, StringComparison.Ordinal);

    /// <summary>The last name before the ending.</summary>
    public static string NameOf(string path) => Path.GetFileName(path).Split('.')[^3];

    public static byte[] BuildClip(string path, SourceReader sources, ReferenceList references) =>
        Build(sources.Json(path), references, "a clip", "WrapMode", "Curves", "Events");

    public static byte[] BuildController(string path, SourceReader sources, ReferenceList references) =>
        Build(sources.Json(path), references, "a controller", "Parameters", "Layers");

    static byte[] Build(SourceValue file, ReferenceList references, string owner, params string[] fields)
    {
        // Has to come before the writing: ValueBuilder is not told which members a clip or a
        // controller may have.
        Check(file, owner, fields);
        return RecordData.ToArray(writer => new ValueBuilder(references).Write(writer, file));
    }

    static void Check(SourceValue record, string owner, string[] fields)
    {
        record.CheckMembers(owner, fields);
        // A member is opened as a list only if its name is a key of Parts; others, such as Time or
        // Curve, are passed over. A controller is followed from Layers to Transitions to
        // Conditions, with the names of each list applied to its entries.
        foreach (var (name, value) in record.Record())
            if (Parts.TryGetValue(name, out var parts))
                value.List().ForEach(item => Check(item, $"an entry of {name}", parts));
    }
}
