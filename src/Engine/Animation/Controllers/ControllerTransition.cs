namespace Kelmo.Engine;

/// <summary>A way from one state to another that is taken by itself.</summary>
public sealed class ControllerTransition(string to)
{
    public string To => to;

    /// <summary>None: from every other state.</summary>
    public string? From { get; init; }

    /// <summary>Seconds of the fade.</summary>
    public float Duration { get; init; } = 0.1f;

    /// <summary>Not before so much of the state's length has played; 1 is its end.</summary>
    public float After { get; init; }

    /// <summary>All must hold.</summary>
    public ControllerCondition[] Conditions { get; init; } = [];
}
