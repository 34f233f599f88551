namespace Kelmo.Engine;

/// <summary>The loaded scenes, and how to fill those that can be loaded.</summary>
internal sealed class SceneSystem
{
    readonly Dictionary<string, Source> sources = new(StringComparer.Ordinal);
    readonly List<string> names = [];
    readonly Queue<Waiting> waiting = new();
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

    /// <param name="name">A second one for a name replaces the first.</param>
    /// <param name="fill">Creates the objects.</param>
    /// <param name="prepare">Begins work that spares <paramref name="fill"/> time, and gives what goes on with it, once a frame
    /// until that is true.</param>
    public void Provide(string name, Action fill, Func<Func<bool>>? prepare = null)
    {
        if (!sources.ContainsKey(name))
            names.Add(name);
        sources[name] = new Source(fill, prepare);
    }

    public void Withdraw(string name)
    {
        if (sources.Remove(name))
            names.Remove(name);
    }

    public bool CanLoad(string? name) => name != null && sources.ContainsKey(name);

    public bool CanLoad(int index) => (uint)index < (uint)names.Count;

    /// <summary>Loads at the start of a later frame, when no callback is under way and the scene is prepared.</summary>
    public AsyncOperation LoadLater(string name)
    {
        var operation = new AsyncOperation();
        waiting.Enqueue(new Waiting(name, operation, CanLoad(name), sources.GetValueOrDefault(name)?.Prepare?.Invoke()));
        return operation;
    }

    public void RunWaiting()
    {
        for (var count = waiting.Count; count > 0 && IsPrepared(waiting.Peek()); count--)
        {
            var next = waiting.Dequeue();

            // Whoever has withdrawn a scene meanwhile wants another one.
            if (CanLoad(next.Name) || !next.CouldLoad)
                Load(next.Name);
            next.Operation.Finish();
        }
    }

    /// <summary>Ends everything that is not kept. An unknown name is logged and changes nothing.</summary>
    public void Load(string name)
    {
        if (!sources.TryGetValue(name, out var source))
        {
            EngineLog.Write($"There is no scene \"{name}\" to load", LogKind.Error);
            return;
        }

        var old = Active;
        Active = NewScene(name);
        End(old);
        Runtime.Current.Clock.BeginScene();
        Guard.Run(source.Fill, static fill => fill());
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
        {
            var roots = scene.Roots.ToArray();
            scene.Roots.Reverse(); // each finds itself at the end of the list, however long that is
            foreach (var root in roots)
                root.Owner.End();
        }
    }

    /// <summary>A preparation that fails is over: loading does the rest, or says what is wrong.</summary>
    static bool IsPrepared(Waiting next)
    {
        try
        {
            return next.Advance?.Invoke() != false;
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, next.Name);
            return true;
        }
    }

    Scene NewScene(string name) => new(++lastId, name);

    sealed record Source(Action Fill, Func<Func<bool>>? Prepare);

    sealed record Waiting(string Name, AsyncOperation Operation, bool CouldLoad, Func<bool>? Advance);
}
