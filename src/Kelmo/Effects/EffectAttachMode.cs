namespace Kelmo;

/// <summary>Where an effect appears, and what it does when its owner moves on.</summary>
public enum EffectAttachMode
{
    Spawn = 0,
    UserBone = 1,
    UserBoneNoRotation = 2,
    UserBoneFixedZeroRotation = 3,
    Follow = 4,
    FollowNoRotation = 5,
    PartFollow = 6,
    BoxColiderTop = 7,
    SpawnNoPerspective = 8,
    FollowNoRotationNoPerspective = 9,
    UserBoneNoFixedLocalScale = 10,
    FollowFixedLocalScale = 11,
    SpawnNoRotation = 12,
    Unknown = 13,
}
