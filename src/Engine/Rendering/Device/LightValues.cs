using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>The block "_LightBlock" of the shaders that lamps or shadows fall on, in the same order.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct LightValues
{
    /// <summary>Every device takes blocks of 16 KB, which have room for so many.</summary>
    public const int MostLamps = 256;

    /// <summary>Columns of a picture, and as many rows.</summary>
    public const int Columns = 16;

    [InlineArray(MostLamps)]
    public struct LampValues
    {
        Lamp first;
    }

    [InlineArray(2 * Columns * MostLamps / 32)]
    public struct ReachValues
    {
        uint first;
    }

    public struct Lamp
    {
        /// <summary>w is 1 through the square of its range.</summary>
        public Vector4 Place;

        public Vector4 Colour;

        /// <summary>Where a spot shines, and the cosine at the edge of its cone. Nowhere and -1 for a lamp that shines around.</summary>
        public Vector4 Cone;
    }

    /// <summary>See <see cref="PixelToEyeOf"/>.</summary>
    public Matrix PixelToWorld;

    /// <summary>To metres from the middle of <see cref="SunShadows"/>, as the sun sees it.</summary>
    public Matrix PixelToSun;

    /// <summary>Middle of the fine half, and how dark shadows are.</summary>
    public Vector4 Shadow;

    /// <summary>Lower left corner, and columns and rows a pixel.</summary>
    public Vector4 Picture;

    public int LampCount;
    readonly Vector3 unused;

    public LampValues Lamps;

    /// <summary>A bit for each lamp that shines into a column, for all columns and then all rows.</summary>
    public ReachValues Reach;

    /// <summary>Notes where in the picture each lamp shines.</summary>
    public void FindReach(in CameraValues camera, PixelArea viewport)
    {
        Picture = new Vector4(viewport.X, viewport.Y, (float)Columns / viewport.Width, (float)Columns / viewport.Height);
        for (var i = 0; i < Columns; i++)
        {
            var middle = 2 * i + 1 - Columns;
            FindReach(i, camera, Matrix.CreateScale(Columns, 1, 1) * Matrix.CreateTranslation(-middle, 0, 0));
            FindReach(Columns + i, camera, Matrix.CreateScale(1, Columns, 1) * Matrix.CreateTranslation(0, -middle, 0));
        }
    }

    /// <summary>
    /// From a pixel's x, y and depth to its place, counted from the camera. The depth is the distance along the view, which
    /// stays exact far away; without perspective it is that of the picture. With perspective x and y are multiplied by it.
    /// </summary>
    public static Matrix PixelToEyeOf(in CameraValues camera, PixelArea viewport)
    {
        var hasPerspective = camera.Projection.M34 != 0;
        var (halfWidth, halfHeight) = (viewport.Width * 0.5f, viewport.Height * 0.5f);
        var toPixel = new Matrix(
            halfWidth, 0, 0, 0,
            0, halfHeight, 0, 0,
            0, 0, hasPerspective ? 0 : 0.5f, 0,
            viewport.X + halfWidth, viewport.Y + halfHeight, hasPerspective ? 1 : 0.5f, 1);
        var position = new Vector3(camera.Position.X, camera.Position.Y, camera.Position.Z);
        var seen = Matrix.CreateTranslation(position) * camera.View * camera.Projection * toPixel;
        (seen.M14, seen.M24, seen.M34, seen.M44) = (0, 0, 0, 1);
        return Maths.Invert(seen);
    }

    /// <param name="part">Number of a column, or of a row behind all columns.</param>
    /// <param name="toPart">From the whole picture to this part of it.</param>
    void FindReach(int part, in CameraValues camera, in Matrix toPart)
    {
        var seen = new Frustum(camera.ViewProjection * toPart);
        for (var lamp = 0; lamp < LampCount; lamp++)
        {
            var place = Lamps[lamp].Place;
            var depth = seen.Depth(new Vector3(place.X, place.Y, place.Z));
            if (depth > 0 || depth * depth * place.W < 1)
                Reach[(part * MostLamps + lamp) / 32] |= 1u << lamp;
        }
    }
}
