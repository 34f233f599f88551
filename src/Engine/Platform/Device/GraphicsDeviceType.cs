/*
 * Tells whether a graphics device exists: None without one, otherwise OpenGl.
 */
namespace Kelmo.Engine;

public enum GraphicsDeviceType
{
    None = 0,
    OpenGl = 1,
}
