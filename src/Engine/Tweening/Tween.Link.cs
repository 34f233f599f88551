/*
 * Lets the life of a scene object steer the tween: while a link is set, Advance calls FollowLink
 * before it moves, which compares Active with the state last seen and kills, pauses, plays or
 * restarts on a change.
 */
namespace Kelmo.Engine;

/// <content>The scene object whose life rules the tween.</content>
public abstract partial class Tween
{
    SceneObject? linked;
    TweenLink linkBehaviour;
    bool wasLinkActive;

    internal void SetLink(SceneObject scene, TweenLink behaviour)
    {
        linked = scene;
        linkBehaviour = behaviour;
        // The state at linking counts as seen, so linking to an inactive object does not pause the
        // tween.
        wasLinkActive = scene.Active;
    }

    void FollowLink()
    {
        if (linked == null)
        {
            Kill();
            return;
        }

        var isLinkActive = linked.Active;
        if (isLinkActive == wasLinkActive)
            return;
        wasLinkActive = isLinkActive;
        // The last test rests on the order of TweenLink: of the kinds left, those up to
        // PauseOnDisableRestartOnEnable pause, later ones do not.
        if (isLinkActive)
            OnLinkEnabled();
        else if (linkBehaviour == TweenLink.KillOnDisable)
            Kill();
        else if (linkBehaviour <= TweenLink.PauseOnDisableRestartOnEnable)
            Pause();
    }

    void OnLinkEnabled()
    {
        if (linkBehaviour is TweenLink.PauseOnDisablePlayOnEnable or TweenLink.PlayOnEnable)
            Play();
        else if (linkBehaviour is TweenLink.PauseOnDisableRestartOnEnable or TweenLink.RestartOnEnable)
            Restart(true);
    }
}
