using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A piece and the boxes that stand on it. What they leave is always made from the whole piece, so that a place is the same
/// again when they are gone.
/// </summary>
internal sealed class CutPiece(NavigationPiece piece)
{
    readonly List<NavigationBox> boxes = [];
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
        boxes.Add(box);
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
        foreach (var box in boxes)
        {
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

    void CutBetween(float top, float bottom)
    {
        taken.Clear();
        foreach (var box in boxes)
            if (box.Borders.Top <= top && box.Borders.Bottom >= bottom)
                taken.Add((box.Borders.Left, box.Borders.Right));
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
        if (part.Length >= 3)
            parts.Add(part);
    }
}
