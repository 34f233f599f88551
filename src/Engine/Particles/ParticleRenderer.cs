/*
 * Turns the living particles of the first particle system on the object into one mesh of quads,
 * four vertices and six indices each. Emit rebuilds the vertices for each camera draw, since the
 * corners depend on that camera's view. Fill first samples the system's curves into two small
 * tables, then places every quad in world space. The mesh and the tables are kept between draws
 * and overwritten.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Draws the particles of the system on its object as pictures that face the camera.</summary>
public class ParticleRenderer : Renderer
{
    /// <summary>Colours and sizes over a life are looked up in so many steps.</summary>
    const int LifeSteps = 32;

    readonly StreamMesh mesh = new();
    /// <summary>
    /// One more than the steps, so that both ends of a life, 0 and 32, have an entry.
    /// </summary>
    readonly Vector4[] colours = new Vector4[LifeSteps + 1];
    readonly float[] sizes = new float[LifeSteps + 1];

    private protected override Bounds WorldBounds => FindSystem() is { Count: > 0 } system
        ? system.Bounds.Transformed(ToWorld(system))
        : base.WorldBounds;

    private protected override bool MovesByItself => true;

    internal override void Emit(CameraDraw draw, int slot)
    {
        if (FindSystem() is not { Count: > 0 } system)
            return;
        Fill(system, draw.Values.View);
        // The vertices are in world space already, hence the identity as the object's matrix.
        var item = new DrawItem
        {
            Geometry = mesh.All(draw.Device),
            Material = FirstMaterial,
            Block = BlockOf(0),
            Object = draw.AddObject(Matrix4x4.Identity),
        };
        draw.Add(ref item, Sorting, draw.DistanceTo(Bounds.Centre));
    }

    private protected override void OnEnd()
    {
        base.OnEnd();
        mesh.Dispose();
    }

    static System.Numerics.Matrix4x4 ToWorld(ParticleSystem system)
    {
        if (!system.InWorldSpace)
            return system.SceneObject.Node.World;
        // Scales about the object's position: at x = 10 with scale 2, a particle at 11 is drawn at
        // 12.
        return system.GrowsWithObject
            ? System.Numerics.Matrix4x4.CreateScale(system.Transform.LossyScale, system.Transform.Position)
            : System.Numerics.Matrix4x4.Identity;
    }

    static float Growth(ParticleSystem system)
    {
        // A picture has one size, so the largest axis decides; a mirrored axis counts by its
        // absolute value.
        var scale = system.GrowsWithObject ? Vector3.Abs(system.Transform.LossyScale) : Vector3.One;
        return Math.Max(scale.X, Math.Max(scale.Y, scale.Z));
    }

    ParticleSystem? FindSystem()
    {
        foreach (var part in SceneObject.Parts)
            if (part is ParticleSystem system)
                return system;
        return null;
    }

    void Fill(ParticleSystem system, in System.Numerics.Matrix4x4 view)
    {
        LookUpLife(system);
        var toWorld = ToWorld(system);
        var half = Growth(system) / 2;
        // The first two columns of the view matrix are the camera's right and up in the world.
        // Half their length reaches from the centre to an edge.
        var right = new Vector3(view.M11, view.M21, view.M31) * half;
        var up = new Vector3(view.M12, view.M22, view.M32) * half;
        var particles = system.Particles;
        Reserve(particles.Length);
        var vertices = CollectionsMarshal.AsSpan(mesh.Vertices);
        for (var i = 0; i < particles.Length; i++)
        {
            ref readonly var particle = ref particles[i];
            // With a lifetime of 4 and 3 seconds left, a quarter is over: entry 8. The clamp keeps
            // the index inside the tables when Remaining has been set above Lifetime.
            var age = Math.Clamp((int)((1 - particle.Remaining / particle.Lifetime) * LifeSteps), 0, LifeSteps);
            var centre = Vector3.Transform(particle.Position, toWorld);
            var size = particle.Size * sizes[age];
            var (x, y) = (right * size, up * size);
            var colour = Tinted(particle.Colour, colours[age]);
            var corners = vertices.Slice(i * 4, 4);
            corners[0] = new StreamVertex { Position = centre - x - y, Colour = colour };
            corners[1] = new StreamVertex { Position = centre - x + y, Colour = colour, Uv0 = Vector4.UnitY };
            corners[2] = new StreamVertex { Position = centre + x + y, Colour = colour, Uv0 = new Vector4(1, 1, 0, 0) };
            corners[3] = new StreamVertex { Position = centre + x - y, Colour = colour, Uv0 = Vector4.UnitX };
        }

        mesh.MarkChanged();
    }

    static Colour32 Tinted(Colour32 colour, Vector4 tint) =>
        tint == Vector4.One ? colour : (Colour32)((Colour)colour * (Colour)tint);

    void LookUpLife(ParticleSystem system)
    {
        for (var i = 0; i <= LifeSteps; i++)
        {
            var age = (float)i / LifeSteps;
            colours[i] = system.ColourOverLife?.Evaluate(age) ?? Vector4.One;
            sizes[i] = system.SizeOverLife?.Evaluate(age) ?? 1;
        }
    }

    /// <summary>Room for so many quads; the triangles of those that were there before stay.</summary>
    void Reserve(int count)
    {
        // Sets the exact count, so quads of particles that are gone are not drawn. Indices depend
        // only on a quad's number, so just the added ones are written: quad 2 gets 8, 9, 10, 10,
        // 11, 8.
        CollectionsMarshal.SetCount(mesh.Vertices, count * 4);
        var known = mesh.Indices.Count / 6;
        CollectionsMarshal.SetCount(mesh.Indices, count * 6);
        var indices = CollectionsMarshal.AsSpan(mesh.Indices);
        for (var i = known; i < count; i++)
        {
            var first = i * 4;
            ((ReadOnlySpan<int>)[first, first + 1, first + 2, first + 2, first + 3, first]).CopyTo(indices[(i * 6)..]);
        }
    }
}
