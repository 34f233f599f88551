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
            (drawn.Layer, drawn.IsStatic) = (target.Layer, target.IsStatic);
        }

        static bool IsMesh((string Name, Action<ValueWriter>) field) => field.Name == Mesh;
    }

    /// <summary>
    /// Colliders take a mesh that they name as it is, wherever its file has it drawn. Those that name none take what their
    /// own object draws.
    /// </summary>
    /// <param name="root">With all objects below it.</param>
    public static void CheckPlaces(SourceValue root, SourceReader sources)
    {
        SourceValue[] all = [.. All(root)];
        foreach (var target in all.Where(static target => target.Find("mesh") == null && !Parts(target, "MeshFilter").Any()))
            foreach (var part in Parts(target, Collider).Where(static part => part.Find(Mesh) == null))
                sources.Warn(part, "the MeshCollider is solid nowhere: it names no Mesh, and its object draws none");
        var drawn = all.Select(static target => target.Find("mesh")?.Text().TrimStart('@')).ToHashSet();
        var solids = from target in all
                     from part in Parts(target, Collider)
                     let solid = part.Find(Mesh)
                     where solid is { Plain: string } && !IsMeant(target, solid.Text())
                     select solid;

        // However many trees stand in a wood, their file is put right once.
        foreach (var solid in solids.DistinctBy(static solid => solid.Text()))
            CheckPlace(solid, drawn, sources);
    }

    /// <summary>
    /// An object that shows one mesh alone shows it as it is, too; and whoever puts a collider somewhere by itself has seen where
    /// it must be.
    /// </summary>
    static bool IsMeant(SourceValue target, string solid) => target.Find("mesh") is { } drawn
        ? drawn.Text() == solid && solid.Contains('#')
        : (target.Find("position") ?? target.Find("rotation") ?? target.Find("scale")) != null;

    static IEnumerable<SourceValue> All(SourceValue target) =>
        (target.Find("children")?.List() ?? []).SelectMany(All).Prepend(target);

    static IEnumerable<SourceValue> Parts(SourceValue target, string type) =>
        (target.Find("components")?.List() ?? []).Where(part => part.Find("type")?.Text() == type);

    static void CheckPlace(SourceValue solid, HashSet<string?> drawn, SourceReader sources)
    {
        var (file, part) = ReferenceList.Split(solid.Text());
        if (!sources.HasModel(file) || AssetKinds.Of(file, part) != AssetKind.Mesh)
            return;

        // A part that is drawn by itself is taken as it is, too: in some files many things stand side by side.
        if (part.Length > 0 && !drawn.Contains(file))
            return;
        var model = sources.Model(file);
        var mesh = model.FindMesh(solid, part);
        if (!GltfModel.IsUnmoved(model.PlacedMeshes.First(placed => placed.Mesh == mesh).Place))
            sources.Warn(solid, $"{mesh.Name} is moved, turned or scaled in {file}, but not where it is solid; "
                + "apply that in the 3D program");
    }
}
