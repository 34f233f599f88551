using Kelmo.Lua;

namespace Kelmo;

/// <summary>A function of the scripts that waits for a point of a clip.</summary>
public sealed class EntityAnimCallback : IPoolable
{
    static ObjectPool<EntityAnimCallback> Pool => ClientParts.Of<ObjectPool<EntityAnimCallback>>();

    public string ClipName { get; private set; } = "";

    /// <summary>In lengths of the clip.</summary>
    public float Time { get; private set; }

    public AnimCallbackMode Mode { get; private set; }

    public LuaFunctionRef? Function { get; private set; }

    public string Key { get; private set; } = "";

    /// <summary>Since its clip was last played.</summary>
    public bool HasFired { get; set; }

    public static EntityAnimCallback Get(
        string clip, float time, AnimCallbackMode mode, LuaFunctionRef function, string key)
    {
        Pool.Init(5, 30);
        var callback = Pool.Get()!;
        (callback.ClipName, callback.Time, callback.Mode) = (clip, time, mode);
        (callback.Function, callback.Key) = (function, key);
        return callback;
    }

    public void Release() => Pool.Release(GetHashCode());

    public void ResetForPool()
    {
        Function?.Dispose();
        (ClipName, Time, Function, Key, HasFired) = ("", 0, null, "", false);
    }
}
