namespace Kelmo.Engine;

/// <summary>What a fade showed when it was broken off, for the parts that its clips move.</summary>
internal sealed class FrozenPose
{
    readonly Pose pose = new();
    BoneParts[] parts = [];
    bool[] values = [];

    /// <summary>Keeps the parts that it stood for already.</summary>
    public void Take(Pose seen)
    {
        pose.CopyFrom(seen);
        if (parts.Length != seen.Bones.Length)
            Array.Resize(ref parts, seen.Bones.Length);
        if (values.Length != seen.Values.Length)
            Array.Resize(ref values, seen.Values.Length);
    }

    public void Include(ClipPlaces? places)
    {
        if (places == null)
            return;
        for (var i = 0; i < places.Bones.Length; i++)
            parts[places.Bones[i]] |= places.Parts[i];
        foreach (var place in places.Values)
            values[place] = true;
    }

    public void Clear()
    {
        Array.Clear(parts);
        Array.Clear(values);
    }

    public void LayOver(Pose other)
    {
        for (var i = 0; i < parts.Length; i++)
            if (parts[i] != BoneParts.None)
                other.Bones[i].Take(pose.Bones[i], parts[i]);
        for (var i = 0; i < values.Length; i++)
            if (values[i])
                other.Values[i] = pose.Values[i];
    }
}
