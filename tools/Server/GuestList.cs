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
                processes.RemoveWhere(HasEnded);
                return processes.Count == 0;
            }
        }
    }

    public void Add(int process)
    {
        lock (processes)
            processes.Add(process);
    }

    /// <summary>One that has ended is still listed, as Z, until whoever has started it asks for that.</summary>
    internal static bool HasEnded(int process)
    {
        try
        {
            var line = File.ReadAllText($"/proc/{process}/stat");
            return line[line.LastIndexOf(')') + 2] == 'Z';
        }
        catch (IOException)
        {
            return true;
        }
    }
}
