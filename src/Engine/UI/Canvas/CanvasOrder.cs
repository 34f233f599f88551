namespace Kelmo.Engine;

/// <summary>Numbers the active canvases as they lie in the tree: of two that sort alike the later one is in front.</summary>
internal sealed class CanvasOrder
{
    readonly List<Canvas> ordered = [];
    bool isOld;

    public void MarkOld() => isOld = true;

    public void Add(Canvas canvas)
    {
        ordered.Add(canvas);
        isOld = true;
    }

    public void Remove(Canvas canvas) => ordered.Remove(canvas);

    /// <summary>Hardly any canvas moves between two calls, so each is looked for near its former place.</summary>
    public void Refresh()
    {
        if (!isOld)
            return;
        isOld = false;
        for (var i = 1; i < ordered.Count; i++)
        {
            var canvas = ordered[i];
            var place = i;
            for (; place > 0 && Compare(ordered[place - 1].Rect.Node, canvas.Rect.Node) > 0; place--)
                ordered[place] = ordered[place - 1];
            ordered[place] = canvas;
        }

        for (var i = 0; i < ordered.Count; i++)
            ordered[i].SetTreePlace(i);
    }

    public static int Depth(Node node)
    {
        var depth = 0;
        for (var parent = node.Parent; parent != null; parent = parent.Parent)
            depth++;
        return depth;
    }

    /// <summary>Parents come before their children, older roots before newer ones.</summary>
    static int Compare(Node a, Node b)
    {
        var deeper = Depth(a) - Depth(b);
        for (var i = deeper; i > 0; i--)
            a = a.Parent!;
        for (var i = deeper; i < 0; i++)
            b = b.Parent!;
        if (a == b)
            return deeper;
        while (a.Parent != b.Parent)
            (a, b) = (a.Parent!, b.Parent!);
        return a.Parent == null
            ? a.Owner.InstanceId().CompareTo(b.Owner.InstanceId())
            : a.SiblingIndex.CompareTo(b.SiblingIndex);
    }
}
