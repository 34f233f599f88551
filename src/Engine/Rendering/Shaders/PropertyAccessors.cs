/*
 * Writes and reads single property values on whatever exposes a PropertyValues store through
 * IPropertyHolder. An overload that takes a name turns it into an id with PropertyIds.Of and
 * passes on to the overload that takes the id, which does the work on target.Values. Setters wrap
 * the value for the store, and getters fall back on the store's Defaults when it has no entry
 * itself. Nothing is cached here, so the store alone decides whether a write counts as a change.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Single values, by name or by the number of the name.</summary>
public static class PropertyAccessors
{
    /// <summary>
    /// An unknown name gets an id at once, and null throws; code that sets the same property often
    /// saves the lookup by keeping the id.
    /// </summary>
    public static void SetFloat(this IPropertyHolder target, string name, float value) =>
        target.SetFloat(PropertyIds.Of(name), value);

    public static void SetFloat(this IPropertyHolder target, int id, float value) =>
        target.Values.Set(id, PropertyValue.Of(value));

    public static void SetInt(this IPropertyHolder target, string name, int value) =>
        target.SetInt(PropertyIds.Of(name), value);

    /// <summary>
    /// Keeps the whole number and its float form, so GetFloat on the same id answers 5 after SetInt
    /// with 5.
    /// </summary>
    public static void SetInt(this IPropertyHolder target, int id, int value) =>
        target.Values.Set(id, PropertyValue.Of(value));

    public static void SetColour(this IPropertyHolder target, string name, Colour value) =>
        target.SetColour(PropertyIds.Of(name), value);

    public static void SetColour(this IPropertyHolder target, int id, Colour value) =>
        target.Values.Set(id, PropertyValue.Of((Vector4)value));

    public static void SetVector(this IPropertyHolder target, string name, Vector4 value) =>
        target.SetVector(PropertyIds.Of(name), value);

    public static void SetVector(this IPropertyHolder target, int id, Vector4 value) =>
        target.Values.Set(id, PropertyValue.Of(value));

    public static void SetMatrix(this IPropertyHolder target, string name, Matrix4x4 value) =>
        target.SetMatrix(PropertyIds.Of(name), value);

    public static void SetMatrix(this IPropertyHolder target, int id, Matrix4x4 value) => target.Values.SetMatrix(id, value);

    public static void SetTexture(this IPropertyHolder target, string name, Texture? value) =>
        target.SetTexture(PropertyIds.Of(name), value);

    /// <summary>
    /// A null texture is still an entry: it hides the one in Defaults instead of letting it
    /// through.
    /// </summary>
    public static void SetTexture(this IPropertyHolder target, int id, Texture? value) =>
        target.Values.Set(id, PropertyValue.Of(value));

    public static float GetFloat(this IPropertyHolder target, string name) => target.GetFloat(PropertyIds.Of(name));

    public static float GetFloat(this IPropertyHolder target, int id) => target.Values.GetNumber(id);

    public static int GetInt(this IPropertyHolder target, string name) => target.GetInt(PropertyIds.Of(name));

    /// <summary>
    /// A property that was set as a float is converted through Maths.ToInt32.
    /// </summary>
    public static int GetInt(this IPropertyHolder target, int id) => target.Values.GetInteger(id);

    public static Colour GetColour(this IPropertyHolder target, string name) => target.GetColour(PropertyIds.Of(name));

    public static Colour GetColour(this IPropertyHolder target, int id) => target.Values.GetVector(id);

    public static Vector4 GetVector(this IPropertyHolder target, string name) => target.GetVector(PropertyIds.Of(name));

    public static Vector4 GetVector(this IPropertyHolder target, int id) => target.Values.GetVector(id);

    public static Matrix4x4 GetMatrix(this IPropertyHolder target, string name) => target.GetMatrix(PropertyIds.Of(name));

    /// <summary>
    /// Identity, not zeros, when neither the store nor its Defaults hold a matrix.
    /// </summary>
    public static Matrix4x4 GetMatrix(this IPropertyHolder target, int id) => target.Values.GetMatrix(id);

    public static Texture? GetTexture(this IPropertyHolder target, string name) => target.GetTexture(PropertyIds.Of(name));

    public static Texture? GetTexture(this IPropertyHolder target, int id) => target.Values.GetTexture(id);
}
