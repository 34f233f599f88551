using Kelmo.Engine;

namespace Kelmo;

/// <summary>Where an effect comes from.</summary>
/// <param name="Template">As content names it.</param>
/// <param name="Maker">The effect that attached this one; null for one that scripts play.</param>
/// <param name="IsAtOnce">It was attached in the moment in which its maker began.</param>
readonly record struct EffectOrigin(SceneObject Template, EffectInstance? Maker, bool IsAtOnce);
