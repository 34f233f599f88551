namespace Kelmo.Engine;

/// <summary>Bones and other values at one moment, in the places of a <see cref="PoseLayout"/>.</summary>
internal sealed class Pose
{
    public BonePose[] Bones = [];
    public float[] Values = [];

    public void CopyFrom(Pose other)
    {
        if (Bones.Length != other.Bones.Length)
            Bones = new BonePose[other.Bones.Length];
        if (Values.Length != other.Values.Length)
            Values = new float[other.Values.Length];
        other.Bones.CopyTo(Bones, 0);
        other.Values.CopyTo(Values, 0);
    }

    /// <summary>Moves this pose toward another of the same size.</summary>
    public void Blend(Pose other, float fraction)
    {
        var (bones, others) = (Bones, other.Bones);
        for (var i = 0; i < bones.Length; i++)
            bones[i] = BonePose.Lerp(bones[i], others[i], fraction);
        for (var i = 0; i < Values.Length; i++)
            Values[i] = float.Lerp(Values[i], other.Values[i], fraction);
    }
}
