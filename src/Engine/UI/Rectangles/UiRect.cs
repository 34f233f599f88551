using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A rectangle placed by fractions of its parent's (the anchors), its own pivot, a distance and a size.
/// Writing anchors or pivot keeps distance and size delta, so the rectangle moves. What is no number is not taken: the
/// corners count from each other and would never get away from it.
/// </summary>
public sealed partial class UiRect : Transform
{
    Vector2 anchorMin = new(0.5f);
    Vector2 anchorMax = new(0.5f);
    Vector2 anchoredPosition;
    Vector2 sizeDelta = new(100);
    Vector2 pivot = new(0.5f);
    Vector2 size = new(100);

    /// <summary>A layout has written place or size of a rectangle.</summary>
    public static event Action<UiRect> PropertiesDriven
    {
        add => Runtime.Current.Canvases.PropertiesDriven += value;
        remove => Runtime.Current.Canvases.PropertiesDriven -= value;
    }

    public Rect Rect => new(-pivot * size, size);

    [Stored]
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set => Store(ref anchorMin, value);
    }

    [Stored]
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set => Store(ref anchorMax, value);
    }

    /// <summary>From the anchors' point at the pivot's fraction to the pivot.</summary>
    [Stored]
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set => Store(ref anchoredPosition, value);
    }

    /// <summary>What the size has more than the area between the anchors.</summary>
    [Stored]
    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set => Store(ref sizeDelta, value);
    }

    [Stored]
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (pivot == value || !IsFinite(value))
                return;
            pivot = value;
            Place();
            TellChanged();
        }
    }

    public Vector3 AnchoredPosition3D
    {
        get => new(anchoredPosition, LocalPosition.Z);
        set
        {
            if (LocalPosition.Z != value.Z)
                LocalPosition = LocalPosition with { Z = value.Z };
            AnchoredPosition = new Vector2(value.X, value.Y);
        }
    }

    /// <summary>From the lower left anchor to the lower left corner. Writing it keeps the other corner.</summary>
    public Vector2 OffsetMin
    {
        get => anchoredPosition - sizeDelta * pivot;
        set
        {
            var change = value - OffsetMin;
            if (!IsFinite(change))
                return;
            sizeDelta -= change;
            anchoredPosition += change * (Vector2.One - pivot);
            Place();
        }
    }

    /// <summary>From the upper right anchor to the upper right corner. Writing it keeps the other corner.</summary>
    public Vector2 OffsetMax
    {
        get => anchoredPosition + sizeDelta * (Vector2.One - pivot);
        set
        {
            var change = value - OffsetMax;
            if (!IsFinite(change))
                return;
            sizeDelta += change;
            anchoredPosition += change * pivot;
            Place();
        }
    }

    /// <summary>Rectangles follow every change at once, so there is never anything left to do.</summary>
    public void ForceUpdate()
    {
    }

    public Vector3[] LocalCorners()
    {
        var corners = new Vector3[4];
        LocalCorners(corners);
        return corners;
    }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void LocalCorners(Vector3[] into)
    {
        if (into.Length < 4)
            throw new ArgumentException("four corners need four places", nameof(into));
        var rect = Rect;
        into[0] = new Vector3(rect.X, rect.Y, 0);
        into[1] = new Vector3(rect.X, rect.MaxY, 0);
        into[2] = new Vector3(rect.MaxX, rect.MaxY, 0);
        into[3] = new Vector3(rect.MaxX, rect.Y, 0);
    }

    public Vector3[] WorldCorners()
    {
        var corners = new Vector3[4];
        WorldCorners(corners);
        return corners;
    }

    public void WorldCorners(Vector3[] into)
    {
        LocalCorners(into);
        for (var i = 0; i < 4; i++)
            into[i] = Vector3.Transform(into[i], Node.World);
    }

    /// <summary>Ties one axis to an edge of the parent, at a distance from it and with a fixed size.</summary>
    public void SetInset(UiEdge edge, float inset, float size)
    {
        if (!float.IsFinite(inset + size))
            return;
        var axis = edge is UiEdge.Top or UiEdge.Bottom ? 1 : 0;
        var isFarEdge = edge is UiEdge.Right or UiEdge.Top;
        anchorMin[axis] = anchorMax[axis] = isFarEdge ? 1 : 0;
        sizeDelta[axis] = size;
        anchoredPosition[axis] = isFarEdge ? -inset - size * (1 - pivot[axis]) : inset + size * pivot[axis];
        Place();
    }

    /// <summary>Changes the size along one axis; the anchors stay.</summary>
    public void SetSize(UiAxis axis, float size)
    {
        if (!float.IsFinite(size))
            return;
        var i = axis == UiAxis.Vertical ? 1 : 0;
        sizeDelta[i] = size - ParentSize()[i] * (anchorMax[i] - anchorMin[i]);
        Place();
    }
}
