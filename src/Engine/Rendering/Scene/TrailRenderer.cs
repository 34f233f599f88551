using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Draws a band where the object has been. It starts at the object and ends where that was some seconds ago.</summary>
public class TrailRenderer : Renderer
{
    readonly Ribbon ribbon = new();
    readonly List<(Vector3 Position, double Time)> places = [];

    /// <summary>Game seconds that a place stays visible.</summary>
    [Stored]
    public float Time { get; set; } = 5;

    /// <summary>Places closer together than this are one.</summary>
    [Stored]
    public float MinVertexDistance { get; set; } = 0.1f;

    [Stored]
    public float StartWidth { get; set; } = 1;

    [Stored]
    public float EndWidth { get; set; } = 1;

    [Stored]
    public Colour StartColour { get; set; } = Colour.White;

    [Stored]
    public Colour EndColour { get; set; } = Colour.White;

    /// <summary>Off: what is there fades, nothing new comes.</summary>
    [Stored]
    public bool Emitting { get; set; } = true;

    private protected override Bounds WorldBounds => ribbon.Bounds;

    private protected override bool MovesByItself => true;

    /// <summary>Forgets every place. Call it before the object appears elsewhere, else a streak joins the two.</summary>
    public void Clear()
    {
        places.Clear();
        ribbon.Clear();
    }

    /// <summary>Once a frame, when the object has its place.</summary>
    internal void Advance(double now)
    {
        var expired = 0;
        while (expired < places.Count && places[expired].Time < now - Time)
            expired++;
        places.RemoveRange(0, expired);
        var here = Transform.Position;
        if (Emitting && (places.Count == 0 || Vector3.Distance(places[^1].Position, here) >= MinVertexDistance))
            places.Add((here, now));

        ribbon.Clear();
        if (Emitting)
            ribbon.Add(here, StartWidth, StartColour);
        for (var i = places.Count - 1; i >= 0; i--)
        {
            var age = (float)((now - places[i].Time) / Time);
            ribbon.Add(places[i].Position, float.Lerp(StartWidth, EndWidth, age), Colour.Lerp(StartColour, EndColour, age));
        }
    }

    internal override void Emit(CameraDraw draw, int slot) =>
        ribbon.Emit(draw, Matrix4x4.Identity, FirstMaterial, BlockOf(0), Sorting);

    private protected override void OnActivated()
    {
        base.OnActivated();
        Runtime.Current.Rendering.Trails.Add(this);
    }

    private protected override void OnDeactivated()
    {
        base.OnDeactivated();
        Runtime.Current.Rendering.Trails.Remove(this);
        Clear();
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        ribbon.Dispose();
    }
}
