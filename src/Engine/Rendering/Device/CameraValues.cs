using System.Numerics;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>The block "Camera" of every shader, in the same order.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct CameraValues
{
    public Matrix View;
    public Matrix Projection;
    public Matrix ViewProjection;

    /// <summary>Place of the camera; w is 1 when it draws without perspective.</summary>
    public Vector4 Position;

    /// <summary>Distances of the near and far plane, and 1 through each.</summary>
    public Vector4 Planes;

    /// <summary>Width and height in pixels, and 1 through each.</summary>
    public Vector4 Size;

    /// <summary>Game time, real time, frame time in seconds; frame number.</summary>
    public Vector4 Time;

    /// <summary>Toward the sun.</summary>
    public Vector4 SunDirection;
    public Vector4 SunColour;
    public Vector4 AmbientSky;
    public Vector4 AmbientEquator;
    public Vector4 AmbientGround;
    public Vector4 FogColour;

    /// <summary>Mode, density, start, end.</summary>
    public Vector4 Fog;
}
