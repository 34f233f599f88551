namespace Kelmo.Engine;

/// <summary>The loaded scenes, and how to fill those that can be loaded.</summary>
internal sealed class SceneSystem
{
    readonly Dictionary<string, Action> sources = new(StringComparer.Ordinal);
    readonly List<string> names = [];
    readonly Queue<(string Name, AsyncOperation Operation)> waiting = new();
    int lastId;

    public SceneSystem()
    {
        Kept = NewScene("");
        Active = NewScene("");
    }

    /// <summary>New objects go here; the next load replaces it.</summary>
    public Scene Active { get; private set; }

    /// <summary>Objects that outlive every load.</summary>
    public Scene Kept { get; }

    public void Provide(string name, Action fill)
    {
        if (!sources.ContainsKey(name))
            names.Add(name);
        sources[name] = fill;
    }

    public void Withdraw(string name)
    {
        if (sources.Remove(name))
            names.Remove(name);
    }

    public bool CanLoad(string? name) => name != null && sources.ContainsKey(name);

    public bool CanLoad(int index) => (uint)index < (uint)names.Count;

    /// <summary>Loads at the start of the next frame, when no callback is under way.</summary>
    public AsyncOperation LoadLater(string name)
    {
        var operation = new AsyncOperation();
        waiting.Enqueue((name, operation));
        return operation;
    }

    public void RunWaiting()
    {
        for (var count = waiting.Count; count > 0; count--)
        {
            var (name, operation) = waiting.Dequeue();
            Load(name);
            operation.Finish();
        }
    }

    /// <summary>Ends everything that is not kept. An unknown name is logged and changes nothing.</summary>
    public void Load(string name)
    {
        if (!sources.TryGetValue(name, out var fill))
        {
            EngineLog.Write($"There is no scene \"{name}\" to load", LogKind.Error);
            return;
        }

        var old = Active;
        Active = NewScene(name);
        End(old);
        Runtime.Current.Clock.BeginScene();
        Guard.Run(fill, static action => action());
    }

    public void EndAll()
    {
        End(Active);
        End(Kept);
    }

    /// <summary>Last callbacks may leave new objects behind; who does that for ever is not waited for.</summary>
    static void End(Scene scene)
    {
        const int MostRounds = 10;
        for (var round = 0; round < MostRounds && scene.Roots.Count > 0; round++)
            foreach (var root in scene.Roots.ToArray())
                root.Owner.End();
    }

    Scene NewScene(string name) => new(++lastId, name);
}
