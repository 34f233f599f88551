using System.Numerics;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using Matrix = System.Numerics.Matrix4x4;
using Mesh = SharpGLTF.Schema2.Mesh;

namespace Kelmo.Packer;

/// <summary>Which meshes are solid.</summary>
internal static class MeshColliders
{
    const string Collider = "MeshCollider", MeshField = "Mesh";

    /// <summary>Of places that people write by hand after those in the 3D program.</summary>
    const float Rounding = 0.01f;

    /// <summary>A collider that names no mesh is solid where its object draws the first one.</summary>
    public static void Complete(TemplateObject target, TemplateObject drawn)
    {
        if (drawn.Components.Find(static part => part.Type == "MeshFilter") is not { } filter)
            return;
        foreach (var part in target.Components.FindAll(static part => part.Type == Collider && !part.Fields.Exists(IsMesh)))
        {
            part.Fields.AddRange(filter.Fields.FindAll(IsMesh));
            target.Components.Remove(part);
            drawn.Components.Add(part);
            (drawn.Layer, drawn.IsStatic) = (target.Layer, target.IsStatic);
        }

        static bool IsMesh((string Name, Action<ValueWriter>) field) => field.Name == MeshField;
    }

    /// <summary>Colliders take a mesh that they name as it is, wherever its file has it drawn.</summary>
    /// <param name="root">With all objects below it.</param>
    public static void CheckPlaces(SourceValue root, SourceReader sources)
    {
        (SourceValue Object, Matrix Place)[] all = [.. All(root, Matrix.Identity)];
        var solids = (from target in all
                      from part in target.Object.Find("components")?.List() ?? []
                      where part.Find("type")?.Text() == Collider
                      let solid = part.Find(MeshField)
                      where solid is { Plain: string }
                      select (solid, target.Place)).ToArray();
        if (solids.Length == 0)
            return;
        var drawn = all.SelectMany(target => Drawn(target.Object, target.Place, sources))
            .ToLookup(static drawn => drawn.Mesh, static drawn => drawn.Place);
        foreach (var (solid, place) in solids)
            CheckPlace(solid, place, drawn, sources);
    }

    static void CheckPlace(SourceValue solid, Matrix place, ILookup<Mesh, Matrix> drawn, SourceReader sources)
    {
        var (file, part) = ReferenceList.Split(solid.Text());
        if (!sources.HasModel(file) || AssetKinds.Of(file, part) != AssetKind.Mesh)
            return;
        var model = sources.Model(file);
        var mesh = model.FindMesh(solid, part);

        // Some files hold many things side by side, of which a game takes one.
        if (Drawing.IsUnmoved(model.PlacedMeshes.First(placed => placed.Mesh == mesh).Place)
            || (part.Length > 0 && !drawn.Contains(mesh)) || drawn[mesh].Any(other => Drawing.Difference(place, other) < Rounding))
            return;
        sources.Warn(solid, $"{mesh.Name} is moved, turned or scaled in {file}, but not where it is solid; "
            + "apply that in the 3D program");
    }

    static IEnumerable<(Mesh Mesh, Matrix Place)> Drawn(SourceValue target, Matrix place, SourceReader sources)
    {
        if (target.Find("mesh") is not { } drawn)
            return [];
        var (file, part) = ReferenceList.Split(drawn.Text());
        return sources.HasModel(file)
            ? sources.Model(file).Drawn(drawn, part).Select(shown => (shown.Mesh, shown.Place * place)) : [];
    }

    static IEnumerable<(SourceValue Object, Matrix Place)> All(SourceValue target, Matrix above)
    {
        var place = PlaceOf(target) * above;
        return (target.Find("children")?.List() ?? []).SelectMany(child => All(child, place)).Prepend((target, place));
    }

    static Matrix PlaceOf(SourceValue target)
    {
        var scale = target.Find("scale") is not { } size ? Vector3.One
            : size.Items == null ? new Vector3((float)size.Number()) : new Vector3(size.Numbers(3, 3));
        var rotation = target.Find("rotation")?.Numbers(3, 4) switch
        {
            null => Quaternion.Identity,
            [var x, var y, var z, var w] => new Quaternion(x, y, z, w),
            var angles => Maths.FromEuler(new Vector3(angles)),
        };
        return Matrix.CreateScale(scale) * Matrix.CreateFromQuaternion(rotation)
            * Matrix.CreateTranslation(target.Find("position") is { } position ? new Vector3(position.Numbers(3, 3)) : default);
    }
}
