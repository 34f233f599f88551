/*
 * Numbers the three desktop systems, with Linux as the value of an unset field.
 */
namespace Kelmo.Engine;

public enum RuntimePlatform
{
    Linux = 0,
    Windows = 1,
    MacOs = 2,
}
