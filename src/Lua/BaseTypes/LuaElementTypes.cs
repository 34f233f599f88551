using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Lua;

/// <summary>Types without a class for scripts, which make arrays and lists of them all the same.</summary>
static class LuaElementTypes
{
    static readonly Dictionary<string, Type> Known = new Type[]
    {
        typeof(int), typeof(float), typeof(string), typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion),
        typeof(Colour), typeof(RayHit), typeof(ProbeBlend), typeof(ClipWeight), typeof(Sprite),
    }.ToDictionary(type => type.Name);

    /// <summary>Nil for an unknown name.</summary>
    internal static int Of(nint L)
    {
        LuaStackOps.CheckArgCount(L, 1);
        LuaStackOps.PushSealed(L, Known.GetValueOrDefault(LuaStackOps.CheckString(L, 1) ?? ""));
        return 1;
    }
}
