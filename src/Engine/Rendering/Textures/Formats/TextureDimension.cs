/*
 * Tells flat textures from cubes; CubeMap reports Cube, others may differ.
 */
namespace Kelmo.Engine;

public enum TextureDimension
{
    Flat = 0,
    Cube = 1,
}
