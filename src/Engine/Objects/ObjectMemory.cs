namespace Kelmo.Engine;

/// <summary>What loaded objects take.</summary>
public static class ObjectMemory
{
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
