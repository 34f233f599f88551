/*
 * Holds the engine's own Matrix4x4 to its layout and rules: column vectors, elements stored column
 * by column, and translation in the last column. One matrix, whose elements count from 1 to 16,
 * reveals swapped rows and columns, since no two elements are alike. Poses built from position,
 * rotation and scale are then applied, multiplied, inverted and taken apart again. Results of
 * trigonometry are compared with a tolerance, while layout and stored values have to match
 * exactly.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public class Matrix4x4Tests
{
    /// <summary>
    /// The four vectors are columns, so the element at a position is that position plus 1.
    /// </summary>
    static readonly Matrix4x4 Counted = new(
        new Vector4(1, 2, 3, 4), new Vector4(5, 6, 7, 8), new Vector4(9, 10, 11, 12), new Vector4(13, 14, 15, 16));

    [Fact]
    public void Elements_lie_column_by_column()
    {
        for (var position = 0; position < 16; position++)
            Assert.Equal(position + 1, Counted.GetItem(position));
        Assert.Equal((1f, 5f, 16f), (Counted.M00, Counted.M01, Counted.M33));
        // Row and column are combined to row + 4 * column without a check of each: row 4 of column
        // 0 is position 4, the same element as row 0 of column 1.
        Assert.Equal((5f, 5f), (Counted[0, 1], Counted[4, 0]));
        Assert.Equal(new Vector4(5, 6, 7, 8), Counted.GetColumn(1));
        Assert.Equal(new Vector4(2, 6, 10, 14), Counted.GetRow(1));
        Assert.Equal("1.00000\t5.00000\t9.00000\t13.00000", Counted.ToText().Split('\n')[0]);
        Assert.Equal(Counted.ToText(), Counted.ToText(""));
        Assert.EndsWith("16.00\n", Counted.ToText("F2"));
    }

    [Fact]
    public void Wrong_indices_throw_and_change_nothing()
    {
        var matrix = Counted;
        Assert.Equal("Invalid matrix index!", Message(() => matrix.GetItem(16)));
        Assert.Equal("Invalid matrix index!", Message(() => matrix.GetItem(-1)));
        Assert.Equal("Invalid column index!", Message(() => matrix.GetColumn(4)));
        Assert.Equal("Invalid row index!", Message(() => matrix.GetRow(-1)));
        // Row 4 would map to the valid positions 4, 8 and 12 before 16 fails, so a setter that
        // writes while it checks would leave the matrix half changed. The comparison at the end
        // catches that.
        Assert.Equal("Invalid matrix index!", Message(() => matrix.SetRow(4, Vector4.Zero)));
        Assert.Equal("Invalid matrix index!", Message(() => matrix.SetColumn(4, Vector4.Zero)));
        Assert.True(matrix.Equals(Counted));
    }

    [Fact]
    public void Equality_has_two_kinds()
    {
        var near = Matrix4x4.Identity;
        near.M12 = 1e-6f;
        // The operator allows small differences, while Equals compares exactly.
        Assert.True(near == Matrix4x4.Identity);
        Assert.False(near.Equals(Matrix4x4.Identity));

        var negativeZero = Matrix4x4.Identity;
        negativeZero.M12 = -0f;
        Assert.True(negativeZero.Equals(Matrix4x4.Identity));
        // Equal matrices need equal hash codes, although the bits of 0 and -0 differ.
        Assert.Equal(Matrix4x4.Identity.HashCode(), negativeZero.HashCode());

        var broken = Matrix4x4.Identity;
        broken.M12 = float.NaN;
        // NaN makes a matrix unequal even to itself, in both kinds of comparison.
        Assert.False(broken.Equals(broken));
        Assert.False(Matrix4x4.Equal(broken, broken));
    }

    [Fact]
    public void Products_and_points_follow_column_vectors()
    {
        var pose = Matrix4x4.Trs(new Vector3(1, 2, 3), Maths.FromEuler(new Vector3(0, 90, 0)), new Vector3(2, 2, 2));
        // The point (0, 0, 1) is scaled to (0, 0, 2), turned to (2, 0, 0) and then moved to (3, 2,
        // 3). A direction skips the move.
        AssertClose(new Vector3(3, 2, 3), pose.PointAffine(Vector3.UnitZ));
        AssertClose(new Vector3(2, 0, 0), pose.Direction(Vector3.UnitZ));
        Assert.Equal(new Vector4(1, 2, 3, 1), pose.GetColumn(3));

        var shift = Matrix4x4.Translate(new Vector3(10, 0, 0));
        // The right factor acts first: here the pose and then the shift, in the next line the
        // other way round.
        AssertClose(new Vector3(13, 2, 3), (shift * pose).PointAffine(Vector3.UnitZ));
        AssertClose(pose.PointAffine(new Vector3(10, 0, 1)), (pose * shift).PointAffine(Vector3.UnitZ));
        // The first row gives 1 + 5 + 9 + 13 * 7 = 106.
        Assert.Equal(new Vector4(106, 116, 126, 136), Counted * new Vector4(1, 1, 1, 7));

        var halves = Matrix4x4.Identity;
        // The last element makes W = 2, by which only the projective variant divides.
        halves.M33 = 2;
        AssertClose(new Vector3(1, 2, 3), halves.PointProjective(new Vector3(2, 4, 6)));
        AssertClose(new Vector3(2, 4, 6), halves.PointAffine(new Vector3(2, 4, 6)));
    }

    [Fact]
    public void Parts_of_a_pose_come_back()
    {
        var rotation = Maths.FromEuler(new Vector3(20, 130, 50));
        var pose = Matrix4x4.Trs(new Vector3(1, 2, 3), rotation, new Vector3(2, 3, 4));
        Assert.True(Math.Abs(Quaternion.Dot(rotation, pose.Rotation)) > 0.99999f);
        AssertClose(new Vector3(2, 3, 4), pose.LossyScale);
        // Rotation leaves the volume alone, so the determinant is the product of the scales: 2 * 3
        // * 4.
        Assert.Equal(24, pose.Determinant, 3);
        Assert.True(pose.IsValidTrs());
        Assert.False(Matrix4x4.Perspective(60, 1, 1, 10).IsValidTrs());
        Assert.True(pose * pose.Inverse == Matrix4x4.Identity);
        // A matrix without an inverse yields the zero matrix, not an exception or NaN.
        Assert.Equal(Matrix4x4.Zero, Matrix4x4.Scale(Vector3.Zero).Inverse);

        var plane = pose.TransformPlane(Plane.Through(Vector3.UnitX, Vector3.UnitX));
        Assert.Equal(0, plane.Normal.Length() - 1, 4);
        // The Y direction lies within the plane, so it must stay at a right angle to the normal
        // even under uneven scale.
        Assert.Equal(0, Vector3.Dot(plane.Normal, pose.Direction(Vector3.UnitY)), 4);
    }

    [Fact]
    public void Projections_come_apart_into_their_planes()
    {
        AssertPlanes(Matrix4x4.Frustum(-1, 2, -3, 4, 0.5f, 50).Decomposition);
        AssertPlanes(Matrix4x4.Orthographic(-1, 2, -3, 4, 0.5f, 50).Decomposition);

        static void AssertPlanes(FrustumPlanes planes)
        {
            AssertClose(new Vector3(-1, 2, -3), new Vector3(planes.Left, planes.Right, planes.Bottom));
            AssertClose(new Vector3(4, 0.5f, 50), new Vector3(planes.Top, planes.Near, planes.Far));
        }
    }

    static string Message(Action action) => Assert.Throws<IndexOutOfRangeException>(action).Message;

    static void AssertClose(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f, $"expected {expected}, was {actual}");
}
