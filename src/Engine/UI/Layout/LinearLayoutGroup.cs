/*
 * Does the arithmetic for rows and columns; a derived class chooses which axis the children run
 * along. AskChildren adds up sizes along that axis or takes the largest across it, and stores the
 * total. PlaceAlong later divides the real room using that stored total, so AskChildren must have
 * run for the same axis first; PlaceAcross handles each child by itself. Both read child sizes
 * through SizesOf and write through PlaceChild, which respect the control and expand switches.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Children in one row or one column.</summary>
public abstract class LinearLayoutGroup : LayoutGroup
{
    [Stored("Spacing")]
    float spacing;

    [Stored("ForceExpandWidth")]
    bool forceExpandWidth = true;

    [Stored("ForceExpandHeight")]
    bool forceExpandHeight = true;

    [Stored("ControlWidth")]
    bool controlWidth = true;

    [Stored("ControlHeight")]
    bool controlHeight = true;

    public float Spacing
    {
        get => spacing;
        set => Store(ref spacing, value);
    }

    public bool ForceExpandWidth
    {
        get => forceExpandWidth;
        set => Store(ref forceExpandWidth, value);
    }

    public bool ForceExpandHeight
    {
        get => forceExpandHeight;
        set => Store(ref forceExpandHeight, value);
    }

    /// <summary>Off: children keep the width that they have.</summary>
    public bool ControlWidth
    {
        get => controlWidth;
        set => Store(ref controlWidth, value);
    }

    public bool ControlHeight
    {
        get => controlHeight;
        set => Store(ref controlHeight, value);
    }

    private protected override bool SetsSize(UiAxis axis) => axis == UiAxis.Horizontal ? controlWidth : controlHeight;

    private protected void AskChildren(UiAxis axis, UiAxis direction)
    {
        var padding = PaddingAlong(axis);
        float min = 0, preferred = 0, flexible = 0;
        foreach (var child in Children)
        {
            var size = SizesOf(child, axis);
            if (axis == direction)
            {
                min += size.Min + spacing;
                preferred += size.Preferred + spacing;
                flexible += size.Flexible;
            }
            else
            {
                min = Math.Max(min, size.Min);
                preferred = Math.Max(preferred, size.Preferred);
                flexible = Math.Max(flexible, size.Flexible);
            }
        }

        if (axis == direction && Children.Count > 0)
        {
            // The loop added one gap too many. Three children of 10 with spacing 5 give 45, less 5
            // is 40; padding comes on top below.
            min -= spacing;
            preferred -= spacing;
        }

        SetSizes(axis, new LayoutSize(min + padding, Math.Max(min, preferred) + padding, flexible));
    }

    private protected void PlaceAcross(UiAxis axis)
    {
        var room = Rect.Size[(int)axis] - PaddingAlong(axis);
        foreach (var child in Children)
        {
            var size = SizesOf(child, axis);
            // The minimum holds even if it overflows. With minimum 20 and preferred 60, a room of
            // 10 gives 20 and a room of 100 gives 60, or 100 if the child is flexible.
            var length = room < size.Min ? size.Min : size.Flexible > 0 ? room : Math.Min(room, size.Preferred);
            PlaceChild(child, axis, StartOf(axis, length), length);
        }
    }

    private protected void PlaceAlong(UiAxis axis)
    {
        var total = Sizes(axis);
        var available = Rect.Size[(int)axis];
        var surplus = available - total.Preferred;
        // Alignment matters only when room is left that no child takes. The total includes padding
        // and StartOf adds it itself, so it is taken off first: 200 wide, preferred 120 with 10 on
        // each side, centred, starts at 50.
        var position = surplus > 0 && total.Flexible == 0
            ? StartOf(axis, total.Preferred - PaddingAlong(axis))
            : PaddingBefore(axis);
        // Room per unit of flexibility: a surplus of 100 over a total of 4 gives 25, so a child
        // with 2 grows by 50.
        var share = surplus > 0 && total.Flexible > 0 ? surplus / total.Flexible : 0;
        // Between minimum and preferred all children grow by the same fraction: totals 100 and 200
        // with 150 available give 0.5. Below the minimum it stays 0 and the children overflow.
        var fraction = total.Preferred > total.Min
            ? Math.Clamp((available - total.Min) / (total.Preferred - total.Min), 0, 1)
            : 0;
        foreach (var child in Children)
        {
            var size = SizesOf(child, axis);
            var length = float.Lerp(size.Min, size.Preferred, fraction) + size.Flexible * share;
            PlaceChild(child, axis, position, length);
            position += length + spacing;
        }
    }

    void PlaceChild(UiRect child, UiAxis axis, float position, float length)
    {
        // An uncontrolled child keeps its size and is aligned within its slot: 40 in a slot of
        // 100, centred, moves by 30.
        if (SetsSize(axis))
            SetChild(child, axis, position, length);
        else
            SetChild(child, axis, position + (length - child.Size[(int)axis]) * AlignmentAlong(axis));
    }

    LayoutSize SizesOf(UiRect child, UiAxis axis)
    {
        // An uncontrolled child counts with its present size as both minimum and preferred. Forced
        // expansion can still widen its slot, though not the child.
        var size = SetsSize(axis)
            ? new LayoutSize(
                UiLayout.MinSize(child, axis), UiLayout.PreferredSize(child, axis), UiLayout.FlexibleSize(child, axis))
            : new LayoutSize(child.Size[(int)axis], child.Size[(int)axis], 0);
        var expands = axis == UiAxis.Horizontal ? forceExpandWidth : forceExpandHeight;
        return expands ? size with { Flexible = Math.Max(size.Flexible, 1) } : size;
    }
}
