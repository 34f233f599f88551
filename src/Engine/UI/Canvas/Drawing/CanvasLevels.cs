using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>
/// Sorts the graphics of a canvas so that those that look alike come together and the picture stays the same: each
/// lies one level above the highest earlier one that it overlaps, or on the same level when both look alike.
/// </summary>
internal sealed class CanvasLevels
{
    const int BlockSize = 32, Mixed = -1;

    readonly List<Entry> entries = [];

    /// <summary>Each stands for a run of entries, most of which need not be looked at one by one.</summary>
    readonly List<Entry> blocks = [];

    readonly DrawList order = new(Runtime.Current.Rendering.Sort);

    /// <summary>Everything on the highest level, as one.</summary>
    Entry top;

    /// <summary>In the order in which they were added, level by level and look by look.</summary>
    public ReadOnlySpan<SortEntry> Sorted
    {
        get
        {
            order.Sort();
            return order.Entries;
        }
    }

    public void Clear()
    {
        entries.Clear();
        blocks.Clear();
        order.Clear();
    }

    /// <param name="area">Around everything that it draws.</param>
    public void Add(Rect area, int look)
    {
        var added = new Entry(area.X, area.Y, area.MaxX, area.MaxY, 0, look);
        for (var block = blocks.Count - 1; block >= 0 && top.LevelFor(look) > added.Level; block--)
        {
            if (!blocks[block].Lifts(added))
                continue;
            var end = Math.Min((block + 1) * BlockSize, entries.Count);
            foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries)[(block * BlockSize)..end])
                if (entry.Lifts(added))
                    added = added with { Level = entry.LevelFor(look) };
        }

        if (entries.Count == 0 || added.Level > top.Level)
            top = added;
        else if (added.Level == top.Level)
            top = top.With(added);
        order.Add((ulong)added.Level << 32 | (uint)look, entries.Count);
        if (entries.Count % BlockSize == 0)
            blocks.Add(added);
        else
            blocks[^1] = blocks[^1].With(added);
        entries.Add(added);
    }

    readonly record struct Entry(float MinX, float MinY, float MaxX, float MaxY, int Level, int Look)
    {
        public int LevelFor(int look) => Look == look ? Level : Level + 1;

        public bool Lifts(in Entry later) => LevelFor(later.Look) > later.Level
            && !(MaxX <= later.MinX || later.MaxX <= MinX || MaxY <= later.MinY || later.MaxY <= MinY);

        public Entry With(in Entry other) => new(
            Math.Min(MinX, other.MinX), Math.Min(MinY, other.MinY),
            Math.Max(MaxX, other.MaxX), Math.Max(MaxY, other.MaxY),
            Math.Max(Level, other.Level), Look == other.Look ? Look : Mixed);
    }
}
