using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>Vectors, rotations and colours on their short way to scripts: four numbers, however many they have.</summary>
public static class LuaVector
{
    public static Vector4 None { get; } = new(float.NaN);

    public static Vector4 Of(Vector2 value) => value.AsVector4();

    public static Vector4 Of(Vector3 value) => value.AsVector4();

    public static Vector4 Of(Vector4 value) => value;

    public static Vector4 Of(Quaternion value) => value.AsVector4();

    public static Vector4 Of(Colour value) => Unsafe.BitCast<Colour, Vector4>(value);
}
