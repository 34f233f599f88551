namespace Kelmo.Engine;

/// <summary>The plane in which something would turn along its path. Path tweens move only, so it is kept and not used.</summary>
public enum PathMode
{
    Ignore = 0,
    Full3D = 1,
    TopDown = 2,
    SideView = 3,
}
