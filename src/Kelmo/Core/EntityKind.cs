namespace Kelmo;

/// <summary>What a scene entity stands for. Scripts pass the numbers; others are free for their own kinds.</summary>
public enum EntityKind
{
    Invalid = -1,

    /// <summary>The player's own figure.</summary>
    MainRole = 0,
    OtherRole = 1,
    NPC = 2,
    Monster = 3,
    Item = 5,
    Weapon = 7,
    Mount = 8,
    Pet = 9,
    Wing = 10,

    /// <summary>Somebody small who goes with a player.</summary>
    Sprite = 11,

    /// <summary>Carries a player like a mount.</summary>
    FlyingSword = 13,
    God = 14,
}
