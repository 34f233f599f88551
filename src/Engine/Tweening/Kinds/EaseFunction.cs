namespace Kelmo.Engine;

/// <summary>Gives the fraction of the way, 0 to 1, that is done after a time; other values shoot over the ends.</summary>
public delegate float EaseFunction(float elapsed, float duration, float overshootOrAmplitude, float period);
