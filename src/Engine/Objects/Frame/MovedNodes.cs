namespace Kelmo.Engine;

/// <summary>Systems that keep data derived from world matrices.</summary>
[Flags]
internal enum MoveWatch : byte
{
    None = 0,
    Renderer = 1,
    Collider = 2,
    Canvas = 4,
}

/// <summary>Nodes that moved since a system last asked, each once: a still scene costs nothing.</summary>
internal sealed class MovedNodes
{
    readonly List<Node> renderers = [];
    readonly List<Node> colliders = [];
    readonly List<Node> canvases = [];

    public void Add(Node node, MoveWatch systems)
    {
        var missing = systems & ~node.Queued;
        if (missing == 0)
            return;
        node.Queued |= missing;
        if ((missing & MoveWatch.Renderer) != 0)
            renderers.Add(node);
        if ((missing & MoveWatch.Collider) != 0)
            colliders.Add(node);
        if ((missing & MoveWatch.Canvas) != 0)
            canvases.Add(node);
    }

    /// <summary>Hands over each moved node. The receiver reads its world matrix, else the next move goes unreported.</summary>
    public void Drain(MoveWatch system, Action<Node> receive)
    {
        var moved = system switch
        {
            MoveWatch.Renderer => renderers,
            MoveWatch.Collider => colliders,
            MoveWatch.Canvas => canvases,
            _ => throw new ArgumentOutOfRangeException(nameof(system), system, "one system at a time"),
        };
        for (var i = 0; i < moved.Count; i++)
        {
            var node = moved[i];
            node.Queued &= ~system;
            if ((node.Watched & system) != 0)
                receive(node);
        }

        moved.Clear();
    }
}
