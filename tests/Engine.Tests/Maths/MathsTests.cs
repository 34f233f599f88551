/*
 * Fixes the conventions of the Maths helpers: degrees for angles, Z as forward, Y as up, and clip
 * depth from -1 to 1. Known directions and corner points are compared by value, while long runs of
 * random rotations look for rounding errors near the limits. The random generators have fixed
 * seeds, so a failure comes back with the same input. The number conversions are a table of edge
 * cases, read by one test for all the integer types.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine.Tests;

public class MathsTests
{
    /// <summary>
    /// In the last case the pitch of -90 turns forward straight up, where neither yaw nor roll can
    /// move it.
    /// </summary>
    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]
    [InlineData(90, 0, 0, 0, -1, 0)]
    [InlineData(0, 180, 0, 0, 0, -1)]
    [InlineData(-90, 45, 30, 0, 1, 0)]
    public void Euler_angles_turn_forward(float x, float y, float z, float forwardX, float forwardY, float forwardZ)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(new Vector3(x, y, z)));
        AssertClose(new Vector3(forwardX, forwardY, forwardZ), forward);
    }

    [Fact]
    public void Euler_angles_come_back_as_the_same_rotation()
    {
        var random = new Random(1);
        for (var i = 0; i < 20_000; i++)
        {
            // Every fourth rotation looks straight down, where yaw and roll turn about the same
            // axis and cannot be told apart.
            var steep = i % 4 == 0 ? 90 : (float)random.NextDouble() * 720 - 360;
            var rotation = Maths.FromEuler(new Vector3(steep, random.Next(-400, 400), random.Next(-400, 400)));
            var angles = Maths.ToEuler(rotation);
            Assert.InRange(Math.Min(angles.X, Math.Min(angles.Y, angles.Z)), 0, 360);
            // The limit is the last float below 360, so an angle that rounds up to a full turn has
            // to come back as 0.
            Assert.InRange(Math.Max(angles.X, Math.Max(angles.Y, angles.Z)), 0, 359.99997f);
            // The angles may differ from those put in, so the rotations are compared. A quaternion
            // and its negative are the same rotation, hence the absolute value.
            Assert.True(Math.Abs(Quaternion.Dot(rotation, Maths.FromEuler(angles))) > 0.999999f, $"{rotation} {angles}");
        }
    }

    [Fact]
    public void Level_objects_read_exactly_zero_under_level_parents()
    {
        var random = new Random(2);
        for (var i = 0; i < 20_000; i++)
        {
            var turn = Maths.FromEuler(new Vector3(0, random.Next(-3600, 3600) / 10f, 0));
            var look = Maths.LookRotation(new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f));
            var angles = Maths.ToEuler(turn * look);
            Assert.Equal((0f, 0f), (angles.X, angles.Z));
            // Negative zero passes the comparison with 0 above, so the sign needs its own check.
            Assert.False(float.IsNegative(angles.X) || float.IsNegative(angles.Y) || float.IsNegative(angles.Z));
        }
    }

    /// <summary>
    /// The last two directions are parallel to the up axis, where a cross product with it vanishes
    /// and gives no right side; the result must still be level.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 5)]
    [InlineData(3, -2, 1)]
    [InlineData(0, 7, 0)]
    [InlineData(0, -1, 0)]
    public void Look_rotation_faces_the_direction_and_stays_level(float x, float y, float z)
    {
        var forward = new Vector3(x, y, z);
        var rotation = Maths.LookRotation(forward);
        AssertClose(Vector3.Normalize(forward), Vector3.Transform(Vector3.UnitZ, rotation));
        Assert.Equal(0, Vector3.Transform(Vector3.UnitX, rotation).Y, 5);
    }

    [Fact]
    public void Zero_directions_give_no_NaN()
    {
        Assert.Equal(Quaternion.Identity, Maths.LookRotation(Vector3.Zero));
        Assert.Equal(Vector3.Zero, Maths.SafeNormalize(Vector3.Zero));
        // The default quaternion is all zeros, not the identity, and has no length to divide by.
        Assert.Equal(Vector3.Zero, Maths.ToEuler(default));
    }

    [Fact]
    public void Camera_matrices_put_near_and_far_on_the_clip_planes()
    {
        var position = new Vector3(10, 2, 3);
        // A yaw of 90 makes the camera look along +X, so its right side is -Z.
        var view = Maths.ViewOf(position, Maths.FromEuler(new Vector3(0, 90, 0)));
        // With 90 degrees and aspect 2, the near plane at distance 1 reaches 1 up and 2 sideways,
        // which is why the point at z - 2 lands on clip x = 1.
        var clip = view * Maths.Perspective(90, 2, 1, 100);
        AssertClip(new Vector3(0, 0, -1), position + new Vector3(1, 0, 0), clip);
        AssertClip(new Vector3(0, 0, 1), position + new Vector3(100, 0, 0), clip);
        AssertClip(new Vector3(0, 1, -1), position + new Vector3(1, 1, 0), clip);
        AssertClip(new Vector3(1, 0, -1), position + new Vector3(1, 0, -2), clip);

        var flat = Maths.ViewOf(Vector3.Zero, Quaternion.Identity) * Maths.Orthographic(-4, 2, -1, 3, 1, 9);
        AssertClip(new Vector3(-1, -1, -1), new Vector3(-4, -1, 1), flat);
        AssertClip(new Vector3(1, 1, 1), new Vector3(2, 3, 9), flat);
    }

    /// <summary>
    /// Fractions are cut towards zero and NaN gives 0. Finite values beyond int are clamped first,
    /// and the narrow types take the low bits of that: 3e9 becomes 2147483647, whose low 16 bits
    /// read -1 as short and 65535 as ushort. Positive infinity differs: int gives its minimum, the
    /// unsigned types their maximum.
    /// </summary>
    [Theory]
    [InlineData(3.9, 3, 3u, 3, 3, 3)]
    [InlineData(-3.9, -3, 4294967293u, -3, 253, 65533)]
    [InlineData(-1, -1, uint.MaxValue, -1, 255, 65535)]
    [InlineData(300, 300, 300u, 300, 44, 300)]
    [InlineData(70000, 70000, 70000u, 4464, 112, 4464)]
    [InlineData(1e10, int.MaxValue, uint.MaxValue, -1, 255, 65535)]
    [InlineData(-1e10, int.MinValue, 2147483648u, 0, 0, 0)]
    [InlineData(3e9, int.MaxValue, 3000000000u, -1, 255, 65535)]
    [InlineData(double.NaN, 0, 0u, 0, 0, 0)]
    [InlineData(double.PositiveInfinity, int.MinValue, uint.MaxValue, 0, 255, 65535)]
    [InlineData(double.NegativeInfinity, int.MinValue, 2147483648u, 0, 0, 0)]
    public void Numbers_become_integers(double value, int int32, uint uint32, short int16, byte uint8, ushort uint16)
    {
        Assert.Equal(int32, Maths.ToInt32(value));
        Assert.Equal(uint32, Maths.ToUInt32(value));
        Assert.Equal(int16, Maths.ToInt16(value));
        Assert.Equal(uint16, Maths.ToUInt16(value));
        Assert.Equal(uint8, Maths.ToByte(value));
        Assert.Equal((sbyte)int16, Maths.ToSByte(value));
    }

    /// <summary>
    /// Uses row vectors, as System.Numerics does, which is why the callers multiply view by
    /// projection. Dividing by W completes the perspective; without it only points with W = 1 would
    /// compare correctly.
    /// </summary>
    static void AssertClip(Vector3 expected, Vector3 point, Matrix clip)
    {
        var result = Vector4.Transform(point, clip);
        AssertClose(expected, new Vector3(result.X, result.Y, result.Z) / result.W);
    }

    static void AssertClose(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"expected {expected}, was {actual}");
}
