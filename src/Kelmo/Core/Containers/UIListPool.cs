namespace Kelmo;

/// <summary>Empty lists for a moment's use.</summary>
public static class UIListPool<T>
{
    static readonly UIObjectPool<List<T>> Pool = new(null, static list => list.Clear());

    public static List<T> Get() => Pool.Get();

    public static void Release(List<T> list) => Pool.Release(list);
}
