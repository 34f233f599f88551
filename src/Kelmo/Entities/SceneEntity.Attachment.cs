using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Riders sit on a carrier and steer it; things are held by its bones and only follow.
public partial class SceneEntity
{
    /// <summary>Stands a rider upright on a seat, whose z axis points up and x axis back.</summary>
    static readonly Quaternion Upright = Maths.FromEuler(new Vector3(0, -90, -90));

    readonly List<SceneEntity> carried = [];
    SceneEntity? carrier;
    Transform? formerParent;
    bool isRiding;
    bool ridersTurnSeparately;

    /// <summary>Entities that ride on this one turn themselves, not it.</summary>
    public void SetRidersTurnSeparately(bool on) => ridersTurnSeparately = on;

    /// <param name="deep">
    /// Looks at everything below the model as it is now, not only at what was active at first.
    /// </param>
    public Transform? FindBone(string? name, bool deep = false)
    {
        if (IsModelLoaded)
            return model.FindBone(name, deep);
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
        Join(target);
        isRiding = true;
        var mount = target.model.Root!;
        mount.EulerAngles = model.Root!.EulerAngles;
        target.TakeFacing();
        model.AttachTo(seat, offset);
        model.Root.LocalRotation = Upright;
        SetPosition(position);
        target.model.SetLayerSkippingMarked(model.Layer);
        LayShadow();
        return true;
    }

    /// <summary>Dismounts. The carrier keeps the rider's layer.</summary>
    public void Detach()
    {
        if (isRiding)
            StandAlone();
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
        Join(target);
        model.AttachKeepRotation(bone, info.mOffset);
        model.SetLayerExcept(target.model.Layer, GameDefines.Current.LayerEntityEffect);
        return true;
    }

    public void ResetAttachOffset()
    {
        if (IsModelLoaded && !isRiding)
            StandAlone();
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
        isReusable = false;
        return true;
    }

    /// <summary>Skinned things that hang on certain bones outlive the model.</summary>
    void FreeCarriedNodes()
    {
        foreach (var name in GameDefines.Current.AttachNodeNames ?? [])
        {
            if (model.FindBone(name) is not { } bone)
                continue;
            for (var i = bone.ChildCount - 1; i >= 0; i--)
            {
                var child = bone.GetChild(i);
                if (child.SceneObject.FindComponentBelow<SkinnedMeshRenderer>(inactive: true) == null)
                    continue;
                child.SetParent(null);
                isReusable = false;
            }
        }
    }

    bool IsCarriedBy(SceneEntity other)
    {
        for (var entity = this; entity != null; entity = entity.carrier)
            if (entity == other)
                return true;
        return false;
    }

    /// <summary>False, after a warning, for nothing and for whom this one carries.</summary>
    bool CanBeCarriedBy(SceneEntity? target)
    {
        var can = target?.IsCarriedBy(this) == false;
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

    void Join(SceneEntity target)
    {
        if (carrier == null)
            formerParent = model.Root!.Parent;
        carrier?.carried.Remove(this);
        carrier = target;
        target.carried.Add(this);
        target.model.CarryOthers();
    }

    /// <summary>Ends a ride, or being held. The model goes back to where it was before.</summary>
    void StandAlone()
    {
        var wasRiding = isRiding;
        var parent = formerParent.OrNull() ?? ObjectParkingRoots.CurrentInstance.EntityModelRoot;
        if (wasRiding)
            carrier!.TakeFacing();
        carrier?.carried.Remove(this);
        (carrier, formerParent, isRiding) = (null, null, false);
        if (model.Root is not { } root)
            return;
        root.SetParent(parent);
        ApplyScale();
        if (wasRiding)
            root.EulerAngles = new Vector3(0, yaw, 0);
        LayShadow();
        SetPosition(position);
    }

    void EndAttachments()
    {
        while (carried.Count > 0)
            carried[^1].StandAlone();
        if (carrier != null)
            StandAlone();
        ridersTurnSeparately = false;
    }
}
