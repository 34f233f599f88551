/*
 * Sets and reads the values that shaders share, in the one PropertyValues store of the current
 * runtime's rendering. Overloads with a name look up its id and pass on to those with an id, which
 * call the store. Single values are wrapped in a PropertyValue, while lists and arrays are handed
 * over as spans that the store copies. An id holds one value at a time, so setting it as another
 * kind replaces what was there, and a getter of an unfitting kind answers with its fallback rather
 * than an error.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Values for every shader that reads a name without listing it.</summary>
public sealed partial class Shader
{
    /// <summary>
    /// Looked up on each call, so a value goes to the runtime that is current at that moment.
    /// </summary>
    static PropertyValues Globals => Runtime.Current.Rendering.Globals;

    public static void SetGlobalFloat(string name, float value) => SetGlobalFloat(PropertyIds.Of(name), value);

    /// <summary>
    /// Setting the value it already has leaves the store's Version as it was, so readers that go by
    /// Version see no change.
    /// </summary>
    public static void SetGlobalFloat(int id, float value) => Globals.Set(id, PropertyValue.Of(value));

    public static void SetGlobalInt(string name, int value) => SetGlobalInt(PropertyIds.Of(name), value);

    public static void SetGlobalInt(int id, int value) => Globals.Set(id, PropertyValue.Of(value));

    public static void SetGlobalVector(string name, Vector4 value) => SetGlobalVector(PropertyIds.Of(name), value);

    public static void SetGlobalVector(int id, Vector4 value) => Globals.Set(id, PropertyValue.Of(value));

    public static void SetGlobalColour(string name, Colour value) => SetGlobalColour(PropertyIds.Of(name), value);

    /// <summary>
    /// Stored as a plain vector, so colour and vector setters on one id overwrite each other, and
    /// either getter reads the result.
    /// </summary>
    public static void SetGlobalColour(int id, Colour value) => Globals.Set(id, PropertyValue.Of((Vector4)value));

    public static void SetGlobalMatrix(string name, Matrix4x4 value) => SetGlobalMatrix(PropertyIds.Of(name), value);

    /// <summary>
    /// Becomes an array of one: if five matrices were set under this id before, GetGlobalMatrices
    /// now returns just this one.
    /// </summary>
    public static void SetGlobalMatrix(int id, Matrix4x4 value) => Globals.SetMatrix(id, value);

    public static void SetGlobalTexture(string name, Texture? value) => SetGlobalTexture(PropertyIds.Of(name), value);

    /// <summary>
    /// Null does not remove the entry; it stays in the store with no texture.
    /// </summary>
    public static void SetGlobalTexture(int id, Texture? value) => Globals.Set(id, PropertyValue.Of(value));

    public static void SetGlobalBuffer(string name, GpuBuffer? value) => SetGlobalBuffer(PropertyIds.Of(name), value);

    /// <summary>
    /// Carries PropertyKind.None, so only its reference tells a buffer from an empty value.
    /// </summary>
    public static void SetGlobalBuffer(int id, GpuBuffer? value) => Globals.Set(id, PropertyValue.Of(value));

    public static void SetGlobalFloats(string name, List<float> values) => SetGlobalFloats(PropertyIds.Of(name), values);

    /// <summary>
    /// The span looks straight into the list, which must not change during the call; SetArray
    /// copies before it returns. A null list counts as empty and stores an array of length zero.
    /// </summary>
    public static void SetGlobalFloats(int id, List<float> values) =>
        Globals.SetArray<float>(id, CollectionsMarshal.AsSpan(values), PropertyKind.Numbers);

    public static void SetGlobalFloats(string name, float[] values) => SetGlobalFloats(PropertyIds.Of(name), values);

    public static void SetGlobalFloats(int id, float[] values) =>
        Globals.SetArray<float>(id, values.AsSpan(), PropertyKind.Numbers);

    public static void SetGlobalVectors(string name, List<Vector4> values) => SetGlobalVectors(PropertyIds.Of(name), values);

    public static void SetGlobalVectors(int id, List<Vector4> values) =>
        Globals.SetArray<Vector4>(id, CollectionsMarshal.AsSpan(values), PropertyKind.Vectors);

    public static void SetGlobalVectors(string name, Vector4[] values) => SetGlobalVectors(PropertyIds.Of(name), values);

    public static void SetGlobalVectors(int id, Vector4[] values) =>
        Globals.SetArray<Vector4>(id, values.AsSpan(), PropertyKind.Vectors);

    public static void SetGlobalMatrices(string name, List<Matrix4x4> values) => SetGlobalMatrices(PropertyIds.Of(name), values);

    /// <summary>
    /// The cast reads the list's memory as the stored type without converting elements, so both
    /// matrix types need the same layout.
    /// </summary>
    public static void SetGlobalMatrices(int id, List<Matrix4x4> values) =>
        Globals.SetArray<Matrix>(id, MemoryMarshal.Cast<Matrix4x4, Matrix>(CollectionsMarshal.AsSpan(values)),
            PropertyKind.Matrices);

    public static void SetGlobalMatrices(string name, Matrix4x4[] values) => SetGlobalMatrices(PropertyIds.Of(name), values);

    public static void SetGlobalMatrices(int id, Matrix4x4[] values) =>
        Globals.SetArray<Matrix>(id, MemoryMarshal.Cast<Matrix4x4, Matrix>(values.AsSpan()), PropertyKind.Matrices);

    public static float GetGlobalFloat(string name) => GetGlobalFloat(PropertyIds.Of(name));

    /// <summary>
    /// Answers 0 for an id that holds an array, whose numbers lie in Reference and not in Vector.
    /// </summary>
    public static float GetGlobalFloat(int id) => Globals.GetNumber(id);

    public static int GetGlobalInt(string name) => GetGlobalInt(PropertyIds.Of(name));

    public static int GetGlobalInt(int id) => Globals.GetInteger(id);

    public static Vector4 GetGlobalVector(string name) => GetGlobalVector(PropertyIds.Of(name));

    public static Vector4 GetGlobalVector(int id) => Globals.GetVector(id);

    public static Colour GetGlobalColour(string name) => GetGlobalColour(PropertyIds.Of(name));

    public static Colour GetGlobalColour(int id) => Globals.GetVector(id);

    public static Matrix4x4 GetGlobalMatrix(string name) => GetGlobalMatrix(PropertyIds.Of(name));

    /// <summary>
    /// The first one if several were set under this id, and identity if there is none.
    /// </summary>
    public static Matrix4x4 GetGlobalMatrix(int id) => Globals.GetMatrix(id);

    public static Texture? GetGlobalTexture(string name) => GetGlobalTexture(PropertyIds.Of(name));

    public static Texture? GetGlobalTexture(int id) => Globals.GetTexture(id);

    public static float[] GetGlobalFloats(string name) => GetGlobalFloats(PropertyIds.Of(name));

    /// <summary>
    /// Empty after SetGlobalFloat on the same id, because a single number is not kept as an array.
    /// </summary>
    public static float[] GetGlobalFloats(int id) => Globals.GetArray<float, float>(id);

    public static void GetGlobalFloats(string name, List<float> into) => GetGlobalFloats(PropertyIds.Of(name), into);

    public static void GetGlobalFloats(int id, List<float> into) => Globals.GetArray<float, float>(id, into);

    public static Vector4[] GetGlobalVectors(string name) => GetGlobalVectors(PropertyIds.Of(name));

    public static Vector4[] GetGlobalVectors(int id) => Globals.GetArray<Vector4, Vector4>(id);

    public static void GetGlobalVectors(string name, List<Vector4> into) => GetGlobalVectors(PropertyIds.Of(name), into);

    /// <summary>
    /// The list loses its old content even when no array is found.
    /// </summary>
    public static void GetGlobalVectors(int id, List<Vector4> into) => Globals.GetArray<Vector4, Vector4>(id, into);

    public static Matrix4x4[] GetGlobalMatrices(string name) => GetGlobalMatrices(PropertyIds.Of(name));

    /// <summary>
    /// Casts the stored type back to the public one. Changes to the result do not reach the store;
    /// pass it to SetGlobalMatrices for that.
    /// </summary>
    public static Matrix4x4[] GetGlobalMatrices(int id) => Globals.GetArray<Matrix, Matrix4x4>(id);

    public static void GetGlobalMatrices(string name, List<Matrix4x4> into) => GetGlobalMatrices(PropertyIds.Of(name), into);

    public static void GetGlobalMatrices(int id, List<Matrix4x4> into) => Globals.GetArray<Matrix, Matrix4x4>(id, into);
}
