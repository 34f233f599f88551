/*
 * Names a clip's start and end as 0 and 1.
 */
namespace Kelmo;

public enum AnimCallbackPoint
{
    AnimStart = 0,
    AnimEnd = 1,
}
