using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Riders sit on a carrier and steer it; things are held by its bones and only follow.
public partial class SceneEntity
{
    /// <summary>What it rides, not what holds it.</summary>
    internal SceneEntity? Mount { get; set; }

    /// <summary>Entities that ride on this one turn themselves, not it.</summary>
    public void SetRidersTurnSeparately(bool on) => Use<EntityRiding>().RidersTurnSeparately = on;

    /// <param name="deep">
    /// Looks at everything below the model as it is now, not only at what was active at first.
    /// </param>
    public Transform? FindBone(string? name, bool deep = false)
    {
        if (IsModelLoaded)
            return Model.FindBone(name, deep);
        Warn($"there is no bone {name}, for its model is not loaded");
        return null;
    }

    /// <summary>Mounts another entity, which then goes where this one is told to go.</summary>
    public bool AttachTo(SceneEntity? target, Vector3 offset, string? bone = SeatBone)
    {
        if (!NeedsModel() || !CanBeCarriedBy(target))
            return false;
        Detach();
        if (target!.NeedsBone(bone) is not { } seat)
            return false;
        Use<EntityRiding>().Ride(target, seat, offset);
        return true;
    }

    /// <summary>Dismounts. The carrier keeps the rider's layer.</summary>
    public void Detach()
    {
        if (Mount != null)
            Use<EntityRiding>().StandAlone();
    }

    /// <summary>
    /// Lets a bone of another entity hold this one. It is not to be placed until <see cref="ResetAttachOffset"/>.
    /// </summary>
    public bool AttachToBone(EffectAttachInfo? info, SceneEntity? target)
    {
        if (info == null || target == null || !IsModelLoaded || !CanBeCarriedBy(target)
            || target.NeedsBone(info.mBoneName) is not { } bone)
            return false;
        Detach();
        Use<EntityRiding>().HangOn(target, bone, info.mOffset);
        return true;
    }

    public void ResetAttachOffset()
    {
        if (IsModelLoaded && Mount == null)
            Use<EntityRiding>().StandAlone();
    }

    /// <summary>Hangs any object on a bone of this entity. It ends with the model.</summary>
    public bool AttachNode(EffectAttachInfo? info, SceneObject? node)
    {
        if (info == null || node == null || NeedsBone(info.mBoneName) is not { } bone)
            return false;
        if (bone.IsChildOf(node.Transform))
        {
            Warn($"{node.Name} cannot hang on itself");
            return false;
        }

        node.Transform.SetParent(bone);
        node.Transform.LocalPosition = info.mOffset;
        return true;
    }

    /// <summary>Skinned things that hang on certain bones outlive the model.</summary>
    void FreeCarriedNodes()
    {
        foreach (var name in GameDefines.Current.AttachNodeNames ?? [])
        {
            if (Model.FindBone(name) is not { } bone)
                continue;
            for (var i = bone.ChildCount - 1; i >= 0; i--)
            {
                var child = bone.GetChild(i);
                if (child.SceneObject.FindComponentBelow<SkinnedMeshRenderer>(inactive: true) != null)
                    child.SetParent(null);
            }
        }
    }

    /// <summary>False, after a warning, for nothing and for whom this one carries.</summary>
    bool CanBeCarriedBy(SceneEntity? target)
    {
        var can = target != null && !target.Use<EntityRiding>().IsCarriedBy(this);
        if (!can)
            Warn("it cannot be carried by " + (target == null ? "nothing" : "itself"));
        return can;
    }

    /// <summary>Null, after a warning, when there is no such bone.</summary>
    Transform? NeedsBone(string? name)
    {
        var found = FindBone(name);
        if (found == null && IsModelLoaded)
            Warn($"it has no bone {name}");
        return found;
    }
}
