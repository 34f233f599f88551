namespace Kelmo.Server;

/// <summary>The processes that a server runs for. It may end when none of them lives any more.</summary>
public sealed class GuestList
{
    readonly HashSet<int> processes = [];

    public bool IsEmpty
    {
        get
        {
            lock (processes)
            {
                processes.RemoveWhere(static process => !Directory.Exists($"/proc/{process}"));
                return processes.Count == 0;
            }
        }
    }

    public void Add(int process)
    {
        lock (processes)
            processes.Add(process);
    }
}
