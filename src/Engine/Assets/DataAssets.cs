using System.Collections.Concurrent;

namespace Kelmo.Engine;

/// <summary>
/// Asset classes of the program parts above the engine: lists and tables that content fills by field name. Each class
/// says under its name how it is made.
/// </summary>
public static class DataAssets
{
    static readonly ConcurrentDictionary<string, Reader> Readers = new(StringComparer.Ordinal);

    /// <summary>Reads the record of fields that comes next.</summary>
    public delegate EngineObject Reader(ref ValueReader value);

    /// <summary>The first reader of a name stays.</summary>
    public static void Register(string type, Reader read) => Readers.TryAdd(type, read);

    internal static EngineObject Read(AssetSource source)
    {
        var value = RecordData.Read(source);
        if (value.Record() != 2)
            throw new AssetFormatException("expected a type and its fields");
        value.Field();
        var type = value.Text() ?? "";
        value.Field();
        return Readers.TryGetValue(type, out var read)
            ? read(ref value)
            : throw new AssetFormatException($"this program does not know the asset class {type}");
    }
}
