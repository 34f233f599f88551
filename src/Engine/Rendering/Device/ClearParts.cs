/*
 * Names the parts of a target as bits: Depth and Stencil together are 6.
 */
namespace Kelmo.Engine;

[Flags]
internal enum ClearParts : byte
{
    None = 0,
    Colour = 1,
    Depth = 2,
    Stencil = 4,
    All = 7,
}
