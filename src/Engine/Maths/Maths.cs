using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Angles in degrees; left-handed space with y up and z forward; clip space with depth -1 to 1.</summary>
public static class Maths
{
    public const float DegreesToRadians = MathF.PI / 180;
    public const float RadiansToDegrees = 180 / MathF.PI;

    const double StraightUpLimit = 1e-6;

    /// <summary>Turns about z, then x, then y, all fixed axes.</summary>
    public static Quaternion FromEuler(Vector3 degrees)
    {
        var radians = degrees * DegreesToRadians;
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    /// <summary>Each angle from 0 up to, not including, 360.</summary>
    public static Vector3 ToEuler(Quaternion rotation)
    {
        double x = rotation.X, y = rotation.Y, z = rotation.Z, w = rotation.W;
        var forwardX = 2 * (x * z + w * y);
        var forwardY = 2 * (y * z - w * x);
        var forwardZ = w * w - x * x - y * y + z * z;
        var level = Math.Sqrt(forwardX * forwardX + forwardZ * forwardZ);

        // Looking straight up or down, turning about y and z is the same motion: all of it counts as y.
        if (level <= StraightUpLimit * Math.Abs(forwardY))
        {
            var yaw = Math.Atan2(2 * (w * y - x * z), w * w + x * x - y * y - z * z);
            return new Vector3(forwardY < 0 ? 90 : forwardY > 0 ? 270 : 0, Degrees(yaw), 0);
        }

        var roll = Math.Atan2(2 * (x * y + w * z), w * w - x * x + y * y - z * z);
        return new Vector3(Degrees(Math.Atan2(-forwardY, level)), Degrees(Math.Atan2(forwardX, forwardZ)), Degrees(roll));
    }

    /// <summary>Identity when <paramref name="forward"/> is zero.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        var z = SafeNormalize(forward);
        if (z == Vector3.Zero)
            return Quaternion.Identity;
        var x = SafeNormalize(Vector3.Cross(up, z));
        if (x == Vector3.Zero)
            x = SafeNormalize(new Vector3(z.Z, 0, -z.X));
        if (x == Vector3.Zero)
            x = Vector3.UnitX;
        var y = Vector3.Cross(z, x);
        return FromAxes(x, y, z);
    }

    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.UnitY);

    public static Matrix Perspective(float fieldOfView, float aspect, float near, float far)
    {
        var scale = 1 / MathF.Tan(fieldOfView * DegreesToRadians / 2);
        return new Matrix
        {
            M11 = scale / aspect,
            M22 = scale,
            M33 = -(far + near) / (far - near),
            M34 = -1,
            M43 = -2 * far * near / (far - near),
        };
    }

    public static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far) => new()
    {
        M11 = 2 / (right - left),
        M22 = 2 / (top - bottom),
        M33 = -2 / (far - near),
        M41 = -(right + left) / (right - left),
        M42 = -(top + bottom) / (top - bottom),
        M43 = -(far + near) / (far - near),
        M44 = 1,
    };

    /// <summary>World to camera space, in which the camera looks along -z.</summary>
    public static Matrix ViewOf(Vector3 position, Quaternion rotation)
    {
        var view = Matrix.CreateFromQuaternion(Quaternion.Conjugate(rotation));
        view.M13 = -view.M13;
        view.M23 = -view.M23;
        view.M33 = -view.M33;
        view.Translation = -Vector3.TransformNormal(position, view);
        return view;
    }

    /// <summary>A matrix without an inverse, for instance one with a scale of 0, gives zeros.</summary>
    public static Matrix Invert(in Matrix matrix) => Matrix.Invert(matrix, out var inverse) ? inverse : default;

    /// <summary>Lengths of the three axes; a mirrored matrix gives a negative x.</summary>
    public static Vector3 LossyScale(in Matrix matrix)
    {
        var x = new Vector3(matrix.M11, matrix.M12, matrix.M13);
        var y = new Vector3(matrix.M21, matrix.M22, matrix.M23);
        var z = new Vector3(matrix.M31, matrix.M32, matrix.M33);
        var isMirrored = Vector3.Dot(Vector3.Cross(x, y), z) < 0;
        return new Vector3(isMirrored ? -x.Length() : x.Length(), y.Length(), z.Length());
    }

    /// <summary>Scale along the axes of <paramref name="rotation"/>, with signs; what shear adds is dropped.</summary>
    public static Vector3 LossyScale(in Matrix matrix, Quaternion rotation)
    {
        var axes = Matrix.CreateFromQuaternion(rotation);
        return new Vector3(
            matrix.M11 * axes.M11 + matrix.M12 * axes.M12 + matrix.M13 * axes.M13,
            matrix.M21 * axes.M21 + matrix.M22 * axes.M22 + matrix.M23 * axes.M23,
            matrix.M31 * axes.M31 + matrix.M32 * axes.M32 + matrix.M33 * axes.M33);
    }

    /// <summary>Zero stays zero.</summary>
    public static Vector3 SafeNormalize(Vector3 vector)
    {
        var length = vector.Length();
        return length is > 1e-20f and < float.PositiveInfinity ? vector / length : Vector3.Zero;
    }

    /// <summary>A quaternion without direction becomes the identity.</summary>
    public static Quaternion SafeNormalize(Quaternion rotation)
    {
        var length = rotation.Length();
        return length is > 1e-20f and < float.PositiveInfinity ? Quaternion.Multiply(rotation, 1 / length) : Quaternion.Identity;
    }

    internal static float Finite(float value) => float.IsFinite(value)
        ? value
        : throw new ArgumentException($"{value} is no number to compute with");

    internal static Vector3 Finite(Vector3 value) => float.IsFinite(value.X) && float.IsFinite(value.Y) && float.IsFinite(value.Z)
        ? value
        : throw new ArgumentException($"{value} is no place or motion in this world");

    /// <summary>A standard format with more than 99 decimals would build a text of any length.</summary>
    internal static string NumberFormat(string? wanted, string usual)
    {
        if (string.IsNullOrEmpty(wanted))
            return usual;
        var isStandard = char.IsAsciiLetter(wanted[0]) && wanted.AsSpan(1).IndexOfAnyExceptInRange('0', '9') < 0;
        return isStandard && wanted.Length > 3 ? throw new FormatException($"{wanted} asks for too many decimals") : wanted;
    }

    /// <summary>Toward zero, held inside the range; NaN gives 0 and positive infinity the smallest integer.</summary>
    public static int ToInt32(double value) => double.IsPositiveInfinity(value) ? int.MinValue : (int)value;

    /// <summary>Negative numbers keep their 32 bits: -1 sets them all.</summary>
    public static uint ToUInt32(double value) => value < 0 ? (uint)ToInt32(value) : (uint)value;

    public static short ToInt16(double value) => (short)ToInt32(value);

    public static ushort ToUInt16(double value) =>
        double.IsPositiveInfinity(value) ? ushort.MaxValue : (ushort)ToInt32(value);

    public static sbyte ToSByte(double value) => (sbyte)ToInt32(value);

    public static byte ToByte(double value) => double.IsPositiveInfinity(value) ? byte.MaxValue : (byte)ToInt32(value);

    internal static Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) =>
        Quaternion.CreateFromRotationMatrix(new Matrix(
            right.X, right.Y, right.Z, 0,
            up.X, up.Y, up.Z, 0,
            forward.X, forward.Y, forward.Z, 0,
            0, 0, 0, 1));

    static float Degrees(double radians)
    {
        var degrees = radians * (180 / Math.PI);
        if (degrees < 0)
            degrees += 360;
        var single = (float)degrees;
        return single >= 360 ? 0 : single + 0f;
    }
}
