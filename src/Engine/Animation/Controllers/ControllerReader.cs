/*
 * Builds a Controller from one stored record by walking down it: layers and parameters first, then
 * the states and transitions of a layer, then the conditions of a transition. ReadFields and
 * ReadList do the walking, and each Read method gives them a callback that handles one field or
 * item. A single reader is passed by reference through all of them, so each callback must consume
 * exactly its own value before the next one can be read. Fields that are absent leave the defaults
 * set at the top of each method.
 */
namespace Kelmo.Engine;

/// <summary>Makes controllers out of stored data.</summary>
internal static class ControllerReader
{
    /// <summary>
    /// Func and Action take no ref parameters, so these two delegates exist to hand the one reader
    /// on by reference.
    /// </summary>
    delegate void FieldReader(string field, ref ValueReader value);

    delegate T ItemReader<T>(ref ValueReader value);

    public static Controller Read(AssetSource source)
    {
        var value = RecordData.Read(source);
        var (parameters, layers) = (Array.Empty<ParameterInfo>(), Array.Empty<ControllerLayer>());
        // The callback gets the reader as item because a lambda cannot capture a ref parameter or
        // share a moving position by value. Results come out through the captured locals, so if a
        // field is repeated, the last one stays.
        ReadFields(ref value, (field, ref item) =>
        {
            switch (field)
            {
                case "Parameters":
                    parameters = ReadList(ref item, ReadParameter);
                    break;
                case "Layers":
                    layers = ReadList(ref item, ReadLayer);
                    break;
                default:
                    // An unknown field still has a value in the data; it must be passed over, or
                    // the next name would be read from the middle of it.
                    item.Skip();
                    break;
            }
        });
        // The constructor throws an ArgumentException if a layer has no state, so a stored layer
        // without States makes the whole read fail.
        return new Controller(parameters, layers);
    }

    static ParameterInfo ReadParameter(ref ValueReader value)
    {
        // A record with only a name gives a Float parameter that starts at 0.
        var (name, kind, start) = ("", ParameterKind.Float, 0f);
        ReadFields(ref value, (field, ref item) =>
        {
            switch (field)
            {
                case "Name":
                    name = item.Text() ?? "";
                    break;
                case "Kind":
                    kind = item.Enum<ParameterKind>();
                    break;
                case "Start":
                    start = item.Float();
                    break;
                default:
                    item.Skip();
                    break;
            }
        });
        return new ParameterInfo(name, kind, start);
    }

    static ControllerLayer ReadLayer(ref ValueReader value)
    {
        // Weight starts at 1 here because the initializer below always sets it, which overrides
        // the default of ControllerLayer itself. The same holds for Speed in ReadState and
        // Duration in ReadTransition.
        var (name, weight) = ("", 1f);
        var (states, transitions) = (Array.Empty<ControllerState>(), Array.Empty<ControllerTransition>());
        ReadFields(ref value, (field, ref item) =>
        {
            switch (field)
            {
                case "Name":
                    name = item.Text() ?? "";
                    break;
                case "Weight":
                    weight = item.Float();
                    break;
                case "States":
                    states = ReadList(ref item, ReadState);
                    break;
                case "Transitions":
                    transitions = ReadList(ref item, ReadTransition);
                    break;
                default:
                    item.Skip();
                    break;
            }
        });
        return new ControllerLayer(name, states) { Weight = weight, Transitions = transitions };
    }

    static ControllerState ReadState(ref ValueReader value)
    {
        // A state without a Clip field keeps null and leaves the pose as it is. A null loop
        // parameter gives a LoopHash of 0, and the clip then decides about repeating.
        var (name, clip, speed, loop) = ("", default(AnimationClip), 1f, default(string));
        ReadFields(ref value, (field, ref item) =>
        {
            switch (field)
            {
                case "Name":
                    name = item.Text() ?? "";
                    break;
                case "Clip":
                    clip = item.Reference<AnimationClip>();
                    break;
                case "Speed":
                    speed = item.Float();
                    break;
                case "LoopParameter":
                    loop = item.Text();
                    break;
                default:
                    item.Skip();
                    break;
            }
        });
        return new ControllerState(name, clip) { Speed = speed, LoopParameter = loop };
    }

    static ControllerTransition ReadTransition(ref ValueReader value)
    {
        // From stays null when absent, which means from every other state, whereas a missing To
        // becomes an empty name. Without After and Conditions, neither a played length nor a
        // parameter holds the transition back.
        var (from, to, duration, after) = (default(string), "", 0.1f, 0f);
        var conditions = Array.Empty<ControllerCondition>();
        ReadFields(ref value, (field, ref item) =>
        {
            switch (field)
            {
                case "From":
                    from = item.Text();
                    break;
                case "To":
                    to = item.Text() ?? "";
                    break;
                case "Duration":
                    duration = item.Float();
                    break;
                case "After":
                    after = item.Float();
                    break;
                case "Conditions":
                    conditions = ReadList(ref item, ReadCondition);
                    break;
                default:
                    item.Skip();
                    break;
            }
        });
        return new ControllerTransition(to)
        {
            From = from,
            Duration = duration,
            After = after,
            Conditions = conditions,
        };
    }

    static ControllerCondition ReadCondition(ref ValueReader value)
    {
        // A condition that names only its parameter uses On, which holds for any value but 0; the
        // limit then plays no part.
        var (parameter, test, limit) = ("", ConditionTest.On, 0f);
        ReadFields(ref value, (field, ref item) =>
        {
            switch (field)
            {
                case "Parameter":
                    parameter = item.Text() ?? "";
                    break;
                case "Test":
                    test = item.Enum<ConditionTest>();
                    break;
                case "Value":
                    limit = item.Float();
                    break;
                default:
                    item.Skip();
                    break;
            }
        });
        return new ControllerCondition(parameter, test, limit);
    }

    static void ReadFields(ref ValueReader value, FieldReader read)
    {
        // Record gives the number of fields. Arguments are evaluated from left to right, so Field
        // reads the name first and the callback then finds the reader at the value.
        for (var fields = value.Record(); fields > 0; fields--)
            read(value.Field(), ref value);
    }

    static T[] ReadList<T>(ref ValueReader value, ItemReader<T> read)
    {
        // List gives the number of items, and each call of read must use up one whole item. The
        // order of the data is kept, which matters for states and transitions, where the first has
        // precedence.
        var items = new List<T>();
        for (var count = value.List(); count > 0; count--)
            items.Add(read(ref value));
        return [.. items];
    }
}
