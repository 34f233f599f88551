namespace Kelmo.Engine;

/// <summary>The running scripts that override a callback of the frame, in the order in which they were enabled.</summary>
internal sealed class ScriptLoop
{
    readonly List<ScriptComponent?> stepped = [];
    readonly List<ScriptComponent> starting = [];
    int holes;

    public void Add(ScriptComponent script)
    {
        if (!script.WasStarted)
            starting.Add(script);
        if (script.OwnType.Callbacks == ScriptCallbacks.None)
            return;
        script.LoopIndex = stepped.Count;
        stepped.Add(script);
    }

    /// <summary>Leaves a hole: callbacks remove scripts while the list is walked.</summary>
    public void Remove(ScriptComponent script)
    {
        if (script.LoopIndex < 0)
            return;
        stepped[script.LoopIndex] = null;
        script.LoopIndex = -1;
        holes++;
    }

    /// <summary>
    /// Starts what was enabled since. Scripts enabled by a start callback start within the same call, as long as they are
    /// not too many.
    /// </summary>
    public void StartNew()
    {
        var most = starting.Count + Guard.MostAdded;
        var started = 0;
        while (started < starting.Count && started < most)
            starting[started++].Start();
        starting.RemoveRange(0, started);
    }

    /// <summary>Walks up to the present count: scripts enabled meanwhile wait for the next phase.</summary>
    public void Run(ScriptCallbacks phase, Action<ScriptComponent> callback)
    {
        var count = stepped.Count;
        for (var i = 0; i < count; i++)
        {
            var script = stepped[i];
            if (script is { WasStarted: true } && (script.OwnType.Callbacks & phase) != 0)
                Guard.Run(script, callback);
        }
    }

    /// <summary>Between frames, when nobody walks the list.</summary>
    public void CloseHoles()
    {
        if (holes == 0)
            return;
        var kept = 0;
        for (var i = 0; i < stepped.Count; i++)
        {
            if (stepped[i] is not { } script)
                continue;
            script.LoopIndex = kept;
            stepped[kept++] = script;
        }

        stepped.RemoveRange(kept, stepped.Count - kept);
        holes = 0;
    }
}
