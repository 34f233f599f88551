namespace Kelmo;

/// <summary>What ends the effect of an entity.</summary>
public enum EffectKind
{
    /// <summary>The entity's next animation.</summary>
    AnimFx = 0,

    /// <summary>Whoever wanted it. It repeats until then.</summary>
    StaticFx = 1,

    /// <summary>Nothing: the entity does not keep it.</summary>
    DynamicFx = 2,

    /// <summary>Its own end.</summary>
    PlayOnceFx = 3,

    /// <summary>Whoever wanted it.</summary>
    None = 4,
}
