using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Says what the engine would not take from a component's description: it leaves the default there.</summary>
internal sealed class FieldCheck(SourceReader sources)
{
    /// <summary>The engine makes its objects on one thread at a time.</summary>
    static readonly Lock Gate = new();

    /// <summary>Whether there is what they name is checked where references are written.</summary>
    readonly ReferenceList references = new("", sources);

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
        new ValueBuilder(references, static (writer, _, _) => writer.None()).Write(writer, value);
        string? unknown = null;
        var reader = new ValueReader(writer.ToArray(), new ValueScope
        {
            Names = [.. names.Names],
            Unknown = (name, known) => unknown ??= $"there is no {name}, only {known}",
            Asset = NameOfWrongKind,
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
                return value.Plain is string text && sources.Has(text) ? $"a file is named with an @: \"@{text}\""
                    : exception.Message;
            }
            finally
            {
                probe.End();
            }
        }
    }

    /// <summary>Right references stand for nothing here, and the reader refuses a text.</summary>
    string? NameOfWrongKind(int reference, Type wanted)
    {
        var (path, part) = references.SourceOf(reference);
        return AssetKinds.Fits(AssetKinds.Of(path, part), wanted) ? null : path;
    }
}
