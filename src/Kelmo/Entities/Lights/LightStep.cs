using Kelmo.Engine;

namespace Kelmo;

/// <summary>One light of a chain.</summary>
sealed class LightStep
{
    /// <summary>Null when the model has none of that name: the step stays dark.</summary>
    public Transform? Bone { get; init; }

    public LightState State { get; set; }

    public EntityEffect? Light { get; set; }

    /// <summary>Brings the line to the step before.</summary>
    public EntityEffect? Link { get; set; }

    public LineRenderer? Line { get; set; }
}
