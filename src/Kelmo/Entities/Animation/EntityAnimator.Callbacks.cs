using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

sealed partial class EntityAnimator
{
    static int callbackCount;

    /// <summary>By the name of their clip.</summary>
    readonly Dictionary<string, List<EntityAnimCallback>> callbacks = new(StringComparer.Ordinal);

    int callbackChanges;

    /// <param name="replaces">Takes the place of all others that the clip has.</param>
    /// <returns>The key by which it can be removed; null, after a warning, for a clip that the model lacks.</returns>
    public string? AddCallback(string clip, float time, AnimCallbackMode mode, LuaFunctionRef function, bool replaces)
    {
        if (FindClip(clip) == null)
        {
            function.Dispose();
            Entity.Warn("it has no animation " + clip);
            return null;
        }

        if (!callbacks.TryGetValue(clip, out var list))
            callbacks.Add(clip, list = []);
        callbackChanges++;
        if (replaces)
            Release(list);
        var key = $"{clip}#{++callbackCount}";
        list.Add(EntityAnimCallback.Get(time, mode, function, key));
        return key;
    }

    public void RemoveCallback(string? key)
    {
        foreach (var list in callbacks.Values)
        {
            if (list.Find(callback => callback.Key == key) is not { } found)
                continue;
            callbackChanges++;
            list.Remove(found);
            found.Release();
            return;
        }
    }

    /// <summary>
    /// Calls what is due, the earliest point first, never in the frame in which the clip began. When a function changes
    /// the callbacks or plays another clip, the rest waits for the next frame.
    /// </summary>
    public override void OnFrame()
    {
        if (animator == null || startFrame == GameClock.FrameCount || !callbacks.TryGetValue(CurrentName, out var list))
            return;
        var time = TimeOn(layer);
        var changes = callbackChanges;
        while (changes == callbackChanges && FindDue(list, time) is { } callback)
        {
            callback.HasFired = true;
            var stays = callback.Mode == AnimCallbackMode.AnimCBLoop;
            if (!stays)
                list.Remove(callback);
            Run(callback);
            if (!stays)
                callback.Release();
        }
    }

    /// <summary>Of several at one point, the one that came last.</summary>
    static EntityAnimCallback? FindDue(List<EntityAnimCallback> list, float time)
    {
        EntityAnimCallback? found = null;
        foreach (var callback in list)
        {
            var isDue = !callback.HasFired && !(time < callback.Time);
            if (isDue && !(callback.Time > found?.Time))
                found = callback;
        }

        return found;
    }

    static void Run(EntityAnimCallback callback)
    {
        try
        {
            callback.Function.Run();
        }
        catch (Exception exception)
        {
            ClientLog.Warning("The callback {0} failed: {1}", callback.Key, exception.Message);
        }
    }

    static void Release(List<EntityAnimCallback> list)
    {
        foreach (var callback in list)
            callback.Release();
        list.Clear();
    }

    void RearmCallbacks()
    {
        callbackChanges++;
        callbacks.GetValueOrDefault(CurrentName)?.ForEach(static callback => callback.HasFired = false);
    }

    public override void OnEnd()
    {
        callbackChanges++;
        foreach (var list in callbacks.Values)
            Release(list);
        callbacks.Clear();
    }
}
