using System.Numerics;
using Kelmo.Engine;
using SharpGLTF.Schema2;
using Animation = SharpGLTF.Schema2.Animation;
using Matrix = System.Numerics.Matrix4x4;
using Mesh = SharpGLTF.Schema2.Mesh;
using Node = SharpGLTF.Schema2.Node;
using Skin = SharpGLTF.Schema2.Skin;

namespace Kelmo.Packer;

/// <summary>A glTF file in the engine's space: x turns round, and with it every triangle.</summary>
internal sealed class GltfModel
{
    const int BonesPerVertex = 4;

    /// <summary>In seconds. Curves become many small steps, so a damaged time must not pass.</summary>
    const float LongestClip = 3600;

    readonly ModelRoot root;
    readonly string path;

    /// <summary>To find one the reader looks through the whole file.</summary>
    readonly Dictionary<Node, Node> parents = [];

    readonly HashSet<Node> bones;

    /// <summary>Such as a helmet.</summary>
    readonly bool bonesCarryMeshes;

    GltfModel(string path, ModelRoot root)
    {
        this.path = path;
        this.root = root;
        foreach (var node in root.LogicalNodes)
        {
            node.Name = string.IsNullOrEmpty(node.Name) ? $"node{node.LogicalIndex}" : node.Name;
            foreach (var child in node.VisualChildren)
                parents[child] = node;
        }

        bones = [.. root.LogicalSkins.SelectMany(static skin => skin.Joints)];
        NameMovedNodes();
        GiveNames(root.LogicalMeshes, "mesh");
        GiveNames(root.LogicalAnimations, "clip");
        foreach (var clip in root.LogicalAnimations)
            if (!(clip.Duration <= LongestClip))
                throw new InvalidDataException($"{clip.Name} lasts {clip.Duration} seconds");
        Units = new ModelUnits(IsCharacter ? root.LogicalNodes : [], Clips, ParentOf);
        bonesCarryMeshes = root.LogicalNodes.Any(node => node is { Mesh: not null, Skin: null } && IsBelowBone(node));
        var nodes = root.LogicalNodes.ToLookup(static node => node.Mesh);
        PlacedMeshes = [.. root.LogicalMeshes.SelectMany(mesh => nodes[mesh].DefaultIfEmpty(), Placed)];
        MovesFiguresTwice = PlacedMeshes.Any(placed =>
            placed.Node?.Skin is { } skin && IsMovedTwice(placed.Place, OnBones(skin)));
    }

    public ModelUnits Units { get; }

    public IEnumerable<Mesh> Meshes => root.LogicalMeshes;

    /// <summary>Meshes first: where none bears the file's name, the first one is the main one.</summary>
    public IEnumerable<Node> RootNodes => (root.DefaultScene?.VisualChildren
        ?? root.LogicalNodes.Where(node => ParentOf(node) == null)).OrderBy(static node => node.Mesh == null);

    public Node? ParentOf(Node node) => parents.GetValueOrDefault(node);

    /// <summary>Every mesh where the file shows it.</summary>
    public IReadOnlyList<(Mesh Mesh, Node? Node, Matrix Place)> PlacedMeshes { get; }

    /// <summary>Scenes show some of its figures elsewhere than their bones hold them.</summary>
    public bool MovesFiguresTwice { get; }

    public IEnumerable<Animation> Clips => root.LogicalAnimations;

    /// <summary>Binary files, and text files that hold their data themselves.</summary>
    public static bool IsModel(string path) => Path.GetExtension(path) is ".glb" or ".gltf";

    public static GltfModel Read(string path, byte[] bytes)
    {
        try
        {
            return new GltfModel(path, GltfReader.Read(bytes, isText: path.EndsWith(".gltf", StringComparison.Ordinal)));
        }
        catch (Exception exception) when (exception.Message.Contains("_compression", StringComparison.Ordinal))
        {
            throw new SourceException(path, 0, "its meshes are compressed; save it without compression");
        }
        catch (Exception exception) when (exception is not OutOfMemoryException)
        {
            throw new SourceException(path, 0, $"no glTF file: {exception.Message}");
        }
    }

    /// <summary>A character's file as a whole is its template; of any other file it is the first mesh.</summary>
    public bool IsCharacter => path.StartsWith("model/", StringComparison.Ordinal);

    public string PartName(Mesh mesh) => mesh.LogicalIndex == 0 && !IsCharacter ? "" : mesh.Name;

    public Mesh FindMesh(SourceValue place, string part) => part.Length == 0
        ? root.LogicalMeshes.FirstOrDefault() ?? throw place.Error($"{path} has no mesh")
        : root.LogicalMeshes.FirstOrDefault(mesh =>
            mesh.Name == part) ?? throw place.Error(
                $"{path} has no mesh {part}, only {string.Join(", ", root.LogicalMeshes.Select(static mesh => mesh.Name))}");

    /// <summary>What an object shows that names the file, or one mesh of it: that stands by itself.</summary>
    public IReadOnlyList<(Mesh Mesh, Node? Node, Matrix Place)> Drawn(SourceValue place, string part) =>
        part.Length == 0 ? PlacedMeshes : [(FindMesh(place, part), null, Matrix.Identity)];

    /// <summary>3D programs leave small errors of rounding.</summary>
    public static bool IsUnmoved(Matrix place)
    {
        var rest = place - Matrix.Identity;
        return Enumerable.Range(0, 16).All(i => MathF.Abs(rest[i / 4, i % 4]) < 1e-5f);
    }

    /// <summary>From the space of an object to the scene.</summary>
    public Matrix World(Node node) =>
        Turned(Matrix.CreateScale(1 / Units.Of(node)) * InFile(node));

    /// <summary>
    /// Where bones hold a mesh, its own object has no say; before anything moves, all hold it at one place. Yet scenes were built
    /// with figures at the place of that object, which counts unless it is in other units, or would take a body away from
    /// its helmet.
    /// </summary>
    (Mesh Mesh, Node? Node, Matrix Place) Placed(Mesh mesh, Node? node)
    {
        var place = InFile(node);
        if (node?.Skin is { } skin)
        {
            var onBones = OnBones(skin);
            if (ModelUnits.AreOther(onBones.X.AsVector3().Length() / place.X.AsVector3().Length())
                || (bonesCarryMeshes && IsMovedTwice(place, onBones)))
                (node, place) = (null, onBones);
        }

        return (mesh, node, Turned(Matrix.CreateScale(1 / Units.Of(mesh)) * place));
    }

    Matrix OnBones(Skin skin) => GltfReader.BindMatrices(skin)[0] * InFile(skin.Joints[0]);

    /// <summary>Some programs move the vertices with the armature, and leave its place in the file all the same.</summary>
    static bool IsMovedTwice(Matrix place, Matrix onBones) => IsUnmoved(onBones) && !IsUnmoved(place);

    bool IsBelowBone(Node node) => ParentOf(node) is { } parent && (bones.Contains(parent) || IsBelowBone(parent));

    /// <summary>The reader's own sum takes no objects that are hidden by the scale 0.</summary>
    Matrix InFile(Node? node) => node == null ? Matrix.Identity : node.LocalMatrix * InFile(ParentOf(node));

    public MeshData MeshData(Mesh mesh, Skin? skin)
    {
        var unit = Units.Of(mesh);
        var data = new MeshData { Parts = new int[mesh.Primitives.Count][] };
        for (var i = 0; i < data.Parts.Length; i++)
        {
            var part = mesh.Primitives[i];
            if (part.DrawPrimitiveType < PrimitiveType.TRIANGLES)
                throw new SourceException(path, 0, $"{mesh.Name} has no faces; delete it in the 3D program");
            var first = data.Positions.Length;
            var positions = part.GetVertexAccessor("POSITION")?.AsVector3Array()
                ?? throw new SourceException(path, 0, $"{mesh.Name} has a part without positions");
            int[] corners = [.. part.GetTriangleIndices().SelectMany(static triangle =>
                new[] { triangle.Item1, triangle.Item3, triangle.Item2 })];

            // Faces without normals are flat, so their corners share no vertices.
            var normals = part.GetVertexAccessor("NORMAL")?.AsVector3Array();
            var count = normals == null ? corners.Length : positions.Count;
            data.Parts[i] = [.. normals == null ? Enumerable.Range(first, count) : corners.Select(corner => first + corner)];
            data.Positions = [.. data.Positions, .. Vertices(positions).Select(place => Turned(place) * unit)];
            data.Normals = [.. data.Normals, .. normals?.Select(Turned) ?? FlatNormals(data.Positions[first..])];
            data.Uvs = Channel(data.Uvs, "TEXCOORD_0",
                accessor => Vertices(accessor.AsVector2Array()).Select(Flipped), default);
            data.SecondUvs = Channel(data.SecondUvs, "TEXCOORD_1",
                accessor => Vertices(accessor.AsVector2Array()).Select(Flipped), default);
            data.Colours = Channel(data.Colours, "COLOR_0",
                accessor => Vertices(accessor.AsColorArray(1)).Select(Packed), uint.MaxValue);
            data.Bones = Channel(data.Bones, "JOINTS_0",
                accessor => Vertices(accessor.AsVector4Array()).SelectMany(Joints), default, BonesPerVertex);
            data.Weights = Channel(data.Weights, GltfReader.Weights,
                accessor => Vertices(accessor.AsVector4Array()).Select(Whole), Vector4.UnitX);

            IEnumerable<T> Vertices<T>(IReadOnlyList<T> all) => normals == null ? corners.Select(corner => all[corner]) : all;

            // A channel that only some parts have is filled up for the others, else it would belong to the wrong vertices.
            T[] Channel<T>(T[] before, string name, Func<Accessor, IEnumerable<T>> read, T missing, int perVertex = 1)
            {
                if (part.GetVertexAccessor(name) is { } accessor)
                    return [.. before, .. Enumerable.Repeat(missing, first * perVertex - before.Length), .. read(accessor)];
                return before.Length == 0 ? before : [.. before, .. Enumerable.Repeat(missing, count * perVertex)];
            }
        }

        if (skin != null)
            data.BindPoses = [.. GltfReader.BindMatrices(skin).Zip(skin.Joints, (matrix, bone) => (Engine.Matrix4x4)Turned(
                Matrix.CreateScale(1 / unit) * matrix * Matrix.CreateScale(Units.Of(bone))))];
        return data;
    }

    public static Vector3 Turned(Vector3 vector) => vector with { X = -vector.X };

    public static Quaternion Turned(Quaternion rotation) => new(rotation.X, -rotation.Y, -rotation.Z, rotation.W);

    public static Matrix Turned(Matrix matrix)
    {
        var mirror = Matrix.CreateScale(-1, 1, 1);
        return mirror * matrix * mirror;
    }

    /// <summary>Of triangles that run clockwise, three corners each.</summary>
    static IEnumerable<Vector3> FlatNormals(Vector3[] corners) => corners.Chunk(3).SelectMany(static face =>
    {
        var normal = Vector3.Cross(face[1] - face[0], face[2] - face[0]);
        return Enumerable.Repeat(normal == Vector3.Zero ? Vector3.UnitY : Vector3.Normalize(normal), face.Length);
    });

    /// <summary>
    /// Clips find objects by their path, so what they move needs a name of its own. All others keep theirs: scripts know them.
    /// </summary>
    void NameMovedNodes()
    {
        var moved = new HashSet<Node>();
        foreach (var clip in root.LogicalAnimations)
            foreach (var channel in clip.Channels)
                for (var node = channel.TargetNode; node != null && moved.Add(node); node = ParentOf(node))
                    node.Name = node.Name.Replace('/', '_');

        // Bones often bear the names of their meshes and keep them, but the main mesh, which comes first, keeps that of the file.
        var main = Path.GetFileNameWithoutExtension(path);
        foreach (var siblings in moved.Select(ParentOf).Distinct().Select(parent => parent?.VisualChildren ?? RootNodes))
            foreach (var namesakes in siblings.OrderBy(node => !IsMain(node)).GroupBy(static node => node.Name))
                if (namesakes.Skip(1).Any(moved.Contains))
                    GiveNames(namesakes.OrderBy(node => !IsMain(node) && !bones.Contains(node)), "node");

        bool IsMain(Node node) => node.Skin != null && node.Name == main;
    }

    /// <summary>Files may leave names out or use one twice; assets are found by them.</summary>
    static void GiveNames(IEnumerable<LogicalChildOfRoot> parts, string kind)
    {
        var taken = new HashSet<string>(StringComparer.Ordinal);
        foreach (var part in parts)
        {
            var name = string.IsNullOrEmpty(part.Name) ? kind : part.Name;
            part.Name = taken.Add(name) ? name : $"{name}_{part.LogicalIndex}";
        }
    }

    static Vector2 Flipped(Vector2 uv) => new(uv.X, 1 - uv.Y);

    static uint Packed(Vector4 colour)
    {
        var bytes = Vector4.Clamp(colour, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)bytes.X | (uint)bytes.Y << 8 | (uint)bytes.Z << 16 | (uint)bytes.W << 24;
    }

    static IEnumerable<ushort> Joints(Vector4 joints) =>
        [(ushort)joints.X, (ushort)joints.Y, (ushort)joints.Z, (ushort)joints.W];

    /// <summary>
    /// What hangs on no bone goes with the first one that it names. Weights below 0 would fling it far away from the others.
    /// </summary>
    static Vector4 Whole(Vector4 weights)
    {
        weights = Vector4.MaxNumber(weights, Vector4.Zero);
        var sum = Vector4.Dot(weights, Vector4.One);
        return sum is > 0 and < float.PositiveInfinity ? weights / sum : Vector4.UnitX;
    }
}
