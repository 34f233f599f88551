using Kelmo.Engine;

namespace Kelmo;

public sealed partial class EntityAnimator
{
    readonly Dictionary<string, List<EntityAnimCallback>> callbacks = new(StringComparer.Ordinal);

    /// <summary>
    /// Those of the clip played last; one that comes later belongs to them when they had a list by then.
    /// </summary>
    List<EntityAnimCallback>? current;

    int callbackChanges;

    /// <param name="replaces">Takes the place of all others that the clip has.</param>
    /// <returns>False for a clip that the model lacks.</returns>
    public bool AddCallback(EntityAnimCallback callback, bool replaces)
    {
        if (FindClip(callback.ClipName) == null)
            return false;
        if (!callbacks.TryGetValue(callback.ClipName, out var list))
            callbacks.Add(callback.ClipName, list = []);
        callbackChanges++;
        if (replaces)
            Release(list);
        list.Add(callback);
        return true;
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
    /// Once a frame: calls what is due, never in the frame in which the clip began. When a function changes the
    /// callbacks or plays another clip, the rest waits for the next frame.
    /// </summary>
    public void Tick()
    {
        if (current is not { Count: > 0 } list || animator == null || startFrame == GameClock.FrameCount)
            return;
        var time = TimeOn(layer);
        var changes = callbackChanges;
        for (var i = list.Count - 1; i >= 0 && changes == callbackChanges; i--)
        {
            var callback = list[i];
            if (callback.HasFired || time < callback.Time || callback.ClipName != CurrentName)
                continue;
            callback.HasFired = true;
            var stays = callback.Mode == AnimCallbackMode.AnimCBLoop;
            if (!stays)
                list.RemoveAt(i);
            Run(callback);
            if (!stays)
                callback.Release();
        }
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

    void RearmCallbacks(string clip)
    {
        callbackChanges++;
        current = callbacks.GetValueOrDefault(clip);
        current?.ForEach(static callback => callback.HasFired = false);
    }

    void ClearCallbacks()
    {
        callbackChanges++;
        foreach (var list in callbacks.Values)
            Release(list);
        callbacks.Clear();
        current = null;
    }
}
