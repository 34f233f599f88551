namespace Kelmo.Lua;

/// <summary>The value types that are Lua tables; the number stands at index 1 of their class.</summary>
enum LuaValueKind
{
    None,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Colour,
    Ray,
    Bounds,
    Plane,
    RayHit,
    Touch,
    LayerMask,
}
