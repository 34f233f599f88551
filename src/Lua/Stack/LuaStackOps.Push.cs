/*
 * Puts host values on the Lua stack, where a script or the next API call finds them. Plain
 * numbers, booleans and strings go straight to the Lua API, float-based structs go to the host by
 * pointer, and rays, bounds, planes, touches and hits become tables with named fields. Other
 * objects and structs go through the translator of the LuaVmState that belongs to L. PushAnyValue
 * chooses among these routes by run-time type, while SetField and PushNullable choose through
 * LuaConvert. Tables are built in a fixed order, BeginTable, SetField, EndTable, because each step
 * expects the table on top of the stack.
 */
using System.Buffers;
using System.Collections;
using System.Collections.Concurrent;
using System.Numerics;
using System.Text;
using Kelmo.Engine;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public static unsafe partial class LuaStackOps
{
    /// <summary>
    /// Counted in UTF-16 units. UTF-8 needs at most three bytes for each, which is where the factor
    /// 3 in PushString comes from.
    /// </summary>
    const int ShortText = 256;

    /// <summary>
    /// Holds one boxed object per enumeration value, so pushing the same value again hands the
    /// translator the same reference. Boxed enumerations compare by type and number, so equal
    /// numbers of two enumeration types stay separate entries.
    /// </summary>
    static readonly ConcurrentDictionary<Enum, object> EnumObjects = new();

    /// <summary>Room for more values than the 20 that every function may push.</summary>
    public static void Reserve(nint L, int count)
    {
        // The host answers 0 when the stack can't grow. Raising here, before anything is pushed,
        // leaves the stack as it was.
        if (host_reserve(L, count) == 0)
            throw new LuaScriptError($"stack overflow: no room for {count} values");
    }

    public static void PushNil(nint L) => lua_pushnil(L);

    public static void PushNumber(nint L, double value) => lua_pushnumber(L, value);

    public static void PushBoolean(nint L, bool value) => lua_pushboolean(L, value ? 1 : 0);

    public static void PushPointer(nint L, nint value) => lua_pushlightuserdata(L, value);

    public static void PushCopyOf(nint L, int index) => lua_pushvalue(L, index);

    public static void PushString(nint L, string? text)
    {
        if (text is null)
        {
            lua_pushnil(L);
            return;
        }

        // This is the worst case, (length + 1) * 3, not the real size. 255 characters give 768 and
        // stay in the 771-byte stack buffer; 256 give 771, which is over 768, and rent an array.
        var size = Encoding.UTF8.GetMaxByteCount(text.Length);
        var rented = size > ShortText * 3 ? ArrayPool<byte>.Shared.Rent(size) : null;
        var bytes = rented ?? stackalloc byte[ShortText * 3 + 3];
        // The buffer is larger than the text as a rule, and a rented one holds old bytes behind
        // it, so only the part that GetBytes reports as written is passed on.
        PushBytes(L, bytes[..Encoding.UTF8.GetBytes(text, bytes)]);
        if (rented is not null)
            ArrayPool<byte>.Shared.Return(rented);
    }

    /// <summary>A Lua string of exactly these bytes, zeros included.</summary>
    public static void PushBytes(nint L, ReadOnlySpan<byte> bytes)
    {
        // Lua copies the bytes into a string of its own, so they need to stay pinned only during
        // the call.
        fixed (byte* start = bytes)
            lua_pushlstring(L, start, (nuint)bytes.Length);
    }

    /// <summary>
    /// A Lua number is a double and exact only up to 2^53: 9007199254740993 would arrive as
    /// 9007199254740992. The integer therefore travels in a box with its kind and the metatable of
    /// its type, and CheckInt64 takes it out unchanged.
    /// </summary>
    public static void PushInt64(nint L, long value) =>
        host_push_integer(L, (int)LuaBoxKind.Int64, value, LuaVmState.Of(L).MetatableOf(typeof(long)));

    /// <summary>
    /// The box has one signed field for both kinds. The cast keeps the bits, so ulong.MaxValue is
    /// stored as -1, and the kind UInt64 tells readers to cast it back.
    /// </summary>
    public static void PushUInt64(nint L, ulong value) =>
        host_push_integer(L, (int)LuaBoxKind.UInt64, (long)value, LuaVmState.Of(L).MetatableOf(typeof(ulong)));

    /// <summary>
    /// Passes the address of the parameter itself, which is valid until this method returns. The
    /// struct must consist of consecutive floats in the order that the host expects for the kind;
    /// the same holds for the four methods below.
    /// </summary>
    public static void PushVector2(nint L, Vector2 value) => PushValue(L, LuaValueKind.Vector2, (float*)&value);

    public static void PushVector3(nint L, Vector3 value) => PushValue(L, LuaValueKind.Vector3, (float*)&value);

    public static void PushVector4(nint L, Vector4 value) => PushValue(L, LuaValueKind.Vector4, (float*)&value);

    public static void PushQuaternion(nint L, Quaternion value) => PushValue(L, LuaValueKind.Quaternion, (float*)&value);

    public static void PushColour(nint L, Colour value) => PushValue(L, LuaValueKind.Colour, (float*)&value);

    /// <summary>
    /// The field names here must match those that CheckRay looks up, or a pushed ray could not be
    /// read back. PushBounds and PushPlane are tied to CheckBounds and CheckPlane in the same way.
    /// </summary>
    public static void PushRay(nint L, Ray value)
    {
        BeginTable(L, 2);
        SetField(L, "origin", value.Origin);
        SetField(L, "direction", value.Direction);
        EndTable(L, LuaValueKind.Ray);
    }

    public static void PushBounds(nint L, Bounds value)
    {
        BeginTable(L, 2);
        SetField(L, "centre", value.Centre);
        SetField(L, "size", value.Size);
        EndTable(L, LuaValueKind.Bounds);
    }

    /// <summary>
    /// The type is qualified because System.Numerics has a Plane too.
    /// </summary>
    public static void PushPlane(nint L, Engine.Plane value)
    {
        BeginTable(L, 2);
        SetField(L, "normal", value.Normal);
        SetField(L, "distance", value.Distance);
        EndTable(L, LuaValueKind.Plane);
    }

    /// <param name="points">1 movement, 2 position, 4 raw position; the others stay nil.</param>
    public static void PushTouch(nint L, Touch value, int points = 7)
    {
        BeginTable(L, 7);
        SetField(L, "id", value.FingerId);
        // A cleared bit passes a null Vector2?, which sets nil and so adds no entry. With points =
        // 5, which is 4 + 1, the script gets rawPosition and delta but no position.
        SetField(L, "position", (points & 2) != 0 ? value.Position : (Vector2?)null);
        SetField(L, "rawPosition", (points & 4) != 0 ? value.RawPosition : (Vector2?)null);
        SetField(L, "delta", (points & 1) != 0 ? value.Delta : (Vector2?)null);
        SetField(L, "time", value.DeltaTime);
        SetField(L, "taps", value.TapCount);
        SetField(L, "phase", value.Phase);
        EndTable(L, LuaValueKind.Touch);
    }

    public static void PushRayHit(nint L, RayHit value)
    {
        BeginTable(L, 6);
        SetField(L, "collider", value.Collider);
        SetField(L, "distance", value.Distance);
        SetField(L, "normal", value.Normal);
        SetField(L, "point", value.Point);
        SetField(L, "body", value.Body);
        SetField(L, "transform", value.Transform);
        EndTable(L, LuaValueKind.RayHit);
    }

    /// <summary>Nil for none and for a destroyed object.</summary>
    public static void PushEngineObject(nint L, EngineObject? target) => PushObject(L, target);

    /// <summary>Any host object under the class of its own type; nil for none and for a destroyed engine object.</summary>
    public static void PushObject(nint L, object? target)
    {
        // Has to test for destroyed objects as well as null, which a plain null pattern would
        // miss. The run-time type is passed on, so a script sees the derived class and not the
        // declared one.
        if (IsMissing(target))
            lua_pushnil(L);
        else
            LuaVmState.Of(L).Translator.Push(L, target, target.GetType());
    }

    /// <summary>An object whose class has no subclasses: a destroyed one still arrives as an object.</summary>
    public static void PushSealed(nint L, object? target)
    {
        // Tests the reference only, so a destroyed engine object goes on to the translator here,
        // unlike in PushObject.
        if (target is null)
            lua_pushnil(L);
        else
            LuaVmState.Of(L).Translator.Push(L, target, target.GetType());
    }

    public static void PushStruct<T>(nint L, T value) where T : struct => LuaVmState.Of(L).Translator.PushCopy(L, value);

    public static void PushNullable<T>(nint L, T? value) where T : struct
    {
        // Unwraps the value first, so that the converter of T runs and not the one of T?.
        if (value is { } known)
            LuaConvert<T>.Push(L, known);
        else
            lua_pushnil(L);
    }

    /// <summary>The enumeration object that functions called through a delegate receive.</summary>
    public static void PushEnumObject(nint L, Enum value) => PushSealed(L, EnumObjects.GetOrAdd(value, static key => key));

    public static void PushLuaReference(nint L, LuaReference? reference)
    {
        // Pushes the Lua value that the registry keeps under this number, not a wrapper around it,
        // and leaves the reference in place.
        if (LuaReference.IsSet(reference))
            lua_rawgeti(L, Registry, reference!.Number);
        else
            lua_pushnil(L);
    }

    /// <summary>A method gives its array and the number of elements.</summary>
    public static int PushArrayAndCount(nint L, Array? array)
    {
        if (array is null)
            throw new LuaScriptError("the result is no array");
        PushSealed(L, array);
        // Length covers the elements of all dimensions, so a 2 by 3 array gives 6.
        lua_pushnumber(L, array.Length);
        return 2;
    }

    /// <summary>Any value, by its run-time type.</summary>
    public static void PushAnyValue(nint L, object? value)
    {
        // The order of the cases matters. Enumerations, vectors and the other special structs are
        // value types too, so a new one with its own way of being pushed must stand above the
        // ValueType case, or it would be handed over as an opaque copy.
        switch (value)
        {
            case null: lua_pushnil(L); break;
            case bool boolean: PushBoolean(L, boolean); break;
            case string text: PushString(L, text); break;
            case double number: lua_pushnumber(L, number); break;
            case float number: lua_pushnumber(L, number); break;
            case int number: lua_pushnumber(L, number); break;
            case char or byte or sbyte or short or ushort or uint:
                lua_pushnumber(L, value is char unit ? unit : Convert.ToDouble(value));
                break;
            case long number: PushInt64(L, number); break;
            case ulong number: PushUInt64(L, number); break;
            case nint pointer: PushPointer(L, pointer); break;
            // Gives the number that CheckEnum reads, not the object that PushEnumObject gives.
            case Enum member: lua_pushnumber(L, Convert.ToInt64(member)); break;
            case Vector2 vector: PushVector2(L, vector); break;
            case Vector3 vector: PushVector3(L, vector); break;
            case Vector4 vector: PushVector4(L, vector); break;
            case Quaternion rotation: PushQuaternion(L, rotation); break;
            case Colour colour: PushColour(L, colour); break;
            case Ray ray: PushRay(L, ray); break;
            case Bounds bounds: PushBounds(L, bounds); break;
            case Engine.Plane plane: PushPlane(L, plane); break;
            case Touch touch: PushTouch(L, touch); break;
            case RayHit hit: PushRayHit(L, hit); break;
            case LuaReference reference: PushLuaReference(L, reference); break;
            case ValueType: LuaVmState.Of(L).Translator.PushCopy(L, value); break;
            default: PushObject(L, value); break;
        }
    }

    /// <summary>The entry that every class has: the object's own text, or nil for what is no host object.</summary>
    public static int ObjectToString(nint L)
    {
        // The return value tells Lua how many results lie on top, and nil counts as one of them.
        PushString(L, ToObject(L, 1)?.ToString());
        return 1;
    }

    /// <summary>What an indexed variable gives: slot 1 together with the entries for its elements.</summary>
    public static void PushIndexer(nint L, delegate*<nint, int> getter, delegate*<nint, int> setter) =>
        LuaVmState.Of(L).PushIndexer(L, (nint)getter, (nint)setter);

    /// <summary>
    /// No length is passed, so the kind alone has to fit the struct behind the pointer.
    /// </summary>
    static void PushValue(nint L, LuaValueKind kind, float* fields) => host_push_value(host_of(L), L, kind, fields);

    /// <summary>
    /// The count only reserves room for named fields; it does not limit them.
    /// </summary>
    static void BeginTable(nint L, int fields) => lua_createtable(L, 0, fields);

    static void SetField<T>(nint L, string name, T value)
    {
        PushString(L, name);
        LuaConvert<T>.Push(L, value);
        // With key and value pushed, the table is third from the top. The raw set takes both off
        // and leaves the table on top for the next field, which works only if the converter pushed
        // exactly one value.
        lua_rawset(L, -3);
    }

    static void EndTable(nint L, LuaValueKind kind)
    {
        // Pushes the metatable registered for the kind; SetMetatable then takes it off again, so
        // the finished table is the one value left on top.
        lua_rawgeti(L, Registry, host_of(L)->ValueKinds[(int)kind].Meta);
        SetMetatable(L);
    }
}
