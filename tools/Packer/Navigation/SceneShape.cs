using System.Numerics;
using Kelmo.Engine;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Packer;

/// <summary>
/// The triangles of a scene's colliders where they stand: its ground, and what stands on it for good.
/// </summary>
internal sealed class SceneShape
{
    const string GroundLayer = "LayerGround";

    /// <summary>The corners of a cube's sides, as the bits of x, y and z; each side clockwise from its front.</summary>
    static readonly int[][] CubeSides = [[2, 6, 7, 3], [0, 1, 5, 4], [0, 2, 3, 1], [5, 7, 6, 4], [4, 6, 2, 0], [1, 3, 7, 5]];

    readonly SourceReader sources;
    readonly ReferenceList references;

    public SceneShape(TemplateObject root, SourceReader sources, ReferenceList references)
    {
        this.sources = sources;
        this.references = references;
        Add(root, Matrix.Identity);
    }

    /// <summary>Three corners each.</summary>
    public List<Vector3> Ground { get; } = [];

    public List<Vector3> Solids { get; } = [];

    /// <summary>Some of the ground looks up: only there can people stand.</summary>
    public bool LooksUp => Ground.Chunk(3).Any(static face => Vector3.Cross(face[1] - face[0], face[2] - face[0]).Y > 0);

    void Add(TemplateObject target, Matrix parent)
    {
        if (!target.IsActive)
            return;
        var place = target.Components.Find(static part => part.Type == "Transform");
        var world = Matrix.CreateScale(Read(place, "LocalScale", Vector3.One, static (ref value) => value.Vector3()))
            * Matrix.CreateFromQuaternion(
                Read(place, "LocalRotation", Quaternion.Identity, static (ref value) => value.Quaternion()))
            * Matrix.CreateTranslation(Read(place, "LocalPosition", Vector3.Zero, static (ref value) => value.Vector3()))
            * parent;
        if (target.Layer == GroundLayer || target.IsStatic)
            foreach (var part in target.Components)
                if (IsSolid(part))
                    AddCollider(target, part, world, target.Layer == GroundLayer ? Ground : Solids);
        foreach (var child in target.Children)
            Add(child, world);
    }

    bool IsSolid(TemplateComponent part) => part.Type is "MeshCollider" or "BoxCollider"
        && Read(part, "Enabled", true, static (ref value) => value.Bool())
        && !Read(part, "IsTrigger", false, static (ref value) => value.Bool());

    void AddCollider(TemplateObject target, TemplateComponent part, Matrix world, List<Vector3> triangles)
    {
        if (part.Type == "BoxCollider")
        {
            AddBox(
                Read(part, "Centre", Vector3.Zero, static (ref value) => value.Vector3()),
                Read(part, "Size", Vector3.One, static (ref value) => value.Vector3()), world, triangles);
            return;
        }

        // One that names a character's file, which is no mesh, has always kept people off what the object draws.
        var mesh = Read(part, "Mesh", null, static (ref value) => value.Reference<MeshData>())
            ?? Read(target.Components.Find(static other => other.Type == "MeshFilter"), "Mesh", null,
                static (ref value) => value.Reference<MeshData>());
        foreach (var indices in mesh?.Parts ?? [])
            foreach (var index in indices)
                triangles.Add(Vector3.Transform(mesh!.Positions[index], world));
    }

    static void AddBox(Vector3 centre, Vector3 size, Matrix world, List<Vector3> triangles)
    {
        foreach (var side in CubeSides)
        {
            foreach (var corner in (int[])[side[0], side[1], side[2], side[0], side[2], side[3]])
            {
                var place = new Vector3(corner & 1, corner >> 1 & 1, corner >> 2) - new Vector3(0.5f);
                triangles.Add(Vector3.Transform(centre + place * Vector3.Abs(size), world));
            }
        }
    }

    /// <summary>Content says its values by writing them.</summary>
    T Read<T>(TemplateComponent? part, string field, T missing, ReadValue<T> read)
    {
        if (part?.Fields.Find(known => known.Name == field).Write is not { } write)
            return missing;
        var names = new NameTable();
        var writer = new ValueWriter(names);
        write(writer);
        var value = new ValueReader(writer.ToArray(), new ValueScope { Names = [.. names.Names], Asset = Mesh });
        try
        {
            return read(ref value);
        }
        catch (AssetFormatException)
        {
            // It is named elsewhere, and the game leaves the default there, too.
            return missing;
        }
    }

    MeshData? Mesh(int reference, Type type)
    {
        var (path, part) = references.SourceOf(reference);
        if (!sources.HasModel(path))
            return null;
        var model = sources.Model(path);
        var found = model.Meshes.FirstOrDefault(mesh => model.PartName(mesh) == part);
        return found == null ? null : model.MeshData(found, null);
    }

    delegate T ReadValue<T>(ref ValueReader value);
}
