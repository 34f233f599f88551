/*
 * Sorts 64-bit keys byte by byte from the lowest, each pass keeping the order that the last one
 * made. Sort has Count tally all eight bytes at once, then moves entries from the caller's array
 * into scratch and swaps the two.
 */
namespace Kelmo.Engine;

/// <summary>Sorts by key, lowest first; equal keys keep their order.</summary>
internal sealed class RadixSort
{
    const int Digits = sizeof(ulong), Values = 256;

    readonly int[] counts = new int[Digits * Values];
    SortEntry[] scratch = [];

    public void Sort(ref SortEntry[] entries, int length)
    {
        if (length < 2)
            return;
        // As long as the whole array, not just length, because the caller may get this one in
        // exchange.
        if (scratch.Length < entries.Length)
            scratch = new SortEntry[entries.Length];
        Count(entries.AsSpan(0, length));
        for (var digit = 0; digit < Digits; digit++)
        {
            var starts = counts.AsSpan(digit * Values, Values);
            // All entries share this byte, so the pass would change nothing.
            if (starts[(byte)(entries[0].Key >> digit * 8)] == length)
                continue;
            var sum = 0;
            // Turns counts into first places: 2, 0, 3 become 0, 2, 2.
            for (var value = 0; value < Values; value++)
                (starts[value], sum) = (sum, sum + starts[value]);
            foreach (ref readonly var entry in entries.AsSpan(0, length))
                scratch[starts[(byte)(entry.Key >> digit * 8)]++] = entry;
            (entries, scratch) = (scratch, entries);
        }
    }

    void Count(ReadOnlySpan<SortEntry> entries)
    {
        Array.Clear(counts);
        foreach (ref readonly var entry in entries)
        {
            var key = entry.Key;
            for (var digit = 0; digit < Digits; digit++, key >>= 8)
                counts[digit * Values + (byte)key]++;
        }
    }
}
