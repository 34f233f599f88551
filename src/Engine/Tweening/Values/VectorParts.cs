/*
 * Bit flags that choose which components of a vector a tween changes.
 */
namespace Kelmo.Engine;

[Flags]
internal enum VectorParts
{
    X = 1,
    Y = 2,
    Z = 4,
    W = 8,
    All = X | Y | Z | W,
}
