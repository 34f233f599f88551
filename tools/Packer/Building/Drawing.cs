/*
 * Builds the template components that put a glTF mesh on screen: filter and renderer from Still,
 * the transform from Place. Materials turns the materials of a mesh into reference numbers, which
 * Still writes through Assets. Such numbers are places in one ReferenceList, so they mean
 * something only together with the data built with that same list.
 */
using System.Numerics;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using Mesh = SharpGLTF.Schema2.Mesh;
using Node = SharpGLTF.Schema2.Node;

namespace Kelmo.Packer;

/// <summary>The components that show a mesh.</summary>
internal static class Drawing
{
    /// <summary>
    /// An iterator: the mesh is added to the references only when the caller walks through the
    /// result, and again on each further walk.
    /// </summary>
    public static IEnumerable<TemplateComponent> Still(ReferenceList references, string path, GltfModel model,
        Mesh mesh, int[] materials)
    {
        // The part name must be made as in BundleBuilder.AddModel, which stores the mesh under the
        // id of path and part.
        var part = references.Add(path, model.PartName(mesh), BundlePlan.BundleOf(path)!);
        var filter = new TemplateComponent("MeshFilter");
        filter.Set("Mesh", value => value.Asset(part));
        yield return filter;
        var renderer = new TemplateComponent("MeshRenderer");
        renderer.Set("Materials", value => Assets(value, materials));
        yield return renderer;
    }

    /// <summary>As the file places an object below its parent.</summary>
    public static IEnumerable<TemplateComponent> Place(GltfModel model, Node node)
    {
        var local = node.LocalTransform.GetDecomposed();
        // The position is in the parent's units, and the scale evens out a change of units between
        // parent and node. ClipFile.Keys does the same for animated nodes.
        var (above, own) = (model.Units.Of(model.ParentOf(node)), model.Units.Of(node));
        return Place(GltfModel.Turned(local.Translation) * above, GltfModel.Turned(local.Rotation), local.Scale * above / own);
    }

    /// <summary>None for an object that stands where its parent does.</summary>
    public static IEnumerable<TemplateComponent> Place(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        // Only what differs from the default is set, by exact comparison. A node that is merely
        // moved gets LocalPosition alone.
        var place = new TemplateComponent("Transform");
        if (position != Vector3.Zero)
            place.Set("LocalPosition", value => value.Numbers([position.X, position.Y, position.Z]));
        if (rotation != Quaternion.Identity)
            place.Set("LocalRotation", value => value.Numbers([rotation.X, rotation.Y, rotation.Z, rotation.W]));
        if (scale != Vector3.One)
            place.Set("LocalScale", value => value.Numbers([scale.X, scale.Y, scale.Z]));
        return place.Fields.Count > 0 ? [place] : [];
    }

    /// <summary>A material of a model file stands for the description of its name.</summary>
    public static int[] Materials(ReferenceList references, SourceReader sources, string path, Mesh mesh) =>
        [.. mesh.Primitives.Select(part =>
        {
            var name = part.Material?.Name;
            var description = $"material/{name}.json";
            // The name is tested first, since without one there is no description to look for. A
            // wrong case in the file name is hinted at in the message.
            var mistake = string.IsNullOrEmpty(name) ? $"{mesh.Name} has a part without a material, or one without a name"
                : sources.Has(description) ? null
                : $"it has the material \"{name}\", but there is no {description}{sources.OtherCase(description)}";
            if (mistake != null)
                references.Report(new SourceException(path, 0, mistake));
            // One number for each primitive, in the mesh's order, so that material i belongs to
            // part i.
            return references.Add(description, "", BundlePlan.BundleOf(description)!);
        })];

    public static void Assets(ValueWriter value, int[] assets) => value.List(assets.Length, () =>
    {
        foreach (var asset in assets)
            value.Asset(asset);
    });
}
