using System.Numerics;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using Matrix = System.Numerics.Matrix4x4;
using Mesh = SharpGLTF.Schema2.Mesh;
using Node = SharpGLTF.Schema2.Node;
using Skin = SharpGLTF.Schema2.Skin;

namespace Kelmo.Packer;

/// <summary>
/// Turns a model file into the template of a character or thing: root of the file's name with an animator, below it the
/// file's nodes. Bones and clips may be missing.
/// </summary>
internal sealed class ModelFile
{
    /// <summary>In metres.</summary>
    const float Rounding = 1e-4f;

    readonly string path;
    readonly SourceReader sources;
    readonly ReferenceList references;
    readonly GltfModel model;
    readonly Dictionary<Node, TemplateObject> objects = [];
    readonly TemplateObject root;

    /// <summary>The main mesh and all above it, where another mesh stands before it: they come first everywhere.</summary>
    readonly HashSet<Node> mainBranch = [];

    /// <summary>What bones hold, with its vertices at rest; the main mesh first, in any case.</summary>
    (Node Node, Vector3[] Places)[] skinned = [];

    TemplateWriter? writer;

    public ModelFile(string path, SourceReader sources, ReferenceList references)
    {
        this.path = path;
        this.sources = sources;
        this.references = references;
        model = sources.Model(path);
        root = new TemplateObject(Path.GetFileNameWithoutExtension(path));
    }

    public byte[] Build()
    {
        if (model.Clips.Any())
        {
            var controller =
                references.Add(path, ClipFile.Controller, BundlePlan.BundleOf(path) + BundlePlan.ModelClips);
            var animator = new TemplateComponent("Animator");
            animator.Set("Controller", value => value.Asset(controller));
            root.Components.Add(animator);
        }

        var skins = model.RootNodes.SelectMany(Node.Flatten).Where(static node => node.Skin != null).ToList();
        var main = skins.FindIndex(node => node.Name == root.Name);
        for (var node = main > 0 ? skins[main] : null; node != null; node = model.ParentOf(node))
            mainBranch.Add(node);
        foreach (var node in MainFirst(model.RootNodes))
            root.Children.Add(Object(node));
        skinned = [.. objects.Keys.Where(static node => node is { Mesh: not null, Skin: not null })
            .Select(node => (node, AtRest(node).ToArray()))];
        foreach (var (node, target) in objects)
            AddDrawing(node, target);
        writer = new TemplateWriter(root);
        return writer.ToArray();
    }

    TemplateObject Object(Node node)
    {
        var target = new TemplateObject(node.Name);
        objects.Add(node, target);
        target.Components.AddRange(Drawing.Place(model, node));
        foreach (var child in MainFirst(node.VisualChildren))
            target.Children.Add(Object(child));
        return target;
    }

    IEnumerable<Node> MainFirst(IEnumerable<Node> nodes) => nodes.OrderBy(node => !mainBranch.Contains(node));

    void AddDrawing(Node node, TemplateObject target)
    {
        if (node.Mesh is not { } mesh)
            return;
        var materials = Drawing.Materials(references, sources, path, mesh);
        if (node.Skin is not { } skin)
        {
            target.Components.AddRange(Drawing.Still(references, path, model, mesh, materials));
            return;
        }

        var part = references.Add(path, model.PartName(mesh), BundlePlan.BundleOf(path)!);

        // Often the first bone only guides a hand or a foot. The body hangs on the one with the most below it.
        var top = skin.Skeleton ?? skin.Joints.MaxBy(static joint => Node.Flatten(joint).Count())!;
        var renderer = new TemplateComponent("SkinnedMeshRenderer");
        target.Components.Add(renderer);
        renderer.Set("Mesh", value => value.Asset(part));
        renderer.Set("Materials", value => Drawing.Assets(value, materials));
        renderer.Set("RootBone", value => value.SceneObject(writer!.IndexOf(objects[top])));
        renderer.Set("Bones", value => value.List(skin.JointsCount, () =>
        {
            foreach (var joint in skin.Joints)
                value.SceneObject(writer!.IndexOf(objects[joint]));
        }));
        var measured = skinned.Where(other => other.Node == node || (node == skinned[0].Node && IsBody(other.Node)));
        var bounds = BoundsIn(top, measured.SelectMany(static skin => skin.Places));
        renderer.Set("LocalBounds", value => value.Numbers(bounds));
    }

    /// <summary>Clicks on the main mesh go for the whole body, less what can be hidden alone.</summary>
    static bool IsBody(Node node) => !ModelObject.Tags.Any(tag => node.Name.EndsWith(tag, StringComparison.Ordinal));

    /// <summary>Centre and size at rest, in the space of a bone.</summary>
    float[] BoundsIn(Node bone, IEnumerable<Vector3> places)
    {
        if (!Matrix.Invert(model.World(bone), out var toBone))
            throw new SourceException(path, 0, $"{bone.Name} has the scale 0 at rest; save the file at a frame where all is seen");
        var bounds = Bounds.Around([.. places.Select(place => Vector3.Transform(place, toBone))]);
        return [bounds.Centre.X, bounds.Centre.Y, bounds.Centre.Z, bounds.Size.X, bounds.Size.Y, bounds.Size.Z];
    }

    /// <summary>The vertices where the bones hold them, whatever place the file gives to the mesh.</summary>
    IEnumerable<Vector3> AtRest(Node node)
    {
        var data = model.MeshData(node.Mesh, node.Skin);
        var moves = node.Skin.Joints.Zip(data.BindPoses, (joint, bind) => (Matrix)bind * model.World(joint)).ToArray();
        for (var i = 0; i < data.Positions.Length; i++)
        {
            var (bound, point) = (data.Positions[i], Vector3.Zero);
            for (var k = 0; k < 4; k++)
                if (data.Weights[i][k] != 0)
                    point += data.Weights[i][k] * Vector3.Transform(bound, moves[data.Bones[4 * i + k]]);

            // Mostly the model stands as it was bound, and the way through the bones only rounds.
            yield return Vector3.Distance(bound, point) < Rounding ? bound : point;
        }
    }
}
