namespace Kelmo;

/// <summary>Kinds of tracked objects. A kind selects radii and callbacks, nothing else.</summary>
public enum AoiType
{
    MainRole = 1,
    NPC = 2,
    Door = 3,
    SceneEffect = 4,
    ScenePrefab = 5,
    JumpPointEffect = 6,
    JiGuanMen = 7,
    UVScrollGrass = 8,
    MarriageDrop = 9,
    MarriageDropZone = 10,
    SceneJiGuanEffect = 11,
    SupermanStatus = 12,
    HugeSceneEffect = 13,
    EffectAI = 14,
    ArmyWarZoneMonster = 15,
    Reserve3 = 16,
    Reserve4 = 17,
    Reserve5 = 18,
    Reserve6 = 19,
    Reserve7 = 20,
    Reserve8 = 21,
    Reserve9 = 22,
    AoiCount = 23,
}
