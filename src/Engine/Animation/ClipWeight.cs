namespace Kelmo.Engine;

/// <summary>A clip that plays, and its part in what is seen.</summary>
public readonly record struct ClipWeight(AnimationClip Clip, float Weight);
