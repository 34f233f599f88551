namespace Kelmo;

/// <summary>A file that waits for its turn; the smallest priority comes first.</summary>
public readonly record struct PriorityInfo(string Path, int Priority, int Size) : IComparable<PriorityInfo>
{
    public int CompareTo(PriorityInfo other) => Priority.CompareTo(other.Priority);
}
