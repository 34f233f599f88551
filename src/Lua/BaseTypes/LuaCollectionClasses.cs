/*
 * Lets scripts make, read and change arrays, lists and dictionaries through the non-generic
 * collection interfaces, so that one callback serves many element types. Elements and keys coming
 * from a script are first converted to the type that ArgumentsOf finds on the collection. Memory
 * that scripts cause to be used is estimated and taken from the Room of their state: for new
 * arrays and lists, for texts stored in them, and for lists that grow.
 */
using System.Collections;
using System.Runtime.CompilerServices;
using static Kelmo.Lua.LuaStackOps;

namespace Kelmo.Lua;

/// <summary>Host arrays, lists and dictionaries. Indices count from 0, and values are converted to the element type.</summary>
static unsafe class LuaCollectionClasses
{
    /// <summary>
    /// 16,777,216 elements.
    /// </summary>
    const int MaxNewLength = 1 << 24;

    /// <summary>A reference and the smallest object behind it.</summary>
    const int SmallObjectSize = 32;

    /// <summary>An object beside its contents.</summary>
    const int OwnSize = 64;

    /// <summary>
    /// The places a list gets at its first element; MakePlace takes nothing from the Room for them.
    /// </summary>
    const int FirstCapacity = 4;

    internal static void Register(LuaVmState state)
    {
        state.BeginClass(typeof(Array), typeof(object), "Array");
        state.RegisterFunction("New", &NewArray);
        // Arrays implement IList too, so Get and Set are the same callbacks as for lists, and
        // Length is Count.
        state.RegisterFunction("Get", &GetAt);
        state.RegisterFunction("Set", &SetAt);
        state.RegisterVariable("Length", &Count, null);
        state.EndClass();

        state.BeginClass(typeof(IList), typeof(object), "List");
        state.RegisterFunction("New", &NewList);
        state.RegisterFunction("Get", &GetAt);
        state.RegisterFunction("Set", &SetAt);
        state.RegisterFunction("Add", &Add);
        state.RegisterFunction("RemoveAt", &RemoveAt);
        state.RegisterFunction("Clear", &Clear);
        state.RegisterVariable("Count", &Count, null);
        state.EndClass();

        state.BeginClass(typeof(IDictionary), typeof(object), "Dictionary");
        state.RegisterFunction("Get", &GetKey);
        state.RegisterFunction("Has", &HasKey);
        state.RegisterFunction("Keys", &Keys);
        state.RegisterVariable("Count", &Count, null);
        state.EndClass();
    }

    static int NewArray(nint L)
    {
        CheckArgCount(L, 2);
        var length = CheckInt32(L, 2);
        // Tested before any size is worked out, so a negative length never reaches the sum below.
        if (length is < 0 or > MaxNewLength)
            throw new LuaScriptError($"an array cannot have {length} elements");
        var type = Required<Type>(L, 1);
        // Ten ints count as 64 + 10 * 4 = 104 bytes, ten references as 64 + 10 * 32 = 384. SizeOf
        // returns a long, so the product cannot overflow.
        var size = OwnSize + length * SizeOf(type);
        var room = LuaVmState.Of(L).Room;
        // Checked before the array is allocated, since Take needs the finished object and would
        // come too late to prevent a huge one.
        room.Check(size);
        var array = Array.CreateInstance(type, length);
        room.Take(array, size);
        PushSealed(L, array);
        return 1;
    }

    static int NewList(nint L)
    {
        CheckArgCount(L, 1);
        var list = Activator.CreateInstance(typeof(List<>).MakeGenericType(Required<Type>(L, 1)))!;
        // Only the empty list is counted here; MakePlace adds the places as it grows.
        LuaVmState.Of(L).Room.Take(list, OwnSize);
        PushSealed(L, list);
        return 1;
    }

    /// <summary>
    /// Value types lie in the collection itself and count with their real size; a reference counts
    /// with an assumed small object.
    /// </summary>
    static long SizeOf(Type type) => type.IsValueType ? RuntimeHelpers.SizeOf(type.TypeHandle) : SmallObjectSize;

    /// <summary>Reads a value for a place in a collection. Each text is a new one, however often a script gives the same.</summary>
    static object? ReadElement(nint L, int index, Type type)
    {
        // A text of 5 characters takes 64 + 5 * 2 = 74 bytes.
        var element = LuaConvert.Read(type, L, index);
        if (element is string text)
            LuaVmState.Of(L).Room.Take(text, OwnSize + (long)text.Length * sizeof(char));
        return element;
    }

    /// <summary>A list that is full takes twice the places, and keeps them when it is cleared.</summary>
    static void MakePlace(nint L, IList list, Type type)
    {
        // A list of ints with 4 elements and capacity 4 takes 4 * 4 = 16 bytes more, for the 4
        // places that the next Add brings. Without a Capacity property the comparison is with null
        // and fails, so nothing is taken. After Clear the capacity stays, so refilling takes
        // nothing until the list is full again.
        if (list.Count >= FirstCapacity && list.Count.Equals(list.GetType().GetProperty(nameof(List<>.Capacity))?.GetValue(list)))
            LuaVmState.Of(L).Room.Take(list, list.Count * SizeOf(type));
    }

    static int Count(nint L)
    {
        PushNumber(L, Required<ICollection>(L, 1).Count);
        return 1;
    }

    static int GetAt(nint L)
    {
        CheckArgCount(L, 2);
        PushAnyValue(L, Required<IList>(L, 1)[CheckInt32(L, 2)]);
        return 1;
    }

    static int SetAt(nint L)
    {
        CheckArgCount(L, 3);
        var list = Required<IList>(L, 1);
        // The element type comes from the collection, as IList itself would accept any object and
        // fail only on storing a wrong one.
        list[CheckInt32(L, 2)] = ReadElement(L, 3, ArgumentsOf(list, typeof(IList<>))[0]);
        return 0;
    }

    static int Add(nint L)
    {
        CheckArgCount(L, 2);
        var list = Required<IList>(L, 1);
        var type = ArgumentsOf(list, typeof(IList<>))[0];
        var element = ReadElement(L, 2, type);
        // Must precede Add: afterwards the list would have grown and no longer look full.
        MakePlace(L, list, type);
        _ = list.Add(element);
        return 0;
    }

    static int RemoveAt(nint L)
    {
        CheckArgCount(L, 2);
        Required<IList>(L, 1).RemoveAt(CheckInt32(L, 2));
        return 0;
    }

    static int Clear(nint L)
    {
        CheckArgCount(L, 1);
        Required<IList>(L, 1).Clear();
        return 0;
    }

    static int GetKey(nint L)
    {
        CheckArgCount(L, 2);
        var dictionary = Required<IDictionary>(L, 1);
        // For a missing key the non-generic indexer of a Dictionary gives null instead of
        // throwing; Has tells this from a stored null.
        PushAnyValue(L, dictionary[ReadKey(L, dictionary)]);
        return 1;
    }

    static int HasKey(nint L)
    {
        CheckArgCount(L, 2);
        var dictionary = Required<IDictionary>(L, 1);
        PushBoolean(L, dictionary.Contains(ReadKey(L, dictionary)));
        return 1;
    }

    static int Keys(nint L)
    {
        CheckArgCount(L, 1);
        var dictionary = Required<IDictionary>(L, 1);
        // A copy, typed as the keys are, so a later change to the dictionary does not disturb a
        // script that walks through it.
        var keys = Array.CreateInstance(ArgumentsOf(dictionary, typeof(IDictionary<,>))[0], dictionary.Count);
        dictionary.Keys.CopyTo(keys, 0);
        return PushArrayAndCount(L, keys);
    }

    /// <summary>
    /// A key that converts to null is refused here, because dictionaries throw on null keys.
    /// </summary>
    static object ReadKey(nint L, IDictionary dictionary) =>
        LuaConvert.Read(ArgumentsOf(dictionary, typeof(IDictionary<,>))[0], L, 2) ?? throw WrongType(L, 2, "key");

    /// <summary>
    /// For a List&lt;int&gt; and IList&lt;&gt; it gives int; for a Dictionary&lt;string, int&gt;
    /// and IDictionary&lt;,&gt; it gives string and int.
    /// </summary>
    static Type[] ArgumentsOf(object collection, Type contract)
    {
        foreach (var candidate in collection.GetType().GetInterfaces())
        {
            if (candidate.IsGenericType && candidate.GetGenericTypeDefinition() == contract)
                return candidate.GetGenericArguments();
        }

        // Collections without the generic interface take any object; two entries suffice for
        // either contract.
        return [typeof(object), typeof(object)];
    }
}
