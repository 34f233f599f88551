/*
 * Names kinds of machine; SystemInfo.DeviceType answers Desktop on all of them.
 */
namespace Kelmo.Engine;

public enum DeviceType
{
    Unknown = 0,
    Handheld = 1,
    Console = 2,
    Desktop = 3,
}
