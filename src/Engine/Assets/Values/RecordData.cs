using System.Text;

namespace Kelmo.Engine;

/// <summary>
/// Assets that are described rather than measured (materials, sprites, clips, controllers): names, then one stored
/// record.
/// </summary>
public static class RecordData
{
    public static byte[] ToArray(Action<ValueWriter> writeRecord)
    {
        var names = new NameTable();
        var values = new ValueWriter(names);
        writeRecord(values);
        var output = new MemoryStream();
        using var writer = new BinaryWriter(output, Encoding.UTF8);
        writer.Write(names.Names.Count);
        foreach (var name in names.Names)
            writer.Write(name);
        writer.Write(values.ToArray());
        writer.Flush();
        return output.ToArray();
    }

    /// <summary>Stands before the record. References lead to other assets.</summary>
    internal static ValueReader Read(AssetSource source)
    {
        using var reader = source.Reader();
        var count = reader.ReadInt32();
        if (count < 0 || count > source.Bytes.Length)
            throw new AssetFormatException("the names end early");
        var names = new string[count];
        for (var i = 0; i < count; i++)
            names[i] = reader.ReadString();
        var start = (int)reader.BaseStream.Position;
        return new ValueReader(source.Bytes.AsSpan(start), new ValueScope { Names = names, Asset = source.Reference });
    }
}
