/*
 * Turns a list of points into a ribbon and draws that. Reading WorldBounds rebuilds the ribbon
 * from the present points, widths and colours; Emit only hands over what was last built. Bounds
 * must therefore be read after a change and before drawing, which MovesByItself brings about by
 * having the scene ask before every culling.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Draws a band through points. Width and colour run evenly from the first to the last.</summary>
public class LineRenderer : Renderer
{
    readonly Ribbon ribbon = new();
    readonly List<Vector3> points = [];

    /// <summary>New points lie at the origin.</summary>
    public int PointCount
    {
        get => points.Count;
        set
        {
            ArgumentOutOfRangeException.ThrowIfNegative(value);
            var before = points.Count;
            CollectionsMarshal.SetCount(points, value);
            // SetCount does not clear the entries it adds, which could hold values from an
            // earlier, longer list.
            if (value > before)
                CollectionsMarshal.AsSpan(points)[before..].Clear();
        }
    }

    [Stored]
    public float StartWidth { get; set; } = 1;

    [Stored]
    public float EndWidth { get; set; } = 1;

    [Stored]
    public Colour StartColour { get; set; } = Colour.White;

    [Stored]
    public Colour EndColour { get; set; } = Colour.White;

    /// <summary>Else the points move with the object.</summary>
    [Stored]
    public bool InWorldSpace { get; set; } = true;

    [Stored("Points")]
    public Vector3[] Points
    {
        // A copy: changing the array moves no point until it is assigned back.
        get => [.. points];
        set
        {
            points.Clear();
            points.AddRange(value);
        }
    }

    private protected override Bounds WorldBounds
    {
        get
        {
            Fill();
            return ribbon.Bounds.Transformed(ToWorld);
        }
    }

    private protected override bool MovesByItself => true;

    /// <summary>
    /// The ribbon is built in the points' own space; bounds and drawing both use this matrix and so
    /// agree.
    /// </summary>
    Matrix4x4 ToWorld => InWorldSpace ? Matrix4x4.Identity : LocalToWorldMatrix;

    public Vector3 GetPoint(int index) => points[index];

    public void SetPoint(int index, Vector3 position) => points[index] = position;

    internal override void Emit(CameraDraw draw, int slot) =>
        ribbon.Emit(draw, ToWorld, FirstMaterial, BlockOf(0), Sorting);

    private protected override void OnEnd()
    {
        base.OnEnd();
        ribbon.Dispose();
    }

    void Fill()
    {
        ribbon.Clear();
        for (var i = 0; i < points.Count; i++)
        {
            // Goes by index, not by length: three points get 0, 0.5 and 1 however far apart they
            // lie. A single point gets 0, which avoids dividing 0 by 0.
            var along = points.Count > 1 ? (float)i / (points.Count - 1) : 0;
            ribbon.Add(points[i], float.Lerp(StartWidth, EndWidth, along), Colour.Lerp(StartColour, EndColour, along));
        }
    }
}
