namespace Kelmo.Engine;

/// <summary>The running scripts that override a stepped callback, in the order in which they were enabled.</summary>
internal sealed class ScriptLoop
{
    readonly List<ScriptComponent?> stepped = [];
    readonly List<ScriptComponent> starting = [];
    readonly List<ScriptComponent> started = [];
    int holes;
    int walks;

    public void Add(ScriptComponent script)
    {
        if (!script.WasStarted)
            starting.Add(script);
        if (ComponentType.Of(script.GetType()).Callbacks != StepCallbacks.None)
            stepped.Add(script);
    }

    public void Remove(ScriptComponent script)
    {
        starting.Remove(script);
        var index = stepped.IndexOf(script);
        if (index < 0)
            return;
        stepped[index] = null;
        holes++;
        CloseHoles();
    }

    /// <summary>Starts what was enabled since; scripts enabled by a start callback start within the same call.</summary>
    public void StartNew()
    {
        while (starting.Count > 0)
        {
            started.AddRange(starting);
            starting.Clear();
            foreach (var script in started)
                script.Start();
            started.Clear();
        }
    }

    /// <summary>Walks up to the present count: scripts enabled meanwhile wait for the next phase.</summary>
    public void Run(StepCallbacks phase, Action<ScriptComponent> callback)
    {
        walks++;
        var count = stepped.Count;
        for (var i = 0; i < count; i++)
        {
            var script = stepped[i];
            if (script is { WasStarted: true } && (ComponentType.Of(script.GetType()).Callbacks & phase) != 0)
                Guard.Run(script, callback);
        }

        walks--;
        CloseHoles();
    }

    void CloseHoles()
    {
        if (walks > 0 || holes == 0)
            return;
        stepped.RemoveAll(static script => script is null);
        holes = 0;
    }
}
