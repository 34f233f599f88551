/*
 * Gives each axis its own bit: X | Z is 10.
 */
namespace Kelmo.Engine;

[Flags]
public enum AxisConstraint
{
    None = 0,
    X = 2,
    Y = 4,
    Z = 8,
    W = 16,
}
