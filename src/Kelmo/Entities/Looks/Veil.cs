using Kelmo.Engine;

namespace Kelmo;

/// <summary>What lies over all materials of a renderer for a while. What is null is left to them.</summary>
/// <param name="Mark">That of monsters, from 0 to 1.</param>
/// <param name="Brightness">Times the light.</param>
/// <param name="Glow">Added to the light.</param>
/// <param name="GlowStrength">Times the glow.</param>
/// <param name="Tint">In place of their colour, but no less thin.</param>
readonly record struct Veil(float? Mark, float? Brightness, Colour? Glow, float GlowStrength, Colour? Tint);
