using Kelmo.Engine;

namespace Kelmo;

/// <summary>The look of a bolt.</summary>
/// <param name="Segments">Points a metre.</param>
/// <param name="Noise">How far points stray, in metres.</param>
readonly record struct LinkStyle(Colour Colour, float StartWidth, float EndWidth, int Segments, float Noise);
