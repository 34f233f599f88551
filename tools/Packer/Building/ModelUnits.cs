using System.Numerics;
using SharpGLTF.Schema2;
using Animation = SharpGLTF.Schema2.Animation;
using Mesh = SharpGLTF.Schema2.Mesh;
using Node = SharpGLTF.Schema2.Node;

namespace Kelmo.Packer;

/// <summary>
/// Characters often count in centimetres, below an object with the scale 0.01. They are packed in metres, as if the 3D
/// program had applied that scale: else the boxes around them, and what scripts hang on their bones, had the wrong size.
/// </summary>
internal sealed class ModelUnits
{
    /// <summary>Programs write 0.99999994 for 1.</summary>
    const float Rounding = 1e-4f;

    const float LargestChange = 8, Millimetre = 0.001f;

    readonly Dictionary<Node, float> ofNodes = [];
    readonly Dictionary<Mesh, float> ofMeshes = [];

    public ModelUnits(IReadOnlyCollection<Node> nodes, IEnumerable<Animation> clips, Func<Node, Node?> parentOf)
    {
        HashSet<Node> bones = [.. nodes.SelectMany(static node => node.Skin?.Joints ?? [])], trunk = [];
        foreach (var bone in bones)
            for (var node = bone; node != null && trunk.Add(node); node = parentOf(node))
                continue;
        foreach (var node in nodes.Where(node => parentOf(node) == null))
            Add(node, 1, isAboveBones: true);
        if (!bones.Any(bone => AreOther(Of(bone))))
        {
            ofNodes.Clear();
            ofMeshes.Clear();
            return;
        }

        foreach (var node in nodes)
            if (node is { Mesh: { } mesh, Skin: { } skin })
                ofMeshes.TryAdd(mesh, Below(Of(skin.Joints[0]), GltfReader.BindMatrices(skin)[0].X.AsVector3().Length()));

        // Only what stands above the bones, or is the first of them, gives up its scale.
        void Add(Node node, float above, bool isAboveBones)
        {
            var own = OneScale(node.LocalTransform.GetDecomposed().Scale);
            if (AreOther(own) && clips.Any(clip => Grows(node, own, clip)))
                own = 1;
            var unit = isAboveBones && trunk.Contains(node) ? above * own : Below(above, own);
            if (MathF.Abs(unit - 1) < Rounding)
                unit = 1;

            // All objects that show a mesh have to agree on its size.
            if (node is { Mesh: { } mesh, Skin: null } && !ofMeshes.TryAdd(mesh, unit))
                unit = ofMeshes[mesh];
            ofNodes.Add(node, unit);
            foreach (var child in node.VisualChildren)
                Add(child, unit, isAboveBones && !bones.Contains(node));
        }
    }

    /// <summary>
    /// A smaller difference is a wish: a larger character, and with it all that hangs on its bones. Less than millimetres hides
    /// things.
    /// </summary>
    public static bool AreOther(float scale) =>
        scale is > Millimetre * (1 - Rounding) and not (> 1 / LargestChange and < LargestChange);

    /// <summary>The metres that 1 means in the space of an object; 1 for the scene.</summary>
    public float Of(Node? node) => node == null ? 1 : ofNodes.GetValueOrDefault(node, 1);

    public float Of(Mesh mesh) => ofMeshes.GetValueOrDefault(mesh, 1);

    /// <summary>Who appears out of nothing is small only at rest.</summary>
    static bool Grows(Node node, float scale, Animation clip) => clip.Channels.Any(channel =>
        channel.TargetNode == node && channel.TargetNodePath == PropertyPath.scale
        && ClipFile.LinearKeys(channel.GetScaleSampler()).Any(key => key.Value.X > LargestChange * scale));

    /// <summary>What is a hundred times as large below a hundredth counts in metres already.</summary>
    static float Below(float above, float own) =>
        MathF.Abs(MathF.Log(above * own)) < MathF.Abs(MathF.Log(own)) ? 1 : above;

    /// <summary>1 for one that mirrors or differs from side to side: that stays where it is.</summary>
    static float OneScale(Vector3 scale) =>
        scale.X > 0 && Vector3.Distance(scale, new Vector3(scale.X)) < Rounding * scale.X ? scale.X : 1;
}
