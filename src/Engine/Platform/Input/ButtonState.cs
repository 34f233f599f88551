/*
 * Keeps whether a button is held, beside separate flags for press and release.
 */
namespace Kelmo.Engine;

internal struct ButtonState
{
    public bool IsHeld;
    public bool WasPressed;
    public bool WasReleased;
}
