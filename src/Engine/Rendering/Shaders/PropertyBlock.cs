using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Values of one renderer that win over those of its materials, which other renderers share.</summary>
public sealed class PropertyBlock
{
    internal PropertyValues Values { get; } = new();

    public bool IsEmpty => Values.Ids.IsEmpty;

    public void Clear() => Values.Clear();

    public bool HasProperty(int id) => Values.Has(id);

    public void SetFloat(string name, float value) => SetFloat(PropertyIds.Of(name), value);

    public void SetFloat(int id, float value) => Values.Set(id, PropertyValue.Of(value));

    public void SetInt(string name, int value) => SetInt(PropertyIds.Of(name), value);

    public void SetInt(int id, int value) => Values.Set(id, PropertyValue.Of(value));

    public void SetColour(string name, Colour value) => SetColour(PropertyIds.Of(name), value);

    public void SetColour(int id, Colour value) => Values.Set(id, PropertyValue.Of((Vector4)value));

    public void SetVector(string name, Vector4 value) => SetVector(PropertyIds.Of(name), value);

    public void SetVector(int id, Vector4 value) => Values.Set(id, PropertyValue.Of(value));

    public void SetMatrix(string name, Matrix4x4 value) => SetMatrix(PropertyIds.Of(name), value);

    public void SetMatrix(int id, Matrix4x4 value) => Values.SetMatrix(id, value);

    public void SetTexture(string name, Texture? value) => SetTexture(PropertyIds.Of(name), value);

    public void SetTexture(int id, Texture? value) => Values.Set(id, PropertyValue.Of(value));

    public float GetFloat(string name) => GetFloat(PropertyIds.Of(name));

    public float GetFloat(int id) => Values.GetNumber(id);

    public int GetInt(string name) => GetInt(PropertyIds.Of(name));

    public int GetInt(int id) => Values.GetInteger(id);

    public Colour GetColour(string name) => GetColour(PropertyIds.Of(name));

    public Colour GetColour(int id) => Values.GetVector(id);

    public Vector4 GetVector(string name) => GetVector(PropertyIds.Of(name));

    public Vector4 GetVector(int id) => Values.GetVector(id);

    public Matrix4x4 GetMatrix(string name) => GetMatrix(PropertyIds.Of(name));

    public Matrix4x4 GetMatrix(int id) => Values.GetMatrix(id);

    public Texture? GetTexture(string name) => GetTexture(PropertyIds.Of(name));

    public Texture? GetTexture(int id) => Values.GetTexture(id);
}
