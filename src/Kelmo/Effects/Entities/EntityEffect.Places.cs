/*
 * Chooses where an entity's effect appears and keeps it there. SpawnAtPlace reads the mode in
 * place once and either parents the effect to a part of the model or sets it free in the world.
 * TurnAtStart gives it its rotation just before it plays, and Follow then corrects it in each
 * update once it has loaded. All of them share place and offset, which are changed here as the
 * effect goes on.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Where the effect appears, and how it follows its owner.
public partial class EntityEffect
{
    EffectObject? SpawnAtPlace(EffectSpawnParams parameters)
    {
        switch (place.mMode)
        {
            case EffectAttachMode.Unknown:
                return null;
            case EffectAttachMode.Follow or EffectAttachMode.PartFollow or EffectAttachMode.FollowFixedLocalScale:
                return owner!.Model.Root is { } followed ? SpawnOn(followed, parameters) : null;
            // Without a model root the guard fails, and the default case spawns the effect
            // unattached at the entity's position.
            case EffectAttachMode.BoxColiderTop when owner!.Model.Root is { } root:
                // Adds the collider's whole height: an offset of 0.5 with a height of 2 gives 2.5.
                // Nothing adds up over uses, since each Spawn sets the offset anew.
                offset.Y += owner.Model.BoxCollider.OrNull()?.Size.Y ?? 0;
                return SpawnOn(root, parameters);
            case EffectAttachMode.UserBone or EffectAttachMode.UserBoneNoRotation or EffectAttachMode.UserBoneFixedZeroRotation
                or EffectAttachMode.UserBoneNoFixedLocalScale when owner!.Model.Root is { } root:
                return SpawnOn(FindBone(parameters).OrNull() ?? root, parameters);
            default:
                return Spawn(owner!.GetPosition() + offset, parameters);
        }
    }

    /// <summary>An effect for a bone that is missing follows the whole model.</summary>
    Transform? FindBone(EffectSpawnParams parameters)
    {
        var bone = owner!.Model.FindBone(place.mBoneName);
        if (bone != null)
            return bone;
        ClientLog.TellAuthor(
            "Entity {0} has no bone {1} for the effect {2}.", owner.GetGameId(), place.mBoneName, parameters.mEffectName);
        // Set before SpawnOn reads the mode, so the effect attaches without the unscaled option of
        // bones, and TurnBack leaves it alone.
        place.mMode = EffectAttachMode.Follow;
        return null;
    }

    EffectObject? SpawnOn(Transform parent, EffectSpawnParams parameters)
    {
        var spawned = Spawn(parent.Position + offset, parameters);
        spawned?.Attach(parent, offset, unscaled: place.mMode is EffectAttachMode.UserBone or EffectAttachMode.UserBoneNoRotation
            or EffectAttachMode.UserBoneFixedZeroRotation or EffectAttachMode.FollowFixedLocalScale);
        return spawned;
    }

    static EffectObject? Spawn(Vector3 position, EffectSpawnParams parameters) => EffectManager.Current.Spawn(
        parameters.mEffectName,
        position,
        new EffectOptions(
            parameters.mLoadScope, parameters.mHideLevel, parameters.mIgnoreBudget, parameters.mOnStart, parameters.mPriority));

    void TurnAtStart()
    {
        switch (place.mMode)
        {
            case EffectAttachMode.Spawn or EffectAttachMode.FollowNoRotation:
                effect!.SetEulerAngles(owner!.GetEulerAngles());
                break;
            case EffectAttachMode.SpawnNoPerspective or EffectAttachMode.FollowNoRotationNoPerspective:
                effect!.SetEulerAngles(owner!.GetUntiltedEulerAngles());
                break;
            case EffectAttachMode.UserBoneFixedZeroRotation when effect!.Root is { } root:
                root.LocalRotation = Quaternion.Identity;
                break;
        }
    }

    /// <summary>Takes back how the bone has turned an effect that it must not turn.</summary>
    internal void TurnBack()
    {
        if (place.mMode == EffectAttachMode.UserBoneNoRotation)
            effect?.SetEulerAngles(fixedRotation);
    }

    void Follow()
    {
        TurnBack();
        switch (place.mMode)
        {
            // These have no parent, so their position must be written each time; their rotation
            // stays that of the start.
            case EffectAttachMode.FollowNoRotation or EffectAttachMode.FollowNoRotationNoPerspective:
                effect!.Position = owner!.GetPosition() + offset;
                break;
            case EffectAttachMode.PartFollow:
                // With 0.05 seconds left and frames of 0.02, the third one lets go.
                partFollowTime -= GameClock.FrameTime;
                if (partFollowTime > 0)
                    break;
                effect!.Unparent();
                // Ends the countdown, and from now on SetScale also scales the node.
                place.mMode = EffectAttachMode.Spawn;
                break;
        }
    }
}
