/*
 * Gathers keyed item numbers in an array that doubles when full and is kept by Clear. Entries runs
 * in key order once Sort has followed the last Add.
 */
namespace Kelmo.Engine;

/// <summary>Draws in the order of their keys.</summary>
internal sealed class DrawList(RadixSort sort)
{
    SortEntry[] entries = new SortEntry[64];
    int count;

    public ReadOnlySpan<SortEntry> Entries => entries.AsSpan(0, count);

    public void Clear() => count = 0;

    public void Add(ulong key, int item)
    {
        if (count == entries.Length)
            Array.Resize(ref entries, count * 2);
        entries[count++] = new SortEntry(key, item);
    }

    /// <summary>
    /// May put another array in place, so take Entries afterwards.
    /// </summary>
    public void Sort() => sort.Sort(ref entries, count);
}
