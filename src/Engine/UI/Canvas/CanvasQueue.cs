/*
 * Keeps waiting elements in the order they were added, with a set beside the list so that a second
 * add is dropped without a search; both change together.
 */
namespace Kelmo.Engine;

/// <summary>Elements that wait for one of the canvas steps, each once.</summary>
internal sealed class CanvasQueue
{
    readonly List<ICanvasElement> waiting = [];
    readonly HashSet<ICanvasElement> known = [];

    public IReadOnlyList<ICanvasElement> Waiting => waiting;

    public void Add(ICanvasElement element)
    {
        if (known.Add(element))
            waiting.Add(element);
    }

    public void Remove(ICanvasElement element)
    {
        if (known.Remove(element))
            waiting.Remove(element);
    }

    /// <summary>
    /// Appends to the given list without clearing it; afterwards the same elements can be queued
    /// again.
    /// </summary>
    public void TakeInto(List<ICanvasElement> elements)
    {
        elements.AddRange(waiting);
        waiting.Clear();
        known.Clear();
    }
}
