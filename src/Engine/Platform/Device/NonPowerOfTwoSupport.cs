/*
 * Grades support for texture sizes beyond powers of two; SystemInfo reports Full.
 */
namespace Kelmo.Engine;

public enum NonPowerOfTwoSupport
{
    None = 0,
    Restricted = 1,
    Full = 2,
}
