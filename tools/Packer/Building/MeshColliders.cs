using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>Which meshes are solid.</summary>
internal static class MeshColliders
{
    const string Collider = "MeshCollider", Mesh = "Mesh";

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
        }

        static bool IsMesh((string Name, Action<ValueWriter>) field) => field.Name == Mesh;
    }

    /// <summary>Colliders take a mesh that they name as it is, wherever its file has it drawn.</summary>
    /// <param name="root">With all objects below it.</param>
    public static void CheckPlaces(SourceValue root, SourceReader sources)
    {
        SourceValue[] all = [.. All(root)];
        var drawn = all.Select(static target => target.Find("mesh")?.Text().TrimStart('@')).ToHashSet();
        foreach (var target in all)
            foreach (var part in target.Find("components")?.List() ?? [])
                if (part.Find("type")?.Text() == Collider && part.Find(Mesh) is { Plain: string } solid)
                    CheckPlace(solid, drawn, sources);
    }

    static IEnumerable<SourceValue> All(SourceValue target) =>
        (target.Find("children")?.List() ?? []).SelectMany(All).Prepend(target);

    static void CheckPlace(SourceValue solid, HashSet<string?> drawn, SourceReader sources)
    {
        var (file, part) = ReferenceList.Split(solid.Text());
        if (!GltfModel.IsModel(file) || !sources.Has(file))
            return;

        // A part that is drawn by itself is taken as it is, too: in some files many things stand side by side.
        if (part.Length > 0 && !drawn.Contains(file))
            return;
        var model = sources.Model(file);
        var mesh = model.FindMesh(solid, part);
        if (!Drawing.IsUnmoved(model.PlacedMeshes.First(placed => placed.Mesh == mesh).Place))
            sources.Warn(solid, $"{mesh.Name} is moved, turned or scaled in {file}, but not where it is solid; "
                + "apply that in the 3D program");
    }
}
