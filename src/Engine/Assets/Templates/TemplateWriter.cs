/*
 * Flattens a tree of template objects into one byte array. The constructor numbers the whole tree,
 * so IndexOf can answer before ToArray runs. ToArray writes objects and components first, which
 * fills the name tables, and then puts the result of Head, with those tables, in front of them.
 */
using System.Text;

namespace Kelmo.Engine;

/// <summary>Writes what <see cref="TemplateReader"/> reads. Numbers objects and components first, for references among
/// them.</summary>
public sealed class TemplateWriter
{
    readonly NameTable names = new();
    readonly NameTable typeNames = new();
    readonly List<NameTable> typeFields = [];
    readonly List<(TemplateObject Target, int Parent)> objects = [];
    readonly List<(TemplateComponent Target, int Owner)> components = [];

    public TemplateWriter(TemplateObject root) => Number(root, -1);

    /// <summary>
    /// The position in the list is the stored number; -1 means the target is not in the tree.
    /// </summary>
    public int IndexOf(TemplateObject target) => objects.FindIndex(entry => entry.Target == target);

    public int IndexOf(TemplateComponent target) => components.FindIndex(entry => entry.Target == target);

    public byte[] ToArray()
    {
        var parts = new MemoryStream();
        using var writer = new BinaryWriter(parts);
        writer.Write(objects.Count);
        foreach (var (target, parent) in objects)
        {
            writer.Write(names.Add(target.Name));
            writer.Write(names.Add(target.Layer));
            writer.Write(names.Add(target.Tag));
            writer.Write((byte)((target.IsActive ? ObjectFlags.None : ObjectFlags.Inactive) | (target.IsStatic
                ? ObjectFlags.Static : ObjectFlags.None)));
            writer.Write(parent);
        }

        writer.Write(components.Count);
        foreach (var (target, owner) in components)
        {
            var type = typeNames.Add(target.Type);
            // A new type gets the next index, equal to the count of field tables, so its table is
            // added now: 0 against 0 adds one, the same type again gives 0 against 1.
            if (type == typeFields.Count)
                typeFields.Add(new NameTable());
            writer.Write(type);
            writer.Write(owner);
            writer.Write(target.Fields.Count);
            var values = new ValueWriter(names);
            foreach (var (name, write) in target.Fields)
            {
                values.RawInt(typeFields[type].Add(name));
                write(values);
            }

            var bytes = values.ToArray();
            writer.Write(bytes.Length);
            writer.Write(bytes);
        }

        writer.Flush();
        return [.. Head(), .. parts.ToArray()];
    }

    byte[] Head()
    {
        // Adds type and field names to the shared table, so it must run to the end, hence the
        // arrays, before that table's count is written.
        var typeLines = typeNames.Names.Select((name, i) =>
            (Name: names.Add(name), Fields: typeFields[i].Names.Select(names.Add).ToArray())).ToArray();
        var head = new MemoryStream();
        using var writer = new BinaryWriter(head, Encoding.UTF8);
        writer.Write(names.Names.Count);
        foreach (var name in names.Names)
            writer.Write(name);
        writer.Write(typeLines.Length);
        foreach (var (name, fields) in typeLines)
        {
            writer.Write(name);
            writer.Write(fields.Length);
            foreach (var field in fields)
                writer.Write(field);
        }

        writer.Flush();
        return head.ToArray();
    }

    void Number(TemplateObject target, int parent)
    {
        // Taken before the children are added, so a parent always precedes them: a root with
        // children A and C, where A holds B, gives root 0, A 1, B 2, C 3.
        var index = objects.Count;
        objects.Add((target, parent));
        foreach (var component in target.Components)
            components.Add((component, index));
        foreach (var child in target.Children)
            Number(child, index);
    }
}
