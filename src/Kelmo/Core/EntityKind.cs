namespace Kelmo;

/// <summary>What a scene entity stands for.</summary>
public enum EntityKind
{
    Invalid = -1,
    MainRole = 0,
    OtherRole = 1,
    NPC = 2,
    Monster = 3,
    AnimItem = 4,
    Item = 5,
    FX = 6,
    Weapon = 7,
    Mount = 8,
    Pet = 9,
    Wing = 10,
    Sprite = 11,
    Soldier = 12,
    Yujian = 13,
    God = 14,
    Unknown = 15,
    AnimalSoul = 16,
}
