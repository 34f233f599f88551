/*
 * Tells Toggle whether its graphic fades or changes at once.
 */
namespace Kelmo.Engine;

public enum ToggleTransition
{
    None = 0,
    Fade = 1,
}
