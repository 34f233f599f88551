/*
 * Gives materials typed access to arrays, buffers and texture placement, all kept in the
 * material's Values. Overloads that take a name look up its id through PropertyIds and pass it to
 * the overload that takes the id, which does the work. Arrays are stored in few forms: colours go
 * in as vectors and engine matrices as those of System.Numerics, and the getters turn them back.
 * Scale and offset of a texture share one vector under an id derived from the texture's.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

public partial class Material
{
    /// <summary>
    /// Code that sets a value often can look up the id once and call the other overload, which
    /// saves the lookup by name.
    /// </summary>
    public void SetBuffer(string name, GpuBuffer? value) => SetBuffer(PropertyIds.Of(name), value);

    public void SetBuffer(int id, GpuBuffer? value) => Values.Set(id, PropertyValue.Of(value));

    public void SetFloats(string name, List<float> values) => SetFloats(PropertyIds.Of(name), values);

    /// <summary>
    /// The span looks straight into the list's storage, so the list must not change size during the
    /// call. A null list gives an empty span.
    /// </summary>
    public void SetFloats(int id, List<float> values) =>
        Values.SetArray<float>(id, CollectionsMarshal.AsSpan(values), PropertyKind.Numbers);

    public void SetFloats(string name, float[] values) => SetFloats(PropertyIds.Of(name), values);

    public void SetFloats(int id, float[] values) =>
        Values.SetArray<float>(id, values.AsSpan(), PropertyKind.Numbers);

    public void SetColours(string name, List<Colour> values) => SetColours(PropertyIds.Of(name), values);

    /// <summary>
    /// The cast reinterprets memory without converting, so Colour must stay laid out as four floats
    /// like Vector4. Colours are stored with the same kind as vectors.
    /// </summary>
    public void SetColours(int id, List<Colour> values) =>
        Values.SetArray<Vector4>(id, MemoryMarshal.Cast<Colour, Vector4>(CollectionsMarshal.AsSpan(values)),
            PropertyKind.Vectors);

    public void SetColours(string name, Colour[] values) => SetColours(PropertyIds.Of(name), values);

    public void SetColours(int id, Colour[] values) =>
        Values.SetArray<Vector4>(id, MemoryMarshal.Cast<Colour, Vector4>(values.AsSpan()), PropertyKind.Vectors);

    public void SetVectors(string name, List<Vector4> values) => SetVectors(PropertyIds.Of(name), values);

    public void SetVectors(int id, List<Vector4> values) =>
        Values.SetArray<Vector4>(id, CollectionsMarshal.AsSpan(values), PropertyKind.Vectors);

    public void SetVectors(string name, Vector4[] values) => SetVectors(PropertyIds.Of(name), values);

    public void SetVectors(int id, Vector4[] values) =>
        Values.SetArray<Vector4>(id, values.AsSpan(), PropertyKind.Vectors);

    public void SetMatrices(string name, List<Matrix4x4> values) => SetMatrices(PropertyIds.Of(name), values);

    /// <summary>
    /// Relies on both matrix types having the same 16 floats in the same order; the cast neither
    /// transposes nor converts. Changing the fields of the engine's Matrix4x4 would break it
    /// silently.
    /// </summary>
    public void SetMatrices(int id, List<Matrix4x4> values) =>
        Values.SetArray<Matrix>(id, MemoryMarshal.Cast<Matrix4x4, Matrix>(CollectionsMarshal.AsSpan(values)),
            PropertyKind.Matrices);

    public void SetMatrices(string name, Matrix4x4[] values) => SetMatrices(PropertyIds.Of(name), values);

    public void SetMatrices(int id, Matrix4x4[] values) =>
        Values.SetArray<Matrix>(id, MemoryMarshal.Cast<Matrix4x4, Matrix>(values.AsSpan()), PropertyKind.Matrices);

    public float[] GetFloats(string name) => GetFloats(PropertyIds.Of(name));

    /// <summary>
    /// The first type argument is the form in which the array is stored, the second the one handed
    /// out; for floats they are the same.
    /// </summary>
    public float[] GetFloats(int id) => Values.GetArray<float, float>(id);

    public void GetFloats(string name, List<float> into) => GetFloats(PropertyIds.Of(name), into);

    public void GetFloats(int id, List<float> into) => Values.GetArray<float, float>(id, into);

    public Colour[] GetColours(string name) => GetColours(PropertyIds.Of(name));

    /// <summary>
    /// Read as stored vectors and handed out as colours, the reverse of SetColours.
    /// </summary>
    public Colour[] GetColours(int id) => Values.GetArray<Vector4, Colour>(id);

    public void GetColours(string name, List<Colour> into) => GetColours(PropertyIds.Of(name), into);

    public void GetColours(int id, List<Colour> into) => Values.GetArray<Vector4, Colour>(id, into);

    public Vector4[] GetVectors(string name) => GetVectors(PropertyIds.Of(name));

    public Vector4[] GetVectors(int id) => Values.GetArray<Vector4, Vector4>(id);

    public void GetVectors(string name, List<Vector4> into) => GetVectors(PropertyIds.Of(name), into);

    public void GetVectors(int id, List<Vector4> into) => Values.GetArray<Vector4, Vector4>(id, into);

    public Matrix4x4[] GetMatrices(string name) => GetMatrices(PropertyIds.Of(name));

    /// <summary>
    /// Asks for the stored System.Numerics form and gives back the engine's type, matching
    /// SetMatrices.
    /// </summary>
    public Matrix4x4[] GetMatrices(int id) => Values.GetArray<Matrix, Matrix4x4>(id);

    public void GetMatrices(string name, List<Matrix4x4> into) => GetMatrices(PropertyIds.Of(name), into);

    public void GetMatrices(int id, List<Matrix4x4> into) => Values.GetArray<Matrix, Matrix4x4>(id, into);

    public void SetTextureOffset(string name, Vector2 value) => SetTextureOffset(PropertyIds.Of(name), value);

    /// <summary>
    /// Reads the present scale and writes it back with the new offset, as both lie in one vector.
    /// With scale (2, 2), an offset of (0.5, 0) stores (2, 2, 0.5, 0).
    /// </summary>
    public void SetTextureOffset(int id, Vector2 value) => SetScaleOffset(id, GetTextureScale(id), value);

    public void SetTextureScale(string name, Vector2 value) => SetTextureScale(PropertyIds.Of(name), value);

    /// <summary>
    /// The reverse case: the offset is read and kept.
    /// </summary>
    public void SetTextureScale(int id, Vector2 value) => SetScaleOffset(id, value, GetTextureOffset(id));

    public Vector2 GetTextureOffset(string name) => GetTextureOffset(PropertyIds.Of(name));

    /// <summary>
    /// The offset lies in Z and W, the scale in X and Y.
    /// </summary>
    public Vector2 GetTextureOffset(int id) => new(ScaleOffset(id).Z, ScaleOffset(id).W);

    public Vector2 GetTextureScale(string name) => GetTextureScale(PropertyIds.Of(name));

    public Vector2 GetTextureScale(int id) => new(ScaleOffset(id).X, ScaleOffset(id).Y);

    /// <summary>
    /// Takes the texture's own id, not the derived one. When nothing was set it yields scale 1 and
    /// offset 0, so setting one half first leaves the other neutral.
    /// </summary>
    Vector4 ScaleOffset(int texture)
    {
        var id = PropertyIds.ScaleOffsetOf(texture);
        return Values.Has(id) ? Values.GetVector(id) : new Vector4(1, 1, 0, 0);
    }

    /// <summary>
    /// The packing order must match the two getters above: scale first, then offset.
    /// </summary>
    void SetScaleOffset(int texture, Vector2 scale, Vector2 offset) =>
        Values.Set(PropertyIds.ScaleOffsetOf(texture), PropertyValue.Of(new Vector4(scale, offset.X, offset.Y)));
}
