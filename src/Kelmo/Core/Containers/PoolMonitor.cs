namespace Kelmo;

/// <summary>Every pool of the client, for whoever looks for leaks.</summary>
public static class PoolMonitor
{
    static readonly ClientValue<List<IPoolFigures>> pools = new(static () => []);

    static List<IPoolFigures> Pools => pools.Value;

    public static void Register(IPoolFigures pool)
    {
        lock (Pools)
            Pools.Add(pool);
    }

    /// <summary>The figures of the first pool of that name; null when there is none.</summary>
    public static string? Describe(string name) =>
        All().FirstOrDefault(pool => pool.PoolTypeName == name) is { } found
            ? $"{name}: {found.TotalObjCount - found.IdleObjCount} used, {found.IdleObjCount} idle"
            : null;

    /// <summary>Calls a method without parameters on every pool that has it.</summary>
    public static void InvokeOnAll(string methodName)
    {
        foreach (var pool in All())
            pool.GetType().GetMethod(methodName, [])?.Invoke(pool, null);
    }

    static IPoolFigures[] All()
    {
        lock (Pools)
            return [.. Pools];
    }
}
