using System.Buffers.Binary;
using System.Globalization;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Reads stored values one after the other. Each call takes one whole value and converts where nothing is lost;
/// anything else is an <see cref="AssetFormatException"/>.
/// </summary>
public ref struct ValueReader
{
    readonly ReadOnlySpan<byte> data;
    readonly ValueScope scope;
    int position;
    string lastField = "";

    // Items of a list of numbers have no kind byte of their own.
    ValueKind itemKind;
    int itemsLeft;

    internal ValueReader(ReadOnlySpan<byte> data, ValueScope scope)
    {
        this.data = data;
        this.scope = scope;
    }

    internal readonly bool IsNumber =>
        PeekKind() is ValueKind.Int or ValueKind.Long or ValueKind.Float or ValueKind.Double;

    internal readonly bool IsReference => PeekKind() is ValueKind.None or ValueKind.Asset;

    public bool Bool() => Kind() switch
    {
        ValueKind.False => false,
        ValueKind.True => true,
        ValueKind.Int => ReadInt() != 0,
        var kind => throw Unexpected("true or false", kind),
    };

    public int Int() => Kind() switch
    {
        ValueKind.Int => ReadInt(),
        ValueKind.Long => throw new AssetFormatException("the number does not fit 32 bits"),
        var kind => throw Unexpected("a whole number", kind),
    };

    public uint UInt() => Long() is >= 0 and <= uint.MaxValue and var value
        ? (uint)value
        : throw new AssetFormatException("the number does not fit 32 bits without sign");

    public long Long() => Kind() switch
    {
        ValueKind.Int => ReadInt(),
        ValueKind.Long => BinaryPrimitives.ReadInt64LittleEndian(Take(8)),
        var kind => throw Unexpected("a whole number", kind),
    };

    public float Float() => (float)Double();

    public double Double() => Kind() switch
    {
        ValueKind.Int => ReadInt(),
        ValueKind.Long => BinaryPrimitives.ReadInt64LittleEndian(Take(8)),
        ValueKind.Float => BinaryPrimitives.ReadSingleLittleEndian(Take(4)),
        ValueKind.Double => BinaryPrimitives.ReadDoubleLittleEndian(Take(8)),
        var kind => throw Unexpected("a number", kind),
    };

    public string? Text() => Kind() switch
    {
        ValueKind.None => null,
        ValueKind.Text => ReadName(),
        var kind => throw Unexpected("a text", kind),
    };

    /// <summary>Stored as number or as name.</summary>
    public T Enum<T>() where T : struct, Enum
    {
        if (PeekKind() != ValueKind.Text)
            return (T)System.Enum.ToObject(typeof(T), Long());
        var name = Text();
        return System.Enum.TryParse<T>(name, ignoreCase: true, out var value)
            ? value
            : throw new AssetFormatException($"{typeof(T).Name} has no value \"{name}\", only {string.Join(", ", System.Enum.GetNames<T>())}");
    }

    public Vector2 Vector2()
    {
        Span<float> numbers = stackalloc float[2];
        Numbers(numbers, 2);
        return new Vector2(numbers);
    }

    public Vector3 Vector3()
    {
        Span<float> numbers = stackalloc float[3];
        Numbers(numbers, 3);
        return new Vector3(numbers);
    }

    public Vector4 Vector4()
    {
        Span<float> numbers = stackalloc float[4];
        Numbers(numbers, 4);
        return new Vector4(numbers);
    }

    /// <summary>Stored as three angles or as four components.</summary>
    public Quaternion Quaternion()
    {
        Span<float> numbers = stackalloc float[4];
        return Numbers(numbers, 3) == 3
            ? Maths.FromEuler(new Vector3(numbers))
            : new Quaternion(numbers[0], numbers[1], numbers[2], numbers[3]);
    }

    /// <summary>Stored as three or four numbers, or as text like #FFCC80 or #FFCC80FF.</summary>
    public Colour Colour()
    {
        if (PeekKind() == ValueKind.Text)
            return HexColour(Text()!);
        Span<float> numbers = stackalloc float[4];
        numbers[3] = 1;
        Numbers(numbers, 3);
        return new Colour(numbers[0], numbers[1], numbers[2], numbers[3]);
    }

    public Rect Rect()
    {
        var numbers = Vector4();
        return new Rect(numbers.X, numbers.Y, numbers.Z, numbers.W);
    }

    /// <summary>Stored as centre and size, six numbers.</summary>
    public Bounds Bounds()
    {
        Span<float> numbers = stackalloc float[6];
        Numbers(numbers, 6);
        return new Bounds(new Vector3(numbers), new Vector3(numbers[3..]));
    }

    /// <summary>Stored as left, right, top, bottom.</summary>
    public RectOffset? RectOffset()
    {
        if (TakeNone())
            return null;
        Span<float> numbers = stackalloc float[4];
        Numbers(numbers, 4);
        return new RectOffset((int)numbers[0], (int)numbers[1], (int)numbers[2], (int)numbers[3]);
    }

    /// <summary>
    /// Stored as a list of keys (time, value, and perhaps in and out tangent), or as a record with the members
    /// keys, preWrap and postWrap.
    /// </summary>
    public AnimationCurve? Curve()
    {
        if (TakeNone())
            return null;
        var curve = new AnimationCurve();
        if (PeekKind() != ValueKind.Record)
        {
            curve.Keys = Keys();
            return curve;
        }

        for (var fields = Record(); fields > 0; fields--)
        {
            switch (Field())
            {
                case "keys":
                    curve.Keys = Keys();
                    break;
                case "preWrap":
                    curve.PreWrap = Enum<AnimationWrapMode>();
                    break;
                case "postWrap":
                    curve.PostWrap = Enum<AnimationWrapMode>();
                    break;
                default:
                    SkipUnknown("keys, preWrap, postWrap");
                    break;
            }
        }

        return curve;
    }

    /// <summary>Stored as a record: colours (time, red, green, blue), alphas (time, alpha), stepped.</summary>
    public Gradient? Gradient()
    {
        if (TakeNone())
            return null;
        var gradient = new Gradient();
        for (var fields = Record(); fields > 0; fields--)
        {
            switch (Field())
            {
                case "colours":
                    gradient.ColourKeys = new GradientColourKey[List()];
                    foreach (ref var key in gradient.ColourKeys.AsSpan())
                    {
                        var numbers = Vector4();
                        key = new GradientColourKey(new Colour(numbers.Y, numbers.Z, numbers.W), numbers.X);
                    }

                    break;
                case "alphas":
                    gradient.AlphaKeys = new GradientAlphaKey[List()];
                    foreach (ref var key in gradient.AlphaKeys.AsSpan())
                    {
                        var numbers = Vector2();
                        key = new GradientAlphaKey(numbers.Y, numbers.X);
                    }

                    break;
                case "stepped":
                    gradient.IsStepped = Bool();
                    break;
                default:
                    SkipUnknown("colours, alphas, stepped");
                    break;
            }
        }

        return gradient;
    }

    /// <summary>
    /// A scene object, component or asset. Where a component is wanted and an object is named, it is the object's
    /// first one of that type. Null when there is none.
    /// </summary>
    public T? Reference<T>() where T : class
    {
        var kind = Kind();
        if (kind == ValueKind.None)
            return null;
        var index = ReadInt();
        object? target = kind switch
        {
            ValueKind.SceneObject => At(scope.Objects, index),
            ValueKind.Component => At(scope.Components, index),
            ValueKind.Asset => scope.Asset(index, typeof(T)),
            _ => throw Unexpected("a reference", kind),
        };
        if (target is T found)
            return found;
        if (target is SceneObject parts)
            foreach (var part in parts.Parts)
                if (part is T match)
                    return match;
        return target is null ? null : throw new AssetFormatException($"{target} is no {typeof(T).Name}");
    }

    /// <summary>How many items follow, each to be read by its own call. None counts as an empty list.</summary>
    public int List()
    {
        var kind = Kind();
        switch (kind)
        {
            case ValueKind.None:
                return 0;
            case ValueKind.List:
                ReadInt();
                return Count(1);
            case ValueKind.Ints or ValueKind.Floats:
                itemsLeft = Count(4);
                itemKind = kind == ValueKind.Ints ? ValueKind.Int : ValueKind.Float;
                return itemsLeft;
            default:
                throw Unexpected("a list", kind);
        }
    }

    /// <summary>How many fields follow: <see cref="Field"/>, then the value, for each. None counts as no
    /// fields.</summary>
    public int Record()
    {
        var kind = Kind();
        if (kind == ValueKind.None)
            return 0;
        if (kind != ValueKind.Record)
            throw Unexpected("a record", kind);
        ReadInt();
        return Count(5);
    }

    public string Field() => lastField = ReadName();

    /// <summary>Passes over a field that has another name than these.</summary>
    public void SkipUnknown(string known)
    {
        scope.Unknown?.Invoke(lastField, known);
        Skip();
    }

    /// <summary>True, and the value is taken, when nothing is stored.</summary>
    public bool TakeNone()
    {
        if (PeekKind() != ValueKind.None)
            return false;
        position++;
        return true;
    }

    public void Skip()
    {
        var kind = Kind();
        Take(kind switch
        {
            ValueKind.None or ValueKind.False or ValueKind.True => 0,
            ValueKind.Long or ValueKind.Double => 8,
            ValueKind.Ints or ValueKind.Floats => Count(4) * 4,
            ValueKind.List or ValueKind.Record => ReadInt(),
            _ => 4,
        });
    }

    /// <summary>A bare number between the values.</summary>
    internal int RawInt() => ReadInt();

    readonly ValueKind PeekKind()
    {
        if (itemsLeft > 0)
            return itemKind;
        return position < data.Length ? (ValueKind)data[position] : throw Cut();
    }

    ValueKind Kind()
    {
        var kind = PeekKind();
        if (kind > ValueKind.Asset)
            throw new AssetFormatException($"there is no value kind {(int)kind}");
        if (itemsLeft > 0)
            itemsLeft--;
        else
            position++;
        return kind;
    }

    int ReadInt() => BinaryPrimitives.ReadInt32LittleEndian(Take(4));

    string ReadName() => At(scope.Names, ReadInt());

    /// <summary>A count that the remaining bytes can hold, so that nobody allocates for a false one.</summary>
    int Count(int itemSize)
    {
        var count = ReadInt();
        return count >= 0 && count <= (data.Length - position) / itemSize ? count : throw Cut();
    }

    ReadOnlySpan<byte> Take(int size)
    {
        if (size < 0 || size > data.Length - position)
            throw Cut();
        var taken = data.Slice(position, size);
        position += size;
        return taken;
    }

    /// <summary>Fills from a list of numbers that has at least so many and not more than fit.</summary>
    int Numbers(scoped Span<float> into, int least)
    {
        var count = List();
        if (count < least || count > into.Length)
            throw new AssetFormatException($"expected {least} numbers, found {count}");
        for (var i = 0; i < count; i++)
            into[i] = Float();
        return count;
    }

    Keyframe[] Keys()
    {
        var keys = new Keyframe[List()];
        Span<float> numbers = stackalloc float[4];
        for (var i = 0; i < keys.Length; i++)
        {
            numbers.Clear();
            Numbers(numbers, 2);
            keys[i] = new Keyframe(numbers[0], numbers[1], numbers[2], numbers[3]);
        }

        return keys;
    }

    static Colour HexColour(string text)
    {
        if (text.Length is 7 or 9 && text[0] == '#'
            && uint.TryParse(text.AsSpan(1), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture,
                out var bits))
        {
            if (text.Length == 7)
                bits = bits << 8 | 0xFF;
            return new Vector4(bits >> 24, bits >> 16 & 0xFF, bits >> 8 & 0xFF, bits & 0xFF) / 255;
        }

        throw new AssetFormatException($"\"{text}\" is no colour");
    }

    static T At<T>(T[] items, int index) =>
        (uint)index < (uint)items.Length ? items[index] : throw new AssetFormatException($"there is no entry {index}");

    static AssetFormatException Cut() => new("the data ends early");

    static AssetFormatException Unexpected(string expected, ValueKind kind) =>
        new($"expected {expected}, found {kind}");
}
