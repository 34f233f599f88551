/*
 * Gives each device a bit of its own, so one value can hold both: Camera | Microphone is 3.
 */
namespace Kelmo.Engine;

[Flags]
public enum Authorisation
{
    Camera = 1,
    Microphone = 2,
}
