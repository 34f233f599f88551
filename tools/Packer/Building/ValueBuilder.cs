/*
 * Walks a JSON value recursively and calls the ValueWriter method that fits each part. Plain
 * values are told apart first, then records, then lists; what is none of these, such as null, is
 * stored as none. Texts that refer to assets go through the shared ReferenceList, and those that
 * refer to objects through writeObject, if the caller gave one.
 */
using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Turns JSON values into stored ones. A text with @ in front refers to something; @@ stands for a plain
/// @.</summary>
internal sealed class ValueBuilder(ReferenceList references, Action<ValueWriter, SourceValue,
    string>? writeObject = null)
{
    public void Write(ValueWriter writer, SourceValue value)
    {
        switch (value.Plain)
        {
            case long whole:
                writer.Number(whole);
                return;
            case double number:
                writer.Number(number);
                return;
            case bool flag:
                writer.Bool(flag);
                return;
            case string text:
                WriteText(writer, value, text);
                return;
        }

        if (value.Members is { } members)
        {
            writer.Record(members.Count, () =>
            {
                foreach (var (name, member) in members)
                {
                    writer.Field(name);
                    Write(writer, member);
                }
            });
        }
        else if (value.Items is { } items)
        {
            WriteList(writer, items);
        }
        else
        {
            writer.None();
        }
    }

    void WriteText(ValueWriter writer, SourceValue value, string text)
    {
        if (!text.StartsWith('@') || text.StartsWith("@@", StringComparison.Ordinal))
            writer.Text(text.StartsWith('@') ? text[1..] : text);
        else if (!text.StartsWith("@:", StringComparison.Ordinal))
            writer.Asset(references.Add(value, text[1..]));
        else if (writeObject != null)
            writeObject(writer, value, text[2..]);
        else
            throw value.Error("there are no objects to refer to here");
    }

    void WriteList(ValueWriter writer, List<SourceValue> items)
    {
        // A list of numbers is stored compactly, in the narrowest form that fits every item: [1,
        // 2] as ints, [1, 2.5] and [1, 3000000000] as floats. An empty list would pass both tests,
        // so the count sends it to the general form, as does [1, "a"].
        if (items.Count > 0
            && items.TrueForAll(static item => item.Plain is long and >= int.MinValue and <= int.MaxValue))
            writer.Numbers([.. items.Select(static item => (int)(long)item.Plain!)]);
        else if (items.Count > 0 && items.TrueForAll(static item => item.Plain is long or double))
            writer.Numbers([.. items.Select(static item => (float)item.Number())]);
        else
            writer.List(items.Count, () =>
            {
                foreach (var item in items)
                    Write(writer, item);
            });
    }
}
