/*
 * Keeps properties in two parallel arrays, where ids[i] names values[i] and only the first count
 * places are in use. Writes go through Set or SetArray, which draw a new Version from one counter
 * shared by all stores, but only when something really changed. The typed getters go through Read,
 * which asks this store first and then its chain of Defaults, and ends with an all-zero value.
 * Find, Has and Ids see this store alone.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Values by property id. A store is small, so a scan of its ids beats a dictionary.</summary>
internal sealed class PropertyValues
{
    static long lastVersion;

    int[] ids = [];
    PropertyValue[] values = [];
    int count;

    /// <summary>A number that no other state of any store had: who read the store under it need not read again.</summary>
    public long Version { get; private set; } = Interlocked.Increment(ref lastVersion);

    /// <summary>Answers for what this store does not hold.</summary>
    public PropertyValues? Defaults { get; set; }

    public long HeldBytes => ids.Length * sizeof(int) + values.Length * (long)Unsafe.SizeOf<PropertyValue>();

    public ReadOnlySpan<int> Ids => ids.AsSpan(0, count);

    public bool Has(int id) => Ids.Contains(id);

    /// <summary>A null reference when the store does not hold the property.</summary>
    public ref readonly PropertyValue Find(int id)
    {
        // The reference points into values and goes stale once Append resizes that array, so use
        // it before the next new id is set.
        var index = Ids.IndexOf(id);
        return ref index < 0 ? ref Unsafe.NullRef<PropertyValue>() : ref values[index];
    }

    public float GetNumber(int id) => Read(id).Vector.X;

    public int GetInteger(int id)
    {
        var value = Read(id);
        // A float is converted from X; an integer comes from its own field, as X may have rounded
        // it.
        return value.Kind == PropertyKind.Integer ? value.Integer : Maths.ToInt32(value.Vector.X);
    }

    public Vector4 GetVector(int id) => Read(id).Vector;

    public Texture? GetTexture(int id) => Read(id).Reference as Texture;

    public Matrix GetMatrix(int id) => Read(id).Reference is Matrix[] { Length: > 0 } values ? values[0] : Matrix.Identity;

    /// <summary>A copy, empty when there is no such array.</summary>
    public T[] GetArray<TStored, T>(int id) where TStored : unmanaged where T : unmanaged =>
        Read(id).Reference is TStored[] values ? MemoryMarshal.Cast<TStored, T>(values).ToArray() : [];

    public void GetArray<TStored, T>(int id, List<T> into) where TStored : unmanaged where T : unmanaged
    {
        into.Clear();
        into.AddRange(GetArray<TStored, T>(id));
    }

    public void Set(int id, in PropertyValue value)
    {
        var index = Ids.IndexOf(id);
        if (index < 0)
        {
            // A new id skips the comparison, so even a value equal to default is stored and gives
            // a new Version.
            index = Append(id);
        }
        else if (values[index] == value)
        {
            return;
        }

        values[index] = value;
        Version = Interlocked.Increment(ref lastVersion);
    }

    public void SetMatrix(int id, in Matrix value) => SetArray<Matrix>(id, [value], PropertyKind.Matrices);

    /// <summary>Stores a copy; an array of the same length is written into.</summary>
    public void SetArray<T>(int id, ReadOnlySpan<T> items, PropertyKind kind) where T : unmanaged
    {
        ref readonly var known = ref Find(id);
        // The null test must come first, as reading Kind through a null reference would fail.
        // Three floats over three floats reuse the array; four need a new one.
        if (!Unsafe.IsNullRef(in known) && known.Kind == kind && known.Reference is T[] array && array.Length == items.Length)
        {
            if (MemoryMarshal.AsBytes(items).SequenceEqual(MemoryMarshal.AsBytes(array.AsSpan())))
                return;
            items.CopyTo(array);
            // Set is bypassed here: the array reference stays the same, so Set would see no change
            // and keep the old Version.
            Version = Interlocked.Increment(ref lastVersion);
            return;
        }

        Set(id, PropertyValue.Of(items.ToArray(), kind));
    }

    public void Clear()
    {
        if (count == 0)
            return;
        // Lets go of textures and arrays, while the room stays for the next values.
        Array.Clear(values, 0, count);
        count = 0;
        Version = Interlocked.Increment(ref lastVersion);
    }

    /// <summary>Takes over every value of another store; what only this one holds stays.</summary>
    public void Merge(PropertyValues source)
    {
        for (var i = 0; i < source.count; i++)
        {
            ref readonly var value = ref source.values[i];
            // Arrays are copied through SetArray. If two stores shared one, a later write in place
            // would change both but give only one of them a new Version.
            switch (value.Reference)
            {
                case float[] numbers:
                    SetArray<float>(source.ids[i], numbers, value.Kind);
                    break;
                case Vector4[] vectors:
                    SetArray<Vector4>(source.ids[i], vectors, value.Kind);
                    break;
                case Matrix[] matrices:
                    SetArray<Matrix>(source.ids[i], matrices, value.Kind);
                    break;
                default:
                    Set(source.ids[i], value);
                    break;
            }
        }
    }

    public void CopyFrom(PropertyValues source)
    {
        // The same ids in the same order need no Clear, so arrays are reused and equal values
        // leave Version alone; ids 3, 7 against 7, 3 start afresh. Defaults are not copied.
        if (!Ids.SequenceEqual(source.Ids))
            Clear();
        Merge(source);
    }

    PropertyValue Read(int id)
    {
        ref readonly var own = ref Find(id);
        if (!Unsafe.IsNullRef(in own))
            return own;
        return Defaults == null ? default : Defaults.Read(id);
    }

    int Append(int id)
    {
        if (count == ids.Length)
        {
            // Room goes 0, 4, 8, 16; both arrays grow together, as one index serves both.
            var room = Math.Max(4, count * 2);
            Array.Resize(ref ids, room);
            Array.Resize(ref values, room);
        }

        ids[count] = id;
        return count++;
    }
}
