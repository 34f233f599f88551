using Kelmo.Lua;

namespace Kelmo;

/// <summary>A function of the scripts that waits for a point of a clip.</summary>
public sealed class EntityAnimCallback : IPoolable
{
    static ObjectPool<EntityAnimCallback> Pool => ClientParts.Of<ObjectPool<EntityAnimCallback>>();

    /// <summary>In lengths of the clip.</summary>
    public float Time { get; private set; }

    public AnimCallbackMode Mode { get; private set; }

    public LuaFunctionRef? Function { get; private set; }

    public string Key { get; private set; } = "";

    /// <summary>Since its clip was last played.</summary>
    public bool HasFired { get; set; }

    public static EntityAnimCallback Get(float time, AnimCallbackMode mode, LuaFunctionRef function, string key)
    {
        Pool.Init(5, 30);
        var callback = Pool.Get()!;
        (callback.Time, callback.Mode, callback.Function, callback.Key) = (time, mode, function, key);
        return callback;
    }

    public void Release() => Pool.Release(GetHashCode());

    public void ResetForPool()
    {
        Function?.Dispose();
        (Time, Function, Key, HasFired) = (0, null, "", false);
    }
}
