namespace Kelmo.Engine;

/// <summary>A reflection probe and its share, 0 to 1. Scenes have none: reflections come from the settings.</summary>
public readonly record struct ProbeBlend(Component Probe, float Weight);
