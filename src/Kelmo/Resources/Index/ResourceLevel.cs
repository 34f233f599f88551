namespace Kelmo;

/// <summary>
/// How much of the game's content a client holds. Files of the server's manifest have their level on this scale.
/// </summary>
public enum ResourceLevel
{
    RLT_BASE = 0,
    RLT_MINI = 1,
    RLT_IOS_MUST = 20,
    RLT_MINI2 = 30,
    RLT_ANDROID_MUST = 50,
    RLT_PART = 100,
    RLT_PRIOR = 101,
    RLT_FULL_1 = 1000,
    RLT_FULL_2 = 2000,
    RLT_FULL_3 = 9999,
}
