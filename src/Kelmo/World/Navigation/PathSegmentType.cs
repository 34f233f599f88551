/*
 * Tells how a route segment is crossed; RegionMapReader casts script integers straight to these
 * values.
 */
namespace Kelmo;

public enum PathSegmentType
{
    MOVE = 0,
    JUMP = 1,
    CONTINUESJUMP = 2,
    SPECIALJUMP = 3,
}
