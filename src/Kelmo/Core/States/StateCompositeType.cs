namespace Kelmo;

public enum StateCompositeType
{
    /// <summary>A state of a layer.</summary>
    SCT_NORMAL = 0,

    /// <summary>A state inside a compose state.</summary>
    SCT_SUB = 1,

    /// <summary>A state of a layer that holds others and remembers which of them was active.</summary>
    SCT_COMPOSE = 2,
}
