using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>The one vertex format of everything that is filled anew at run time: canvases, text, particles, lines, trails.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct StreamVertex
{
    public Vector3 Position;
    public Colour32 Colour;
    public Vector4 Uv0;
    public Vector4 Uv1;
    public Vector4 Uv2;
    public Vector4 Uv3;
}
