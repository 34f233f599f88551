namespace Kelmo;

/// <summary>Which of an effect's parts are left out, by the suffixes of their names.</summary>
public enum EffectHideLevel
{
    /// <summary>The finest details.</summary>
    HideHighLevel = 0,

    /// <summary>All details.</summary>
    HideMiddleLevel = 1,
    NotHide = 2,
    NotPlay = 3,
}
