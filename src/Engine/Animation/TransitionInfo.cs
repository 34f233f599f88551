namespace Kelmo.Engine;

/// <summary>A fade between two states; all 0 when there is none.</summary>
/// <param name="Duration">Seconds.</param>
/// <param name="NormalisedTime">From 0 to 1.</param>
/// <param name="From">Hash of the state's name.</param>
/// <param name="To">Hash of the state's name.</param>
public readonly record struct TransitionInfo(float Duration, float NormalisedTime, int From, int To);
