namespace Kelmo.Engine;

/// <summary>What loaded objects take.</summary>
public static class ObjectMemory
{
    /// <summary>More than any game needs. .NET has a limit of its own, and background threads that meet it end the program.</summary>
    static readonly long Most = Math.Min(2L << 30, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / 4 * 3);

    static readonly GarbageSearch search = new(GC.Collect);

    /// <summary>Whether .NET may hold so many bytes more. Garbage counts until somebody looks for it.</summary>
    public static bool Fits(long bytes) => GC.GetTotalMemory(forceFullCollection: false) + bytes <= Most;

    /// <summary>The same, after a search for garbage if need be.</summary>
    public static bool HasRoom(long bytes) => Fits(bytes) || (search.Run() && Fits(bytes));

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
