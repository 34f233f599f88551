namespace Kelmo;

/// <summary>What a request of the UI asks for.</summary>
public enum UIResKind
{
    /// <summary>The template of a panel's view.</summary>
    UIViewPrefab = 0,

    /// <summary>Another template, for a script.</summary>
    UIPrefab = 1,

    /// <summary>A sprite of an atlas.</summary>
    UIAtlas = 2,

    Texture = 3,
    StaticFont = 4,
}
