/*
 * Plays one kind of key, position, rotation or scale, from sorted times and a Vector4 for each
 * time. Sample asks ValueAt for the value between the two neighbouring keys and writes only the
 * field of the pose that matches the kind.
 */
using System.Numerics;

namespace Kelmo.Engine;

internal enum KeyTrackKind
{
    Position = 0,
    Rotation = 1,
    Scale = 2,
}

/// <summary>Keys of one kind, with straight ways between them.</summary>
internal sealed class KeyTrack : PoseTrack
{
    readonly KeyTrackKind kind;
    readonly float[] times;
    readonly Vector4[] values;

    /// <param name="times">At least one, in order.</param>
    public KeyTrack(string path, KeyTrackKind kind, float[] times, Vector4[] values) : base(path)
    {
        // The arrays are kept, not copied, and the sign step below writes into values, so a caller
        // that still holds that array sees the flips.
        this.kind = kind;
        this.times = times;
        this.values = values;

        // Both signs are the same rotation; neighbours of one sign take the short way.
        if (kind == KeyTrackKind.Rotation)
            for (var i = 1; i < values.Length; i++)
                if (Vector4.Dot(values[i - 1], values[i]) < 0)
                    values[i] = -values[i];
    }

    public override float Length => times[^1];

    public override long HeldBytes => times.Length * (sizeof(float) + 4 * sizeof(float));

    public override BoneParts Parts => kind switch
    {
        KeyTrackKind.Position => BoneParts.Position,
        KeyTrackKind.Rotation => BoneParts.Rotation,
        _ => BoneParts.Scale,
    };

    public override void Sample(float time, ref BonePose pose)
    {
        var value = ValueAt(time);
        switch (kind)
        {
            case KeyTrackKind.Position:
                pose.Position = value.AsVector3();
                break;
            case KeyTrackKind.Rotation:
                // A straight blend of two unit quaternions is shorter than 1, so the length is
                // restored here.
                pose.Rotation = Quaternion.Normalize(value.AsQuaternion());
                break;
            case KeyTrackKind.Scale:
                pose.Scale = value.AsVector3();
                break;
        }
    }

    Vector4 ValueAt(float time)
    {
        // Finds the first key later than time. With times 0, 1, 3 and time 2, low ends at 2 and
        // the fraction is (2 - 1) / (3 - 1) = 0.5. Keys of equal time never divide by zero, since
        // times[low - 1] <= time < times[low].
        int low = 0, high = times.Length;
        while (low < high)
        {
            var middle = (low + high) >> 1;
            if (times[middle] <= time)
                low = middle + 1;
            else
                high = middle;
        }

        if (low == 0)
            return values[0];
        if (low == times.Length)
            return values[^1];
        var start = times[low - 1];
        return Vector4.Lerp(values[low - 1], values[low], (time - start) / (times[low] - start));
    }
}
