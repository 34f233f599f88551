/*
 * Turns the values that a script left in stack slots into host values. Simple types are read
 * through the Lua API, userdata through its host_box, which holds either a 64-bit integer or the
 * slot of an object kept by the translator, and value tables through the host or field by field.
 * Arrays, tails, fields and nullables pass each value to LuaConvert, so they accept what the
 * converter of their type accepts. Fields and elements are pushed for reading and taken off again
 * afterwards, so the slots of the arguments keep their numbers.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Text;
using Kelmo.Engine;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>
/// Reads and pushes values. What is named Check raises an error that names the slot, the expected and the found type;
/// what is named To never raises one.
/// </summary>
public static unsafe partial class LuaStackOps
{
    public static int Count(nint L) => lua_gettop(L);

    public static LuaType TypeAt(nint L, int index) => lua_type(L, index);

    /// <summary>True for no object and for one that the engine has destroyed.</summary>
    public static bool IsMissing([NotNullWhen(false)] object? target) =>
        target is null || (target is EngineObject engineObject && engineObject == null);

    /// <summary>
    /// The count must match exactly. A nil that the script wrote out counts as an argument, one
    /// left out does not.
    /// </summary>
    public static void CheckArgCount(nint L, int expected)
    {
        if (lua_gettop(L) != expected)
            throw WrongCount(L, expected);
    }

    public static double CheckNumber(nint L, int index)
    {
        // Lua answers 0 for what is no number, so only a 0 needs the second call to tell a real
        // zero from a failure. Strings that Lua can read as numbers pass: "12" gives 12, while nil
        // raises the error.
        var value = lua_tonumber(L, index);
        if (value == 0 && lua_isnumber(L, index) == 0)
            throw WrongType(L, index, "number");
        return value;
    }

    public static float CheckSingle(nint L, int index) => (float)CheckNumber(L, index);

    /// <summary>
    /// The narrowing is left to Maths here and in the integer readers below, so they share one
    /// place that decides about fractions and numbers out of range.
    /// </summary>
    public static int CheckInt32(nint L, int index) => Maths.ToInt32(CheckNumber(L, index));

    public static uint CheckUInt32(nint L, int index) => Maths.ToUInt32(CheckNumber(L, index));

    public static short CheckInt16(nint L, int index) => Maths.ToInt16(CheckNumber(L, index));

    public static ushort CheckUInt16(nint L, int index) => Maths.ToUInt16(CheckNumber(L, index));

    public static sbyte CheckSByte(nint L, int index) => Maths.ToSByte(CheckNumber(L, index));

    public static byte CheckByte(nint L, int index) => Maths.ToByte(CheckNumber(L, index));

    /// <summary>
    /// Expects a character code and not text: 65 gives 'A', the string "A" raises an error, and the
    /// string "7" gives the character with code 7.
    /// </summary>
    public static char CheckChar(nint L, int index) => (char)CheckUInt16(L, index);

    public static long CheckInt64(nint L, int index)
    {
        // A boxed integer is taken bit for bit, whichever of the two kinds it has. A UInt64 box
        // above long.MaxValue therefore comes out negative.
        var box = host_box(L, index);
        if (box != null && box->Kind != LuaBoxKind.Object)
            return box->Integer;
        // Parsing the text directly keeps digits that a double would lose, such as those of
        // "9007199254740993". Text that is no plain integer, such as "1e3", falls through to
        // CheckNumber, where Lua reads it as 1000.
        if (lua_type(L, index) == LuaType.String && long.TryParse(ToText(L, index), CultureInfo.InvariantCulture, out var exact))
            return exact;
        var value = CheckNumber(L, index);
        // The cast cuts the fraction towards zero, so 2.9 gives 2 and -2.9 gives -2. Positive
        // infinity gets its result explicitly, without the cast.
        return double.IsPositiveInfinity(value) ? long.MinValue : (long)value;
    }

    public static ulong CheckUInt64(nint L, int index)
    {
        var box = host_box(L, index);
        if (box != null && box->Kind != LuaBoxKind.Object)
            return (ulong)box->Integer;
        if (lua_type(L, index) == LuaType.String && ulong.TryParse(ToText(L, index), CultureInfo.InvariantCulture, out var exact))
            return exact;
        var value = CheckNumber(L, index);
        // A negative number goes through long first, so that it wraps as two's complement: -1
        // gives 18446744073709551615, the same as a box that holds -1.
        return value < 0 ? (ulong)(long)value : (ulong)value;
    }

    /// <summary>Nil counts as false.</summary>
    public static bool CheckBoolean(nint L, int index) => lua_type(L, index) switch
    {
        LuaType.Boolean => lua_toboolean(L, index) != 0,
        LuaType.Nil => false,
        _ => throw WrongType(L, index, "boolean"),
    };

    /// <summary>Numbers count as their text.</summary>
    public static string? CheckString(nint L, int index)
    {
        // A slot beyond the last argument has the type None, not Nil, so it ends in the error and
        // not in null.
        switch (lua_type(L, index))
        {
            case LuaType.Nil:
                return null;
            case LuaType.String or LuaType.Number:
                return ToText(L, index);
            case LuaType.Userdata when ToObject(L, index) is string text:
                return text;
            default:
                throw WrongType(L, index, "string");
        }
    }

    /// <summary>An enumeration is a number for scripts; a value that a delegate handed over as an object passes too.</summary>
    public static T CheckEnum<T>(nint L, int index) where T : struct, Enum
    {
        // Must come before the number is read, because userdata is no number and CheckInt32 would
        // raise an error for it.
        if (ToObject(L, index) is T value)
            return value;
        var number = CheckInt32(L, index);
        // BitCast demands equal sizes, so the number is first brought to the width of the
        // enumeration's underlying type. Nothing checks that a member with this value exists.
        return Unsafe.SizeOf<T>() switch
        {
            1 => Unsafe.BitCast<byte, T>((byte)number),
            2 => Unsafe.BitCast<short, T>((short)number),
            4 => Unsafe.BitCast<int, T>(number),
            _ => Unsafe.BitCast<long, T>(number),
        };
    }

    public static object? ToObject(nint L, int index)
    {
        var box = host_box(L, index);
        // The object is looked up by the state and slot stored in the box, not by L. Null can mean
        // no box, a boxed integer or a slot whose object is gone; IsReleased tells the last case
        // from the others.
        return box == null || box->Kind != LuaBoxKind.Object ? null : LuaObjectTranslator.At(box->State, box->Slot);
    }

    /// <summary>Nil gives none; a destroyed engine object passes, except as an argument (<see cref="CheckArgument{T}"/>).</summary>
    public static T? CheckObject<T>(nint L, int index) where T : class
    {
        if (ToObject(L, index) is T target)
            return target;
        // Reached only when the object is absent or of another type. Nil and a released object
        // give null; a live object of the wrong class, a number or a missing argument goes on to
        // the error.
        if (lua_type(L, index) == LuaType.Nil || IsReleased(L, index))
            return null;
        throw WrongType(L, index, LuaTypeNames.Of(typeof(T)));
    }

    /// <summary>A destroyed engine object counts as none.</summary>
    public static T? CheckArgument<T>(nint L, int index) where T : class
    {
        // The type check comes first, so a destroyed object of the wrong class still raises an
        // error and is not quietly taken for null.
        var target = CheckObject<T>(L, index);
        return IsMissing(target) ? null : target;
    }

    /// <summary>An object that must be there.</summary>
    public static T Required<T>(nint L, int index) where T : class =>
        CheckObject<T>(L, index) ?? throw new NullReferenceException($"the {LuaTypeNames.Of(typeof(T))} is missing");

    /// <summary>
    /// Does the work of CheckObject for a type known only at run time. IsInstanceOfType is false
    /// for null, so an absent object moves on to the nil test.
    /// </summary>
    public static object? CheckObjectOfType(nint L, int index, Type type)
    {
        var target = ToObject(L, index);
        if (type.IsInstanceOfType(target))
            return target;
        if (lua_type(L, index) == LuaType.Nil || IsReleased(L, index))
            return null;
        throw WrongType(L, index, LuaTypeNames.Of(type));
    }

    /// <summary>A structure that scripts hold as a copy of its own.</summary>
    public static T CheckStruct<T>(nint L, int index) where T : struct =>
        ToObject(L, index) is T value ? value : throw WrongType(L, index, LuaTypeNames.Of(typeof(T)));

    /// <summary>
    /// Only a real nil gives null. A missing argument is left to the converter of T.
    /// </summary>
    public static T? CheckNullable<T>(nint L, int index) where T : struct =>
        lua_type(L, index) == LuaType.Nil ? null : LuaConvert<T>.Read(L, index);

    public static Type? CheckType(nint L, int index) => CheckObject<Type>(L, index);

    public static Vector2 CheckVector2(nint L, int index)
    {
        Vector2 value;
        // ReadValue either has the host fill the floats or throws, so the local is not returned
        // unfilled. The kind must match the struct, since the host learns the number of floats
        // from nothing else.
        ReadValue(L, index, LuaValueKind.Vector2, (float*)&value);
        return value;
    }

    public static Vector3 CheckVector3(nint L, int index)
    {
        Vector3 value;
        ReadValue(L, index, LuaValueKind.Vector3, (float*)&value);
        return value;
    }

    public static Vector4 CheckVector4(nint L, int index)
    {
        Vector4 value;
        ReadValue(L, index, LuaValueKind.Vector4, (float*)&value);
        return value;
    }

    public static Quaternion CheckQuaternion(nint L, int index)
    {
        Quaternion value;
        ReadValue(L, index, LuaValueKind.Quaternion, (float*)&value);
        return value;
    }

    public static Colour CheckColour(nint L, int index)
    {
        Colour value;
        ReadValue(L, index, LuaValueKind.Colour, (float*)&value);
        return value;
    }

    /// <summary>
    /// Reads by field name and does not ask for the kind of the table, so a script may also pass a
    /// table it wrote itself, as long as both fields convert.
    /// </summary>
    public static Ray CheckRay(nint L, int index) =>
        new(CheckField<Vector3>(L, index, "Ray", "origin"), CheckField<Vector3>(L, index, "Ray", "direction"));

    public static Bounds CheckBounds(nint L, int index) =>
        new(CheckField<Vector3>(L, index, "Bounds", "centre"), CheckField<Vector3>(L, index, "Bounds", "size"));

    public static Engine.Plane CheckPlane(nint L, int index) =>
        new(CheckField<Vector3>(L, index, "Plane", "normal"), CheckField<float>(L, index, "Plane", "distance"));

    /// <summary>A table gives its elements from 1 on, a host array itself.</summary>
    public static T[]? CheckArray<T>(nint L, int index)
    {
        switch (lua_type(L, index))
        {
            case LuaType.Nil:
                return null;
            // Only a plain table counts as a list. A table that stands for a vector, a colour or
            // the like is refused, not read as an empty or partial array.
            case LuaType.Table when host_value_kind(L, index) == LuaValueKind.None:
                return ReadElements<T>(L, index);
            // Hands out the host's own array, so changes to it are seen by the script, whereas a
            // table gives a new array.
            case LuaType.Userdata when ToObject(L, index) is T[] array:
                return array;
            default:
                throw WrongType(L, index, LuaTypeNames.Of(typeof(T[])));
        }
    }

    /// <summary>
    /// A Lua string gives a copy of its bytes; tables and host arrays follow the rules of
    /// CheckArray.
    /// </summary>
    public static byte[]? CheckBytes(nint L, int index) =>
        lua_type(L, index) == LuaType.String ? ToBytes(L, index) : CheckArray<byte>(L, index);

    /// <summary>The arguments from <paramref name="first"/> on, possibly none.</summary>
    public static T[] CheckTail<T>(nint L, int first)
    {
        // With 5 arguments and first = 3 this makes 3 elements. With none and first = 3 the sum is
        // -2, which Max turns into an empty array.
        var values = new T[Math.Max(lua_gettop(L) - first + 1, 0)];
        for (var i = 0; i < values.Length; i++)
            values[i] = LuaConvert<T>.Read(L, first + i)!;
        return values;
    }

    /// <summary>
    /// Each call for a function adds a new registry reference, even if the function was referenced
    /// before. The reference keeps the function alive after the call has left the stack.
    /// </summary>
    public static LuaFunctionRef? CheckLuaFunction(nint L, int index) => lua_type(L, index) switch
    {
        LuaType.Nil => null,
        LuaType.Function => new LuaFunctionRef(LuaVmState.Of(L), AddReference(L, index)),
        _ => throw WrongType(L, index, "function"),
    };

    public static LuaTableRef? CheckLuaTable(nint L, int index) => lua_type(L, index) switch
    {
        LuaType.Nil => null,
        LuaType.Table => new LuaTableRef(LuaVmState.Of(L), AddReference(L, index)),
        _ => throw WrongType(L, index, "table"),
    };

    /// <summary>
    /// A Lua function is wrapped as a delegate of the asked type; a host delegate that the script
    /// got earlier is unwrapped and returned itself.
    /// </summary>
    public static T? CheckDelegate<T>(nint L, int index) where T : Delegate => lua_type(L, index) switch
    {
        LuaType.Nil => null,
        LuaType.Function => (T)LuaDelegates.CreateOnce(typeof(T), CheckLuaFunction(L, index)!),
        _ => ToObject(L, index) as T ?? throw WrongType(L, index, LuaTypeNames.Of(typeof(T))),
    };

    /// <summary>Scripts hold host pointers only as light userdata: a number could point anywhere.</summary>
    public static nint CheckPointer(nint L, int index) => lua_type(L, index) switch
    {
        LuaType.Nil => 0,
        LuaType.LightUserdata => lua_touserdata(L, index),
        _ => throw WrongType(L, index, "pointer"),
    };

    /// <summary>Any value, by its own type.</summary>
    public static object? ToAnyValue(nint L, int index)
    {
        switch (lua_type(L, index))
        {
            case LuaType.Boolean:
                return lua_toboolean(L, index) != 0;
            case LuaType.LightUserdata:
                return lua_touserdata(L, index);
            case LuaType.Number:
                // Lua numbers come out as double, whole ones too, so callers must not expect a
                // boxed int.
                return lua_tonumber(L, index);
            case LuaType.String:
                return ToText(L, index);
            case LuaType.Table:
                // Value tables have to be tried first, since CheckLuaTable accepts them as well
                // and would give a mere reference. ToValueTable has no arm for touches and ray
                // hits, so those do arrive as references.
                return ToValueTable(L, index) ?? CheckLuaTable(L, index);
            case LuaType.Function:
                return CheckLuaFunction(L, index);
            case LuaType.Userdata:
                var box = host_box(L, index);
                // Userdata without a host box belongs to something else and gives null.
                if (box == null)
                    return null;
                return box->Kind switch
                {
                    LuaBoxKind.Object => ToObject(L, index),
                    LuaBoxKind.Int64 => box->Integer,
                    _ => (object)(ulong)box->Integer,
                };
            // Covers nil, a missing argument and threads.
            default:
                return null;
        }
    }

    /// <summary>The text of a string or number as Lua writes it; none for other values.</summary>
    public static string? ToText(nint L, int index)
    {
        nuint length;
        // For a number, Lua replaces the value in the slot itself by its text, so the slot has the
        // type String afterwards. Don't call this on a key during a walk with Next, which would
        // lose its place.
        var text = lua_tolstring(L, index, &length);
        HostMemory.CheckText(length);
        // The length comes from Lua and not from a closing zero, so zeros inside the text are
        // kept.
        return text == null ? null : Encoding.UTF8.GetString(text, checked((int)length));
    }

    public static byte[]? ToBytes(nint L, int index)
    {
        nuint length;
        var text = lua_tolstring(L, index, &length);
        HostMemory.CheckText(length);
        // Copies the bytes, so the result outlives the stack slot, unlike the span from BytesOf.
        return text == null ? null : new ReadOnlySpan<byte>(text, checked((int)length)).ToArray();
    }

    /// <summary>A Lua string's own bytes, which stay valid while it is on the stack; none for other values.</summary>
    public static ReadOnlySpan<byte> BytesOf(nint L, int index)
    {
        // The type is tested first because lua_tolstring would accept a number and turn its slot
        // into a string.
        if (lua_type(L, index) != LuaType.String)
            return default;
        nuint length;
        var text = lua_tolstring(L, index, &length);
        return new ReadOnlySpan<byte>(text, checked((int)length));
    }

    /// <summary>The text of a string or of a host string; none for other values, numbers included.</summary>
    public static string? ToStringValue(nint L, int index) =>
        lua_type(L, index) == LuaType.String ? ToText(L, index) : ToObject(L, index) as string;

    /// <summary>
    /// Follows Lua's own rule: only nil and false are false, and the number 0 is true. CheckBoolean
    /// is the strict reader.
    /// </summary>
    public static bool ToBoolean(nint L, int index) => lua_toboolean(L, index) != 0;

    /// <summary>
    /// Gives 0 for what is no number, which looks the same as a real 0; CheckNumber tells them
    /// apart.
    /// </summary>
    public static double ToNumber(nint L, int index) => lua_tonumber(L, index);

    /// <summary>Replaces the copy behind a structure's userdata, so that the script's own value shows the change.</summary>
    public static void WriteBack(nint L, int index, object boxed)
    {
        // Does nothing for a slot that holds no object box. Otherwise the translator is found
        // through the state recorded in the box, and the userdata keeps its slot number, so the
        // script's reference remains valid.
        var box = host_box(L, index);
        if (box != null && box->Kind == LuaBoxKind.Object)
            LuaVmState.ById(box->State).Translator.Replace(box->Slot, boxed);
    }

    /// <summary>The vector, colour or other value that a table stands for; none for a plain table.</summary>
    public static object? ToValueTable(nint L, int index) => host_value_kind(L, index) switch
    {
        LuaValueKind.Vector2 => CheckVector2(L, index),
        LuaValueKind.Vector3 => CheckVector3(L, index),
        LuaValueKind.Vector4 => CheckVector4(L, index),
        LuaValueKind.Quaternion => CheckQuaternion(L, index),
        LuaValueKind.Colour => CheckColour(L, index),
        LuaValueKind.Ray => CheckRay(L, index),
        LuaValueKind.Bounds => CheckBounds(L, index),
        LuaValueKind.Plane => CheckPlane(L, index),
        _ => null,
    };

    static void ReadValue(nint L, int index, LuaValueKind kind, float* fields)
    {
        if (host_read_value(host_of(L), L, index, kind, fields) == 0)
            throw WrongType(L, index, kind.ToString());
    }

    static T CheckField<T>(nint L, int index, string owner, string field)
    {
        // A raw read is allowed only on a table, so the type must be settled before the key is
        // pushed.
        if (lua_type(L, index) != LuaType.Table)
            throw WrongType(L, index, owner);
        PushString(L, field);
        // The pushed key moves everything below it one further from the top, so a table given as
        // -1 is now at -2. Positive indices count from the bottom and stay the same. The value
        // then takes the place of the key.
        lua_rawget(L, index < 0 ? index - 1 : index);
        try
        {
            return LuaConvert<T>.Read(L, -1)!;
        }
        catch (LuaScriptError error)
        {
            // The value sat in a temporary slot whose number means nothing to the script, so
            // ReasonOf cuts it off: "argument 4: Vector3 expected, got nil" becomes "Ray.origin:
            // Vector3 expected, got nil".
            throw new LuaScriptError($"{owner}.{field}: {ReasonOf(error)}");
        }
        finally
        {
            // Takes the field's value off on success and on error, so the next CheckField finds
            // the table at the index it was given.
            lua_settop(L, -2);
        }
    }

    static T[] ReadElements<T>(nint L, int index)
    {
        var elements = new T[lua_objlen(L, index)];
        // Every element is pushed on top, which would shift a relative index. With 3 values on the
        // stack, -1 becomes 3 and stays right; the error text uses the same number.
        var table = index < 0 ? lua_gettop(L) + index + 1 : index;
        for (var i = 0; i < elements.Length; i++)
        {
            // Lua lists start at 1 and host arrays at 0. A hole is read as nil, and the converter
            // of T decides whether that is allowed.
            lua_rawgeti(L, table, i + 1);
            try
            {
                elements[i] = LuaConvert<T>.Read(L, -1)!;
            }
            catch (LuaScriptError error)
            {
                throw new LuaScriptError($"element {i + 1} of argument {table}: {ReasonOf(error)}");
            }

            // Without this the stack would grow by one slot per element and overflow on long
            // lists.
            lua_settop(L, -2);
        }

        return elements;
    }

    static int AddReference(nint L, int index)
    {
        // References.Add gets no index and works from the top, so it is given a duplicate and the
        // argument itself stays in its slot.
        lua_pushvalue(L, index);
        return LuaVmState.Of(L).References.Add(L);
    }

    static bool IsReleased(nint L, int index)
    {
        var box = host_box(L, index);
        // True for an object box whose slot no longer yields an object. Boxed integers are
        // excluded, because ToObject gives null for them as well.
        return box != null && box->Kind == LuaBoxKind.Object && ToObject(L, index) is null;
    }
}
