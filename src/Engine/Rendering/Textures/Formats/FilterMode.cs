/*
 * Names how textures are filtered; a field left unset means Bilinear.
 */
namespace Kelmo.Engine;

public enum FilterMode
{
    Bilinear = 0,
    Point = 1,
    Trilinear = 2,
}
