namespace Kelmo.Engine;

/// <summary>What a tween does when its linked scene object is switched off and on. All of them die with the object.</summary>
public enum TweenLink
{
    PauseOnDisable = 0,
    PauseOnDisablePlayOnEnable = 1,
    PauseOnDisableRestartOnEnable = 2,
    PlayOnEnable = 3,
    RestartOnEnable = 4,
    KillOnDisable = 5,
    KillOnDestroy = 6,
}
