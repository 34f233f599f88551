namespace Kelmo;

/// <summary>How long the template of an effect lives.</summary>
public enum EffectLoadScope
{
    /// <summary>Until the client ends.</summary>
    DontDestroyOnLoad = 0,

    /// <summary>Until the scene changes or nobody has asked for it in a while.</summary>
    DestroyOnLoad = 1,

    /// <summary>Like the one before, for an effect on a panel: it is shown whatever the budget says.</summary>
    UI = 2,
}
