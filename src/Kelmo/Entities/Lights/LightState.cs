/*
 * Selects, through LightEffects.Of, which lasting effect a chain's step shows.
 */
namespace Kelmo;

enum LightState
{
    Dark,
    Next,
    Lit,
}
