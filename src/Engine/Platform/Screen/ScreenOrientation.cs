/*
 * Numbers the ways a screen is held; an unset value means Auto.
 */
namespace Kelmo.Engine;

public enum ScreenOrientation
{
    Auto = 0,
    Portrait = 1,
    PortraitUpsideDown = 2,
    LandscapeLeft = 3,
    LandscapeRight = 4,
}
