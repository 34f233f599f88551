/*
 * Has Unknown as its only value, which Input.Orientation returns.
 */
namespace Kelmo.Engine;

public enum DeviceOrientation
{
    Unknown = 0,
}
