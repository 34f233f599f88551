/*
 * Holds a mesh as flat arrays and converts it to and from bytes. Nothing in the bytes names the
 * fields, so Read and ToArray must go through them in the same order. Write and Array handle one
 * list, a count followed by the raw elements. The index lists come last, because their width
 * depends on the number of positions.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>A mesh as bundles store it: per vertex arrays, of which all but the positions may be empty, and index
/// lists.</summary>
public sealed class MeshData
{
    public Vector3[] Positions { get; set; } = [];

    public Vector3[] Normals { get; set; } = [];

    public Vector2[] Uvs { get; set; } = [];

    public Vector2[] SecondUvs { get; set; } = [];

    /// <summary>
    /// One a vertex, packed with the first channel in the lowest byte, as DrawingReaders.Mesh takes
    /// it apart.
    /// </summary>
    public uint[] Colours { get; set; } = [];

    /// <summary>Four bones a vertex.</summary>
    public ushort[] Bones { get; set; } = [];

    /// <summary>Four weights a vertex; they add up to 1.</summary>
    public Vector4[] Weights { get; set; } = [];

    public Matrix4x4[] BindPoses { get; set; } = [];

    /// <summary>Triangles, one list a material.</summary>
    public int[][] Parts { get; set; } = [];

    internal static MeshData Read(BinaryReader reader)
    {
        // Initializers run in the order written, so this order is the stored order and cannot be
        // rearranged alone.
        var mesh = new MeshData
        {
            Positions = Array<Vector3>(reader),
            Normals = Array<Vector3>(reader),
            Uvs = Array<Vector2>(reader),
            SecondUvs = Array<Vector2>(reader),
            Colours = Array<uint>(reader),
            Bones = Array<ushort>(reader),
            Weights = Array<Vector4>(reader),
            BindPoses = System.Array.ConvertAll(Array<System.Numerics.Matrix4x4>(reader),
                static pose => (Matrix4x4)pose),
            Parts = new int[reader.ReadByte()][],
        };
        // Up to 65535 positions the highest index is 65534 and two bytes are enough; from 65536
        // positions on, an index takes four.
        for (var i = 0; i < mesh.Parts.Length; i++)
            mesh.Parts[i] = mesh.Positions.Length <= ushort.MaxValue
                ? System.Array.ConvertAll(Array<ushort>(reader), static index => (int)index)
                : Array<int>(reader);
        return mesh;
    }

    public byte[] ToArray()
    {
        var output = new MemoryStream();
        using var writer = new BinaryWriter(output);
        Write<Vector3>(writer, Positions);
        Write<Vector3>(writer, Normals);
        Write<Vector2>(writer, Uvs);
        Write<Vector2>(writer, SecondUvs);
        Write<uint>(writer, Colours);
        Write<ushort>(writer, Bones);
        Write<Vector4>(writer, Weights);
        // Converted so that the stored layout is that of System.Numerics, not that of the engine's
        // own matrix.
        Write<System.Numerics.Matrix4x4>(writer,
            System.Array.ConvertAll(BindPoses, static pose => (System.Numerics.Matrix4x4)pose));
        // One byte holds the number of parts, so the format has room for 255.
        writer.Write((byte)Parts.Length);
        foreach (var part in Parts)
        {
            // Must be the same test as in Read, or the index lists are read with the wrong width.
            if (Positions.Length <= ushort.MaxValue)
                Write<ushort>(writer, System.Array.ConvertAll(part, static index => (ushort)index));
            else
                Write<int>(writer, part);
        }

        writer.Flush();
        return output.ToArray();
    }

    static void Write<T>(BinaryWriter writer, T[] values) where T : unmanaged
    {
        writer.Write(values.Length);
        writer.Write(MemoryMarshal.AsBytes(values.AsSpan()));
    }

    static T[] Array<T>(BinaryReader reader) where T : unmanaged
    {
        var count = reader.ReadInt32();
        var left = reader.BaseStream.Length - reader.BaseStream.Position;
        // Checked before the array is made, so a damaged count cannot demand huge memory. The
        // product is taken as long: 1,000,000,000 vectors of 12 bytes would overflow an int.
        if (count < 0 || (long)count * Marshal.SizeOf<T>() > left)
            throw new AssetFormatException("the mesh ends early");
        var values = new T[count];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }
}
