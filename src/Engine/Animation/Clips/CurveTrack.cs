/*
 * Moves one bone by up to thirteen separate curves, one slot for each entry in Properties. Slots 0
 * to 2 hold position, 3 to 6 a quaternion, 7 to 9 Euler angles and 10 to 12 scale. IndexOf turns a
 * property name into a slot, Set fills it, and Sample evaluates the filled slots over the pose it
 * is given. A number without a curve therefore keeps what the pose already had.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>A bone's place by one curve for each of its numbers, as scripts make them.</summary>
internal sealed class CurveTrack(string path) : PoseTrack(path)
{
    const int Rotation = 3, Angles = 7, Scale = 10;

    /// <summary>
    /// The order is fixed: a position here is also the slot in curves, and Rotation, Angles and
    /// Scale are the first slots of their groups.
    /// </summary>
    static readonly (string Name, BoneParts Part)[] Properties =
    [
        ("LocalPosition.X", BoneParts.PositionX),
        ("LocalPosition.Y", BoneParts.PositionY),
        ("LocalPosition.Z", BoneParts.PositionZ),
        ("LocalRotation.X", BoneParts.Rotation),
        ("LocalRotation.Y", BoneParts.Rotation),
        ("LocalRotation.Z", BoneParts.Rotation),
        ("LocalRotation.W", BoneParts.Rotation),
        ("LocalEulerAngles.X", BoneParts.Rotation),
        ("LocalEulerAngles.Y", BoneParts.Rotation),
        ("LocalEulerAngles.Z", BoneParts.Rotation),
        ("LocalScale.X", BoneParts.ScaleX),
        ("LocalScale.Y", BoneParts.ScaleY),
        ("LocalScale.Z", BoneParts.ScaleZ),
    ];

    readonly AnimationCurve?[] curves = new AnimationCurve?[Properties.Length];

    /// <summary>
    /// The latest last key decides. A missing or empty curve counts as 0, and the array always has
    /// slots, so Max has something to compare.
    /// </summary>
    public override float Length => curves.Max(static curve => curve is { Length: > 0 } ? curve[^1].Time : 0);

    public override long HeldBytes =>
        curves.Sum(static curve => (long)(curve?.Length ?? 0)) * Unsafe.SizeOf<Keyframe>();

    public override BoneParts Parts
    {
        get
        {
            var parts = BoneParts.None;
            for (var i = 0; i < curves.Length; i++)
                if (curves[i] != null)
                    parts |= Properties[i].Part;
            return parts;
        }
    }

    public bool IsEmpty => Array.TrueForAll(curves, static curve => curve == null);

    /// <summary>The number of a transform's property, or -1.</summary>
    public static int IndexOf(string property) =>
        Array.FindIndex(Properties, known => known.Name.Equals(property, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// The index is one that IndexOf found; its -1 must be caught before, as it would fall outside
    /// the array. Null clears the slot.
    /// </summary>
    public void Set(int index, AnimationCurve? curve) => curves[index] = curve;

    public CurveTrack Copy()
    {
        var copy = new CurveTrack(Path);
        for (var i = 0; i < curves.Length; i++)
            copy.Set(i, CopyMap.Curve(curves[i]));
        return copy;
    }

    public override void Sample(float time, ref BonePose pose)
    {
        pose.Position = Three(0, time, pose.Position);
        pose.Scale = Three(Scale, time, pose.Scale);
        // Axes without a curve take their angle from the pose's present rotation. Without any
        // angle curve the trip through Euler angles is left out.
        if (IsSet(Angles, 3))
            pose.Rotation = Maths.FromEuler(Three(Angles, time, Maths.ToEuler(pose.Rotation)));
        // After the angles, so quaternion curves win where both are set; a missing component comes
        // from the rotation just made.
        if (IsSet(Rotation, 4))
            pose.Rotation = Maths.SafeNormalize(new Quaternion(
                At(Rotation, time, pose.Rotation.X),
                At(Rotation + 1, time, pose.Rotation.Y),
                At(Rotation + 2, time, pose.Rotation.Z),
                At(Rotation + 3, time, pose.Rotation.W)));
    }

    /// <summary>
    /// Gives neighbouring keys of a rotation the same sign, so that the way between them is the short one.
    /// </summary>
    public void AlignRotation()
    {
        var parts = curves.AsSpan(Rotation, 4);
        // Slot 0 is tested first, so a null there returns before its Length is needed.
        foreach (var part in parts)
            if (part == null || part.Length != parts[0]!.Length)
                return;
        Keyframe[][] keys = [parts[0]!.Keys, parts[1]!.Keys, parts[2]!.Keys, parts[3]!.Keys];
        // Goes forward so that a flip carries on: with W keys 1, -0.9, -1 and the rest 0, the
        // second becomes 0.9, and then the third becomes 1.
        for (var i = 1; i < keys[0].Length; i++)
        {
            if (Array.TrueForAll(keys, part => part[i].Time == keys[0][i].Time)
                && keys.Sum(part => part[i - 1].Value * part[i].Value) < 0)
                foreach (var part in keys)
                    Negate(ref part[i]);
        }

        for (var i = 0; i < keys.Length; i++)
            parts[i]!.Keys = keys[i];
    }

    static void Negate(ref Keyframe key) =>
        (key.Value, key.InTangent, key.OutTangent) = (-key.Value, -key.InTangent, -key.OutTangent);

    bool IsSet(int first, int count)
    {
        foreach (var curve in curves.AsSpan(first, count))
            if (curve != null)
                return true;
        return false;
    }

    Vector3 Three(int first, float time, Vector3 otherwise) => new(
        At(first, time, otherwise.X), At(first + 1, time, otherwise.Y), At(first + 2, time, otherwise.Z));

    float At(int index, float time, float otherwise) => curves[index]?.Evaluate(time) ?? otherwise;
}
