using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>A whole vertex of a graphic, for effects that copy them. It lies in memory as the renderer's own.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
public struct UiVertex
{
    public Vector3 Position;
    public Colour32 Colour;
    public Vector4 Uv0;
    public Vector4 Uv1;
    public Vector4 Uv2;
    public Vector4 Uv3;
}
