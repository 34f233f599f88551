/*
 * Turns a stored template into a tree of scene objects and returns the root. The constructor reads
 * names and types, then Build reads the objects, attaches the components while noting where their
 * field values lie, and fills them in a last pass. One reader is shared by these steps, so they
 * must run in the stored order. Damage to the structure ends the reading with an exception,
 * whereas an unknown class, field or layer costs a warning.
 */
namespace Kelmo.Engine;

/// <summary>
/// Builds an object template: names; component types with their field names; objects (name, layer, tag, flags, parent);
/// components (type, object, fields). All objects and components exist before the first field is filled, so that
/// references inside the template need no second pass.
/// </summary>
internal sealed class TemplateReader
{
    readonly AssetSource source;
    readonly BinaryReader reader;
    readonly string[] names;
    readonly StoredType[] types;
    /// <summary>
    /// In stored order, which is how components refer to them; the first is the root. Entries are
    /// null until Build reaches them.
    /// </summary>
    readonly SceneObject[] objects;

    TemplateReader(AssetSource source)
    {
        this.source = source;
        reader = source.Reader();
        // The numbers given to Count are the fewest bytes an entry can take. An empty name is one
        // byte, its length.
        names = new string[Count(1)];
        for (var i = 0; i < names.Length; i++)
            names[i] = reader.ReadString();
        types = new StoredType[Count(8)];
        for (var i = 0; i < types.Length; i++)
            types[i] = ReadType();
        // Four ints and the byte of flags make 17.
        objects = new SceneObject[Count(17)];
    }

    public static SceneObject Read(AssetSource source)
    {
        var template = new TemplateReader(source);
        try
        {
            return template.Build();
        }
        catch
        {
            // The other objects hang below the first, so the root is what gets ended. It is null
            // if reading failed before it was made. The constructor may stay outside the try, as
            // it makes no scene objects.
            template.objects.FirstOrDefault()?.End();
            throw;
        }
    }

    SceneObject Build()
    {
        var levels = new int[objects.Length];
        for (var i = 0; i < objects.Length; i++)
            objects[i] = ReadObject(i, levels);
        if (objects.Length == 0)
            throw new AssetFormatException("the template has no object");
        // At this point the root has all its children but no components yet; whoever gets hold of
        // it now sees it unfinished.
        source.Announce(objects[0]);

        var components = new Component?[Count(16)];
        var fields = new (StoredType Type, int Count, int Start, int Size)[components.Length];
        for (var i = 0; i < components.Length; i++)
        {
            var type = At(types, reader.ReadInt32());
            var owner = At(objects, reader.ReadInt32());
            // Start is set on the next line, because the position of the values is known once
            // their size has been read. Count also makes sure that the jump over them stays within
            // the data.
            fields[i] = (type, reader.ReadInt32(), 0, Count(1));
            fields[i].Start = (int)reader.BaseStream.Position;
            reader.BaseStream.Position += fields[i].Size;
            // A component of unknown class leaves a null in its place, so that those after it keep
            // their numbers.
            components[i] = type.Known == null ? null : owner.Attach(type.Known);
        }

        var scope = new ValueScope
        {
            Names = names,
            Objects = objects,
            Components = components!,
            Asset = source.Reference,
        };
        // A reader is given just the bytes of its own component, so damaged values cannot run on
        // into the next.
        for (var i = 0; i < components.Length; i++)
            if (components[i] is { } component)
                Fill(component, fields[i].Type, fields[i].Count,
                    new ValueReader(source.Bytes.AsSpan(fields[i].Start, fields[i].Size), scope));
        return objects[0];
    }

    /// <summary>A field that cannot be filled keeps its default, and the others are filled all the same.</summary>
    void Fill(Component component, StoredType type, int count, ValueReader values)
    {
        for (; count > 0; count--)
        {
            var field = At(type.Fields, values.RawInt());
            // A copy of the reader is moved past the value beforehand. If a value takes 12 bytes
            // and reading fails after 4, the next field still starts behind all 12. A bad field
            // number or a failing skip lies outside the try and ends the whole template.
            var next = values;
            next.Skip();
            try
            {
                // Negative for a field the class lacks; ReadType has warned of it already.
                if (field.Number >= 0)
                    type.Known!.Read(component, field.Number, ref values);
            }
            catch (Exception exception) when (exception is AssetFormatException
                or ArgumentException or InvalidOperationException)
            {
                var place = $"{source.Name}, {component.Name}: {type.Known!.Name}.{field.Name}";
                EngineLog.Write($"{place} keeps its default: {exception.Message}", LogKind.Warning);
            }

            values = next;
        }
    }

    StoredType ReadType()
    {
        var name = At(names, reader.ReadInt32());
        var known = ComponentType.Find(name);
        // Of an unknown class, this is the one warning: its fields get -1 without a word each.
        if (known == null)
            EngineLog.Write($"{source.Name} has a component {name}, which this program does not know", LogKind.Warning);
        var fields = new StoredField[Count(4)];
        for (var i = 0; i < fields.Length; i++)
        {
            var field = At(names, reader.ReadInt32());
            fields[i] = new StoredField(field, known?.FieldNumber(field) ?? -1);
            if (known != null && fields[i].Number < 0)
                EngineLog.Write($"{source.Name}: {name} has no field {field}", LogKind.Warning);
        }

        return new StoredType(known, fields);
    }

    /// <param name="levels">How deep the objects so far lie in the tree.</param>
    SceneObject ReadObject(int index, int[] levels)
    {
        var target = new SceneObject(At(names, reader.ReadInt32()), scene: null)
        {
            Layer = LayerNumber(At(names, reader.ReadInt32())),
            Tag = At(names, reader.ReadInt32()),
        };
        var flags = (ObjectFlags)reader.ReadByte();
        target.SetActive(!flags.HasFlag(ObjectFlags.Inactive));
        target.IsStatic = flags.HasFlag(ObjectFlags.Static);
        var parent = reader.ReadInt32();
        // The root's parent number is read although it is not used, since the next object starts
        // behind it.
        if (index == 0)
            return target;
        // A parent must come earlier, which rules out circles too. A negative number passes this
        // test and is refused by At.
        target.Node.SetParent(parent < index ? At(objects, parent).Node
            : throw new AssetFormatException("a child stands before its parent"));
        // The root is level 0 and its children level 1, so the deepest level allowed is MaxLevels
        // - 1.
        levels[index] = levels[parent] + 1;
        return levels[index] < Node.MaxLevels ? target : throw new AssetFormatException("its objects lie too deep");
    }

    /// <summary>Layers are stored by name, or by number where they have none.</summary>
    int LayerNumber(string layer)
    {
        if (layer.Length == 0)
            return 0;
        // Numbers are tried first: a stored "5" means layer 5, even if a layer bore that name.
        var number = int.TryParse(layer, out var given) ? given : Layers.Number(layer);
        if (number is >= 0 and < Layers.Count)
            return number;
        EngineLog.Write($"{source.Name}: there is no layer {layer}", LogKind.Warning);
        return 0;
    }

    /// <summary>
    /// Reads a count and refuses one that the remaining bytes cannot hold, before an array of that
    /// length is made. With 100 bytes left and 17 the least size, 5 passes and 6 fails.
    /// </summary>
    int Count(int leastSize)
    {
        var count = reader.ReadInt32();
        var left = reader.BaseStream.Length - reader.BaseStream.Position;
        return count >= 0
            && count <= left / leastSize ? count : throw new AssetFormatException("the template ends early");
    }

    /// <summary>
    /// As an unsigned number -1 is 4294967295, so one comparison refuses negative indices as well.
    /// </summary>
    static T At<T>(T[] items, int index) =>
        (uint)index < (uint)items.Length ? items[index] : throw new AssetFormatException($"there is no entry {index}");

    /// <summary>
    /// Number is -1 where the class is unknown or has no such field.
    /// </summary>
    readonly record struct StoredField(string Name, int Number);

    sealed record StoredType(ComponentType? Known, StoredField[] Fields);
}
