using System.Numerics;

namespace Kelmo.Makers;

/// <summary>Turns a pose, given in model directions, into what each bone stores relative to its parent.</summary>
internal static class Posing
{
    public static Quaternion LocalRotation(Bone bone, Pose pose) => Quaternion.Normalize(
        Quaternion.Inverse(RestRotation(bone.Parent)) * Pose.Rotation(pose[bone.Name]) * RestRotation(bone));

    public static Vector3 LocalPlace(Bone bone, Pose pose) => bone.Local.Place
        + Vector3.Transform(pose.Moves.GetValueOrDefault(bone.Name), Quaternion.Inverse(RestRotation(bone.Parent)));

    /// <summary>For each bone the matrix from its place at rest to its place in the pose.</summary>
    public static Matrix4x4[] Matrices(Rig rig, Pose pose)
    {
        var world = new Dictionary<Bone, Matrix4x4>();
        var matrices = new Matrix4x4[rig.Bones.Count];
        for (var i = 0; i < matrices.Length; i++)
        {
            var bone = rig.Bones[i];
            var local = Matrix4x4.CreateFromQuaternion(LocalRotation(bone,
                pose)) * Matrix4x4.CreateTranslation(LocalPlace(bone, pose));
            world[bone] = bone.Parent == null ? local : local * world[bone.Parent];
            Matrix4x4.Invert(bone.AtRest, out var toRest);
            matrices[i] = toRest * world[bone];
        }

        return matrices;
    }

    static Quaternion RestRotation(Bone? bone) =>
        bone == null ? Quaternion.Identity : Quaternion.CreateFromRotationMatrix(bone.AtRest);
}
