/*
 * Builds a small glTF model in memory and carries it through the packer into an engine object, as
 * common ground for the tests that derive from it. A test adds meshes, nodes and clips to the
 * shared model; Load then writes the bytes from Saved into a temporary folder, builds bundles from
 * them and opens these. What the library would not write goes in through a text edit, which Saved
 * applies to the JSON just before the bytes leave.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Kelmo.Engine;
using SharpGLTF.Schema2;

namespace Kelmo.Packer.Tests;

/// <summary>Tests that make a model file and pack it.</summary>
[Collection("Runtime")]
public abstract class ModelFileTests : IDisposable
{
    private protected readonly string folder = Directory.CreateTempSubdirectory("model").FullName;
    private protected ModelRoot file = ModelRoot.CreateModel();

    /// <summary>Puts into the file what its maker would not write.</summary>
    private protected Func<string, string> edit = static json => json;

    public void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        Runtime.Reset();
        GC.SuppressFinalize(this);
    }

    private protected byte[] Saved()
    {
        file.MergeBuffers();
        var bytes = file.WriteGLB().ToArray();

        // A header of three numbers, then the text behind its length and kind.
        var end = 20 + BitConverter.ToInt32(bytes, 12);
        var text = Encoding.UTF8.GetBytes(edit(Encoding.UTF8.GetString(bytes[20..end])));
        // The next chunk must begin at a multiple of four, and JSON may be filled up with spaces:
        // 5 bytes get -5 & 3 = 3 more and make 8.
        text = [.. text, .. Enumerable.Repeat((byte)' ', -text.Length & 3)];
        // The edit may change the length of the text, so the length of the whole and that of the
        // text are written anew; the rest keeps its bytes.
        return
        [
            .. bytes[..8], .. BitConverter.GetBytes(20 + text.Length + bytes.Length - end), .. BitConverter.GetBytes(text.Length),
            .. bytes[16..20], .. text, .. bytes[end..],
        ];
    }

    /// <param name="points">Three corners a triangle; one triangle without them.</param>
    private protected MeshPrimitive AddPart(SharpGLTF.Schema2.Mesh mesh, params Vector3[] points)
    {
        var part = mesh.CreatePrimitive();
        // Parts share the first material of the file, so a model that has none gets a single one,
        // "plain", whose JSON an edit can look for.
        part.Material = file.LogicalMaterials.FirstOrDefault() ?? file.CreateMaterial("plain");
        part.SetVertexAccessor("POSITION", Channel(DimensionType.VEC3,
            points.Length > 0 ? points : [default, Vector3.UnitX, Vector3.UnitY]));
        return part;
    }

    private protected Accessor Channel<T>(DimensionType dimension, params T[] values) where T : unmanaged
    {
        var accessor = file.CreateAccessor(null);
        var bytes = MemoryMarshal.AsBytes(values.AsSpan()).ToArray();
        accessor.SetVertexData(file.UseBufferView(bytes, 0, null, 0, BufferMode.ARRAY_BUFFER), 0, values.Length,
            new SharpGLTF.Memory.AttributeFormat(dimension));
        return accessor;
    }

    /// <summary>The template that games get; its clips are there, too.</summary>
    private protected SceneObject Load(string name)
    {
        Directory.CreateDirectory(Path.Combine(folder, "model"));
        File.WriteAllBytes(Path.Combine(folder, name + ".glb"), Saved());
        var sources = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder);
        // Clips go into a bundle of their own, which is opened before that of the model.
        if (file.LogicalAnimations.Count > 0)
            Bundle.Open(new BundleBuilder(name + BundlePlan.ModelClips, new SourceReader(sources)).BuildClips(name + ".glb"));
        return Bundle.Open(new BundleBuilder(name, new SourceReader(sources)).Build([name + ".glb"]))!
            .Load<SceneObject>(Path.GetFileName(name))!;
    }
}
