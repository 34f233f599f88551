/*
 * Keeps a line of points with widths and colours and turns it into a flat strip of triangles for
 * one camera at a time. Clear and Add gather the points and their bounds; Emit then has Build
 * refill the stream mesh and adds one item to the camera's draw. The strip depends on where the
 * camera is, so it is built anew for each Emit.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>A band along points that always shows its width to the viewer.</summary>
internal sealed class Ribbon : IDisposable
{
    readonly StreamMesh mesh = new();
    readonly List<(Vector3 Position, float Width, Colour Colour)> points = [];

    public Bounds Bounds { get; private set; }

    public void Clear()
    {
        points.Clear();
        Bounds = default;
    }

    public void Add(Vector3 position, float width, Colour colour)
    {
        var around = new Bounds(position, new Vector3(width));
        // The first point replaces the bounds, since growing the default ones would take in the
        // origin.
        if (points.Count == 0)
        {
            Bounds = around;
        }
        else
        {
            var bounds = Bounds;
            bounds.Encapsulate(around);
            Bounds = bounds;
        }

        points.Add((position, width, colour));
    }

    /// <param name="toWorld">Of the points.</param>
    public void Emit(CameraDraw draw, in Matrix4x4 toWorld, Material? material, PropertyBlock? block, uint sorting)
    {
        // One point has no direction, and Build would divide by zero.
        if (points.Count < 2)
            return;
        Build(draw, toWorld);
        var item = new DrawItem
        {
            Geometry = mesh.All(draw.Device),
            Material = material,
            Block = block,
            Object = draw.AddObject(Matrix4x4.Identity),
        };
        draw.Add(ref item, sorting, draw.DistanceTo(Vector3.Transform(Bounds.Centre, toWorld)));
    }

    public void Dispose() => mesh.Dispose();

    void Build(CameraDraw draw, in Matrix4x4 toWorld)
    {
        mesh.Clear();
        var isFlat = draw.Values.Position.W != 0;
        for (var i = 0; i < points.Count; i++)
        {
            var place = toWorld.PointAffine(points[i].Position);
            var before = toWorld.PointAffine(points[Math.Max(i - 1, 0)].Position);
            var after = toWorld.PointAffine(points[Math.Min(i + 1, points.Count - 1)].Position);
            // A flat view has one direction for all points; otherwise it runs from the camera to
            // the point.
            var view = isFlat ? draw.Forward : place - draw.Position;
            // The ends stand in for their missing neighbour. The cross product is square to both
            // line and view.
            var side = Maths.SafeNormalize(Vector3.Cross(view, after - before)) * (points[i].Width / 2);
            Colour32 colour = points[i].Colour;
            var along = (float)i / (points.Count - 1);
            mesh.Vertices.Add(new StreamVertex { Position = place + side, Colour = colour, Uv0 = new Vector4(along, 1, 0, 0) });
            mesh.Vertices.Add(new StreamVertex { Position = place - side, Colour = colour, Uv0 = new Vector4(along, 0, 0, 0) });
            if (i == 0)
                continue;
            // At i = 1 there are four vertices, so last is 0 and the triangles are 0, 2, 3 and 3,
            // 1, 0.
            var last = mesh.Vertices.Count - 4;
            mesh.Indices.AddRange([last, last + 2, last + 3, last + 3, last + 1, last]);
        }
    }
}
