/*
 * Gives scripts a matrix whose column n is row n of the framework's matrix, here called Matrix.
 * Products, inverses and transforms convert to Matrix, compute there or in Maths, and convert
 * back, while the indexers and GetColumn read the same memory through a span that starts at M00.
 * Equality comes in two kinds: the == operator goes through Equal and allows small differences,
 * whereas Equals and HashCode take the exact values.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>
/// The matrix that scripts see, for column vectors. Its sixteen floats are those of the framework's matrix for row
/// vectors, so the two convert without a transpose and only products turn round.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public struct Matrix4x4 : IEquatable<Matrix4x4>
{
    /// <summary>
    /// Compared with the squared length of a column's difference, so columns may lie about 1e-5
    /// apart.
    /// </summary>
    const float EqualLimit = 9.99999944e-11f;
    const float ShortestNormal = 1e-5f;

    public Matrix4x4(Vector4 column0, Vector4 column1, Vector4 column2, Vector4 column3)
    {
        // Views this struct as four vectors, which fits because the fields lie column by column.
        var columns = MemoryMarshal.Cast<Matrix4x4, Vector4>(MemoryMarshal.CreateSpan(ref this, 1));
        (columns[0], columns[1], columns[2], columns[3]) = (column0, column1, column2, column3);
    }

    /// <summary>
    /// The order of these fields is part of the contract: each line is one column in memory. The
    /// constructor, the indexers and the casts to and from Matrix would all give wrong elements if
    /// it changed.
    /// </summary>
    public float M00, M10, M20, M30;
    public float M01, M11, M21, M31;
    public float M02, M12, M22, M32;
    public float M03, M13, M23, M33;

    public static Matrix4x4 Zero => default;

    public static Matrix4x4 Identity => Matrix.Identity;

    /// <summary>
    /// Columns 2 and 1 are where z and y go. LookRotation normalises them and derives x itself, so
    /// scale does not matter and mirroring is not seen.
    /// </summary>
    public readonly Quaternion Rotation => Maths.LookRotation(Axis(2), Axis(1));

    public readonly Vector3 LossyScale => Maths.LossyScale(this);

    public readonly bool IsIdentity => ((Matrix)this).IsIdentity;

    public readonly float Determinant => DeterminantOf(this);

    /// <summary>The planes from which a projection was made.</summary>
    public readonly FrustumPlanes Decomposition
    {
        get
        {
            // Orthographic projections have 0 here and perspective ones -1; each branch solves the
            // equations of its own kind for the planes.
            if (M32 == 0)
            {
                // Near 1 and far 3 make M22 -1 and M23 -2: depth is 2, near is (-2 + 1) / -1 = 1
                // and far is 1 + 2 = 3.
                var (width, height, depth) = (2 / M00, 2 / M11, -2 / M22);
                return new FrustumPlanes(
                    -(1 + M03) * width / 2, (1 - M03) * width / 2,
                    -(1 + M13) * height / 2, (1 - M13) * height / 2,
                    (M23 + 1) / M22, (M23 + 1) / M22 + depth);
            }

            // Near 1 and far 3 make M22 -2 and M23 -3: near is -3 / -3 = 1 and far is -3 / -1 = 3.
            var near = M23 / (M22 - 1);
            return new FrustumPlanes(
                near * (M02 - 1) / M00, near * (M02 + 1) / M00,
                near * (M12 - 1) / M11, near * (M12 + 1) / M11,
                near, M23 / (M22 + 1));
        }
    }

    public readonly Matrix4x4 Inverse => InverseOf(this);

    public readonly Matrix4x4 Transposed => TransposeOf(this);

    /// <summary>
    /// Positions run down the columns: 1 is M10, 4 is M01 and 12 is M03. Outside 0 to 15 it throws.
    /// </summary>
    public float this[int position]
    {
        readonly get => Elements(in this)[Checked(position)];
        set => MemoryMarshal.CreateSpan(ref M00, 16)[Checked(position)] = value;
    }

    /// <summary>Only the position that row and column add up to is checked.</summary>
    public float this[int row, int column]
    {
        // Row 5 with column 0 is position 5 and reads M11. A sum that overflows wraps round and is
        // then checked like any other.
        readonly get => this[unchecked(row + 4 * column)];
        set => this[unchecked(row + 4 * column)] = value;
    }

    public static float DeterminantOf(Matrix4x4 matrix) => ((Matrix)matrix).GetDeterminant();

    public static Matrix4x4 Trs(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        // In row vector order the left factor acts first, so scaling comes before turning. The
        // position is set afterwards and is neither scaled nor turned.
        var matrix = Matrix.CreateScale(scale) * Matrix.CreateFromQuaternion(rotation);
        matrix.Translation = position;
        return matrix;
    }

    /// <summary>A matrix without an inverse gives zeros.</summary>
    public static Matrix4x4 InverseOf(Matrix4x4 matrix) => Maths.Invert(matrix);

    public static Matrix4x4 TransposeOf(Matrix4x4 matrix) => Matrix.Transpose(matrix);

    public static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far) =>
        Maths.Orthographic(left, right, bottom, top, near, far);

    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far) =>
        Maths.Perspective(fieldOfView, aspect, near, far);

    /// <summary>The pose of something at <paramref name="from"/> that looks at <paramref name="to"/>.</summary>
    public static Matrix4x4 LookAt(Vector3 from, Vector3 to, Vector3 up) =>
        Trs(from, Maths.LookRotation(to - from, up), Vector3.One);

    public static Matrix4x4 Frustum(FrustumPlanes planes) =>
        Frustum(planes.Left, planes.Right, planes.Bottom, planes.Top, planes.Near, planes.Far);

    public static Matrix4x4 Frustum(float left, float right, float bottom, float top, float near, float far) => new()
    {
        M00 = 2 * near / (right - left),
        M11 = 2 * near / (top - bottom),
        M02 = (right + left) / (right - left),
        M12 = (top + bottom) / (top - bottom),
        M22 = -(far + near) / (far - near),
        M32 = -1,
        M23 = -2 * far * near / (far - near),
    };

    public static Matrix4x4 Scale(Vector3 scale) => Matrix.CreateScale(scale);

    public static Matrix4x4 Translate(Vector3 offset) => Matrix.CreateTranslation(offset);

    public static Matrix4x4 Rotate(Quaternion rotation) => Matrix.CreateFromQuaternion(rotation);

    /// <summary>
    /// The factors swap because Matrix multiplies for row vectors. The result applies right first,
    /// then left.
    /// </summary>
    public static Matrix4x4 Multiply(Matrix4x4 left, Matrix4x4 right) => (Matrix)right * (Matrix)left;

    public static Vector4 Multiply(Matrix4x4 matrix, Vector4 vector) => Vector4.Transform(vector, matrix);

    /// <summary>Allows for small differences, unlike <see cref="Equals(Matrix4x4)"/>.</summary>
    public static bool Equal(Matrix4x4 left, Matrix4x4 right)
    {
        for (var column = 0; column < 4; column++)
        {
            var difference = left.GetColumn(column) - right.GetColumn(column);
            var sum = difference.X * difference.X + difference.Y * difference.Y
                + difference.Z * difference.Z + difference.W * difference.W;
            // Written as a negation so that a NaN in either matrix makes them unequal; sum >=
            // EqualLimit would let it pass.
            if (!(sum < EqualLimit))
                return false;
        }

        return true;
    }

    /// <summary>Made of position, rotation and scale alone: no shear, no projection.</summary>
    public readonly bool IsValidTrs()
    {
        const float sharpest = 1e-4f;
        // Normalised axes make the limit one on the angle, whatever the scale. An axis scaled to 0
        // stays zero and passes as perpendicular.
        var (x, y, z) = (Maths.SafeNormalize(Axis(0)), Maths.SafeNormalize(Axis(1)), Maths.SafeNormalize(Axis(2)));
        return M30 == 0 && M31 == 0 && M32 == 0 && M33 == 1
            && Math.Abs(Vector3.Dot(x, y)) < sharpest
            && Math.Abs(Vector3.Dot(y, z)) < sharpest
            && Math.Abs(Vector3.Dot(z, x)) < sharpest;
    }

    public void SetTrs(Vector3 position, Quaternion rotation, Vector3 scale) => this = Trs(position, rotation, scale);

    public readonly float GetItem(int position) => this[position];

    public readonly float GetItem(int row, int column) => this[row, column];

    public void SetItem(int position, float value) => this[position] = value;

    public void SetItem(int row, int column, float value) => this[row, column] = value;

    /// <summary>
    /// Hashes the exact floats, in line with Equals. Two matrices that are == within the limit can
    /// have different hashes, so dictionaries tell them apart.
    /// </summary>
    public readonly int HashCode() =>
        Mix(ColumnHash(0), ColumnHash(1), ColumnHash(2), ColumnHash(3));

    public readonly bool Equals(Matrix4x4 other) => (Matrix)this == (Matrix)other;

    public override readonly bool Equals(object? other) => other is Matrix4x4 matrix && Equals(matrix);

    public readonly Vector4 GetColumn(int column)
    {
        if ((uint)column > 3)
            throw new IndexOutOfRangeException("Invalid column index!");
        // The vector takes the first four floats of the slice, which for column 3 are the last
        // four there are.
        return new Vector4(Elements(in this)[(4 * column)..]);
    }

    public readonly Vector4 GetRow(int row)
    {
        if ((uint)row > 3)
            throw new IndexOutOfRangeException("Invalid row index!");
        return new Vector4(this[row], this[row + 4], this[row + 8], this[row + 12]);
    }

    public void SetColumn(int column, Vector4 values)
    {
        var changed = this;
        for (var row = 0; row < 4; row++)
            changed[row, column] = values[row];
        this = changed;
    }

    public void SetRow(int row, Vector4 values)
    {
        // Writes go to a copy because a bad row may fail late: row 4 passes for columns 0 to 2 and
        // throws at position 16. The matrix itself then stays unchanged.
        var changed = this;
        for (var column = 0; column < 4; column++)
            changed[row, column] = values[column];
        this = changed;
    }

    /// <summary>
    /// Divides by w, as projections need. A w of 0 gives infinite or NaN parts.
    /// </summary>
    public readonly Vector3 PointProjective(Vector3 point)
    {
        var result = Vector4.Transform(point, this);
        return new Vector3(result.X, result.Y, result.Z) * (1 / result.W);
    }

    /// <summary>
    /// Ignores the bottom row, so it suits matrices in which that row is 0, 0, 0, 1; others need
    /// PointProjective.
    /// </summary>
    public readonly Vector3 PointAffine(Vector3 point) => Vector3.Transform(point, this);

    /// <summary>
    /// Leaves out column 3: a direction is turned and scaled but not moved.
    /// </summary>
    public readonly Vector3 Direction(Vector3 vector) => Vector3.TransformNormal(vector, this);

    public readonly Plane TransformPlane(Plane plane)
    {
        // Planes go through the transposed inverse, which keeps the normal perpendicular to the
        // surface under uneven scale. Without an inverse the matrix is all zeros, and so are
        // normal and distance.
        var moved = Vector4.Transform(new Vector4(plane.Normal, plane.Distance), TransposeOf(Inverse));
        var normal = new Vector3(moved.X, moved.Y, moved.Z);
        var length = normal.Length();
        return new Plane(length > ShortestNormal ? normal / length : Vector3.Zero, moved.W);
    }

    public readonly string ToText() => ToText(null);

    /// <summary>Four lines, one a row, with tabs between the elements.</summary>
    public readonly string ToText(string? format)
    {
        // Null or an empty text means F5. The check comes before the loops, so a refused format
        // throws before any text is built.
        format = Maths.NumberFormat(format, "F5");
        var text = new System.Text.StringBuilder();
        for (var row = 0; row < 4; row++)
            for (var column = 0; column < 4; column++)
                text.Append(this[row, column].ToString(format, CultureInfo.InvariantCulture)).Append(column < 3 ? '\t' : '\n');
        return text.ToString();
    }

    public override readonly int GetHashCode() => HashCode();

    public override readonly string ToString() => ToText();

    /// <summary>
    /// Reinterprets the 64 bytes as they lie; both structs must keep the same size and order.
    /// </summary>
    public static implicit operator Matrix(Matrix4x4 matrix) => Unsafe.BitCast<Matrix4x4, Matrix>(matrix);

    public static implicit operator Matrix4x4(Matrix matrix) => Unsafe.BitCast<Matrix, Matrix4x4>(matrix);

    public static Matrix4x4 operator *(Matrix4x4 left, Matrix4x4 right) => Multiply(left, right);

    public static Vector4 operator *(Matrix4x4 matrix, Vector4 vector) => Multiply(matrix, vector);

    public static bool operator ==(Matrix4x4 left, Matrix4x4 right) => Equal(left, right);

    public static bool operator !=(Matrix4x4 left, Matrix4x4 right) => !Equal(left, right);

    static ReadOnlySpan<float> Elements(in Matrix4x4 matrix) => MemoryMarshal.CreateReadOnlySpan(in matrix.M00, 16);

    /// <summary>
    /// As an unsigned number a negative position is huge, so one comparison covers both ends.
    /// </summary>
    static int Checked(int position) =>
        (uint)position < 16 ? position : throw new IndexOutOfRangeException("Invalid matrix index!");

    /// <summary>
    /// Different shifts make the order of the values count, so swapped columns normally hash
    /// differently.
    /// </summary>
    static int Mix(int x, int y, int z, int w) => x ^ (y << 2) ^ (z >> 2) ^ (w >> 1);

    readonly int ColumnHash(int column)
    {
        var values = GetColumn(column);
        return Mix(values.X.GetHashCode(), values.Y.GetHashCode(), values.Z.GetHashCode(), values.W.GetHashCode());
    }

    /// <summary>
    /// The first three floats of a column; the bottom row is left out.
    /// </summary>
    readonly Vector3 Axis(int column) => new(Elements(in this)[(4 * column)..]);
}
