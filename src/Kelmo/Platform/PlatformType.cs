/*
 * Names platforms by fixed numbers; 1 and 2 have no name.
 */
namespace Kelmo;

public enum PlatformType
{
    WINDOWS = 0,
    ANDROID = 3,
    IPHONE = 4,
    IPAD = 5,
    UNKNOW = 6,
}
