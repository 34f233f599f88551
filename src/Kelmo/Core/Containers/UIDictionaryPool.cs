/*
 * Shares one UIObjectPool per pair of key and value types; maps are emptied on Release, not on
 * Get.
 */
namespace Kelmo;

/// <summary>Empty maps for a moment's use.</summary>
public static class UIDictionaryPool<TKey, TValue> where TKey : notnull
{
    static readonly UIObjectPool<Dictionary<TKey, TValue>> Pool = new(null, static map => map.Clear());

    public static Dictionary<TKey, TValue> Get() => Pool.Get();

    public static void Release(Dictionary<TKey, TValue> map) => Pool.Release(map);
}
