using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>What loaded objects take.</summary>
public static class ObjectMemory
{
    /// <summary>Bytes. A few arrays beyond that are enough to fill the memory.</summary>
    const int Large = 1 << 20;

    /// <summary>More than any game needs. .NET has a limit of its own, and background threads that meet it end the program.</summary>
    static readonly long Most = Math.Min(2L << 30, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / 4 * 3);

    static readonly GarbageSearch search = new(FindGarbage);

    /// <summary>
    /// Raised before each search for garbage, on the thread that searches. Whoever holds objects for others lets go of those that
    /// nobody wants any more.
    /// </summary>
    public static event Action? Searching;

    /// <summary>Whether .NET may hold so many bytes more. Garbage counts until somebody looks for it.</summary>
    public static bool Fits(long bytes) => GC.GetTotalMemory(forceFullCollection: false) + bytes <= Most;

    /// <summary>The same, after a search for garbage if need be.</summary>
    public static bool HasRoom(long bytes) => Fits(bytes) || (search.Run() && Fits(bytes));

    /// <summary>An array of any length that scripts and files ask for.</summary>
    /// <exception cref="InsufficientMemoryException">There is no room for it.</exception>
    public static T[] NewArray<T>(long length)
    {
        var bytes = length * Unsafe.SizeOf<T>();
        return bytes < Large || HasRoom(bytes) ? new T[length] : throw new InsufficientMemoryException("not enough memory");
    }

    /// <summary>Looks through all memory, whoever holds it.</summary>
    public static void FindGarbage()
    {
        Searching?.Invoke();
        GC.Collect();
    }

    /// <summary>Bytes that an object holds beside itself: pixels, vertices, samples. 0 for one that has no such data.</summary>
    public static long SizeOf(EngineObject target) => target == null ? 0 : target.HeldBytes;

    /// <summary>The same for all loaded objects of a type.</summary>
    public static long SizeOfAll<T>() where T : EngineObject
    {
        var sum = 0L;
        foreach (var target in Runtime.Current.Objects.All(typeof(T)))
            sum += target.HeldBytes;
        return sum;
    }
}
