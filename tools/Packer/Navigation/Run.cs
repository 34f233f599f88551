namespace Kelmo.Packer;

/// <summary>Free cells beside each other in a row, from the left one up to the right one, left out.</summary>
internal sealed class Run(int left)
{
    const float Rounding = 0.01f;

    public int Left => left;

    public int Right => left + Heights.Count;

    public List<float> Heights { get; } = [];

    /// <summary>All of it lies under other ground.</summary>
    public bool IsCovered { get; private set; } = true;

    /// <summary>The strip that it belongs to.</summary>
    public Strip? Strip { get; set; }

    public static bool IsStep(float height, float other) => Math.Abs(height - other) <= WalkerSize.Step + Rounding;

    public void Add(float height, bool isCovered)
    {
        Heights.Add(height);
        IsCovered &= isCovered;
    }

    /// <summary>The stretches where one can step into another row's run.</summary>
    public IEnumerable<(int Left, int Right)> ContactsWith(Run other)
    {
        var (from, end) = (Math.Max(Left, other.Left), Math.Min(Right, other.Right));
        for (var column = from; column < end; column++)
        {
            if (column > from && !IsStepAt(column - 1))
                from = column;
            if (IsStepAt(column) && (column + 1 == end || !IsStepAt(column + 1)))
                yield return (from, column + 1);
        }

        bool IsStepAt(int column) => IsStep(Heights[column - Left], other.Heights[column - other.Left]);
    }
}
