using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Says what the engine would not take from a component's description: it leaves the default there.</summary>
internal sealed class FieldCheck(SourceReader sources)
{
    /// <summary>The engine makes its objects on one thread at a time.</summary>
    static readonly Lock Gate = new();

    /// <summary>References are checked where they are written; here they stand for nothing.</summary>
    readonly ValueBuilder values = new(new ReferenceList("", sources), static (writer, _, _) => writer.None());

    public void Run(string type, string field, SourceValue value)
    {
        if (ComponentType.Find(type) is not { } known)
            return;
        var number = known.FieldNumber(field);
        if (number < 0)
            sources.Warn(value, $"{type} has no field {field}, only {string.Join(", ", known.FieldNames)}");
        else if (Refusal(known, number, value) is { } refusal)
            sources.Warn(value, $"{type}.{field}: {refusal}");
    }

    string? Refusal(ComponentType type, int field, SourceValue value)
    {
        var names = new NameTable();
        var writer = new ValueWriter(names);
        values.Write(writer, value);
        string? unknown = null;
        var reader = new ValueReader(writer.ToArray(), new ValueScope
        {
            Names = [.. names.Names],
            Unknown = (name, known) => unknown ??= $"there is no {name}, only {known}",
        });
        lock (Gate)
        {
            var probe = new SceneObject("probe", scene: null);
            try
            {
                type.Read(probe.Attach(type), field, ref reader);
                return unknown;
            }
            catch (Exception exception) when (exception is AssetFormatException
                or ArgumentException or InvalidOperationException)
            {
                return exception.Message;
            }
            finally
            {
                probe.End();
            }
        }
    }
}
