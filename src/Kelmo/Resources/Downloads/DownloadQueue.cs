namespace Kelmo;

/// <summary>Files that wait for a download, each once: the smallest priority first, then whoever asked first.</summary>
internal sealed class DownloadQueue
{
    readonly SortedDictionary<(int Priority, long Number), DownloadTask> tasks = [];
    readonly Dictionary<string, (int Priority, long Number)> places = new(StringComparer.Ordinal);
    long lastNumber;

    public int Count => tasks.Count;

    public void Add(DownloadTask task)
    {
        var place = (task.priority, ++lastNumber);
        places.Add(task.Path, place);
        tasks.Add(place, task);
    }

    public DownloadTask? Take()
    {
        if (tasks.Count == 0)
            return null;
        var (place, task) = tasks.First();
        tasks.Remove(place);
        places.Remove(task.Path);
        return task;
    }

    /// <summary>False when the file does not wait here.</summary>
    public bool Remove(string path) => places.Remove(path, out var place) && tasks.Remove(place);

    /// <summary>The priority at which a file waits; null when it does not.</summary>
    public int? PriorityOf(string path) => places.TryGetValue(path, out var place) ? place.Priority : null;

    public void Clear()
    {
        tasks.Clear();
        places.Clear();
    }
}
