/*
 * Selects which mesh Image builds and how ImageFill cuts a filled one.
 */
namespace Kelmo.Engine;

public enum ImageKind
{
    Simple = 0,
    Sliced = 1,
    Tiled = 2,
    Filled = 3,
}

public enum FillMethod
{
    Horizontal = 0,
    Vertical = 1,
    Radial90 = 2,
    Radial180 = 3,
    Radial360 = 4,
}
