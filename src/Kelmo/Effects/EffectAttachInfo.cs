using System.Numerics;

namespace Kelmo;

/// <summary>A place on an entity, for effects and for things that it carries.</summary>
public class EffectAttachInfo
{
    public EffectAttachMode mMode;
    public string? mBoneName;

    /// <summary>From the bone.</summary>
    public Vector3 mOffset;

    public void Set(EffectAttachMode mode, string? boneName, Vector3 offset) =>
        (mMode, mBoneName, mOffset) = (mode, boneName, offset);

    public void CopyFrom(EffectAttachInfo other) => Set(other.mMode, other.mBoneName, other.mOffset);

    public void Reset() => Set(EffectAttachMode.Unknown, "", Vector3.Zero);
}
