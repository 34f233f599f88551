using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>
/// What scripts make the host hold, such as arrays, counts as memory of their machine until .NET has collected it.
/// </summary>
sealed unsafe class LuaRoom(LuaVmState state, LuaHost* host)
{
    /// <summary>To count an object costs more than to make a small one, so some stand for all that came before them.</summary>
    const int Portion = 64 << 10;

    readonly ConditionalWeakTable<object, Share> shares = [];
    readonly GarbageSearch search = new(state.FindGarbage);
    long uncounted;
    long portion = Portion;
    long released;

    /// <summary>Raises an error when there is no room for so many bytes more.</summary>
    internal void Check(long bytes)
    {
        if (!HasRoom(bytes) && !(bytes <= (long)host->Limit && search.Run() && HasRoom(bytes)))
            HostMemory.Refuse();
    }

    /// <summary>The bytes come on top of what the object counts for already.</summary>
    internal void Take(object target, long bytes)
    {
        bytes += uncounted;
        if (bytes < portion)
        {
            uncounted = bytes;
            return;
        }

        Check(bytes);
        shares.GetOrCreateValue(target).Add(this, bytes);
        host->Used += (nuint)bytes;
        uncounted = 0;
        portion = Random.Shared.Next(2 * Portion); // nobody can tell which object it will be
    }

    /// <summary>Takes off what was collected since.</summary>
    internal void Release() => host->Used -= (nuint)Interlocked.Exchange(ref released, 0);

    /// <summary>The last eighth is for tables: without it nobody could let go of anything.</summary>
    bool HasRoom(long bytes) => (long)host->Used + bytes <= (long)host->Limit / 8 * 7;

    sealed class Share
    {
        LuaRoom? room;
        long size;

        ~Share()
        {
            if (room is not null)
                Interlocked.Add(ref room.released, size);
        }

        internal void Add(LuaRoom owner, long bytes) => (room, size) = (owner, size + bytes);
    }
}
