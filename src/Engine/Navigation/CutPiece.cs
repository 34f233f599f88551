using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A piece and the boxes that stand on it. What they leave is always made from the whole piece, so that a place is the
/// same again when they are gone.
/// </summary>
internal sealed class CutPiece(NavigationPiece piece)
{
    static readonly Comparer<NavigationBox> LargestFirst =
        Comparer<NavigationBox>.Create(static (a, b) => b.Borders.Area.CompareTo(a.Borders.Area));

    readonly List<NavigationBox> boxes = [];
    readonly List<PlanRect> counting = [];
    readonly List<float> lines = [];
    readonly List<(float Left, float Right)> taken = [];
    readonly List<Vector2[]> parts = [];
    bool isOld;

    public bool IsWhole => boxes.Count == 0;

    /// <summary>Number of the first part's area.</summary>
    public int FirstArea { get; set; }

    /// <summary>The one where z is least comes first.</summary>
    public List<Vector2[]> Parts
    {
        get
        {
            if (isOld)
                Cut();
            isOld = false;
            return parts;
        }
    }

    public void Add(in NavigationBox box)
    {
        var place = boxes.BinarySearch(box, LargestFirst);
        boxes.Insert(place < 0 ? ~place : place, box);
        isOld = true;
    }

    public void Remove(in NavigationBox box)
    {
        boxes.Remove(box);
        isOld = true;
    }

    /// <summary>Between two lines of equal z where boxes begin or end, they take the same everywhere.</summary>
    void Cut()
    {
        var bounds = piece.Bounds;
        lines.Clear();
        lines.Add(bounds.Top);
        lines.Add(bounds.Bottom);
        counting.Clear();
        foreach (var box in boxes)
        {
            // Scripts put many boxes on one spot: most of them change nothing.
            if (IsCovered(box.Borders))
                continue;
            counting.Add(box.Borders);
            AddLine(box.Borders.Top);
            AddLine(box.Borders.Bottom);
        }

        lines.Sort();
        parts.Clear();
        for (var i = 0; i + 1 < lines.Count; i++)
            if (lines[i + 1] > lines[i])
                CutBetween(lines[i], lines[i + 1]);

        void AddLine(float z)
        {
            if (z > bounds.Top && z < bounds.Bottom)
                lines.Add(z);
        }
    }

    bool IsCovered(in PlanRect borders)
    {
        foreach (var other in counting)
            if (other.Covers(borders))
                return true;
        return false;
    }

    void CutBetween(float top, float bottom)
    {
        taken.Clear();
        foreach (var borders in counting)
            if (borders.Top <= top && borders.Bottom >= bottom)
                taken.Add((borders.Left, borders.Right));
        taken.Sort();
        var left = piece.Bounds.Left;
        foreach (var (begin, end) in taken)
        {
            if (begin > left)
                AddPart(new PlanRect(left, top, begin, bottom));
            left = Math.Max(left, end);
        }

        if (left < piece.Bounds.Right)
            AddPart(new PlanRect(left, top, piece.Bounds.Right, bottom));
    }

    void AddPart(in PlanRect borders)
    {
        var part = PlanOutline.Cut(piece.Corners, borders);
        if (part.Length > 0)
            parts.Add(part);
    }
}
