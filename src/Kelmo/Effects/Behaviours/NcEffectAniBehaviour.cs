using Kelmo.Engine;

namespace Kelmo;

/// <summary>Base of what plays from a beginning to an end, which it can tell somebody.</summary>
public abstract class NcEffectAniBehaviour : NcEffectBehaviour
{
    /// <summary>Called on the receiver, with this component.</summary>
    public string m_OnEndAniFunction = "OnEndAnimation";

    readonly RendererWait wait = new();
    SceneObject? receiver;

    public bool IsAnimationEnded { get; private set; }

    public void SetEndMessageReceiver(SceneObject? target) => receiver = target;

    protected override void OnEnabled()
    {
        IsAnimationEnded = false;
        base.OnEnabled();
    }

    /// <summary>After its end it can play again.</summary>
    protected void ResetAnimation() => IsAnimationEnded = false;

    protected override void OnDisabled() => ShowRenderer();

    /// <summary>While it has not begun.</summary>
    protected void HideRenderer() => wait.Begin(SceneObject);

    protected void ShowRenderer() => wait.End();

    /// <summary>Only the first end counts.</summary>
    protected void EndAnimation()
    {
        if (IsAnimationEnded)
            return;
        IsAnimationEnded = true;
        receiver.OrNull()?.SendMessage(m_OnEndAniFunction, this, MessageOptions.DontRequireReceiver);
    }
}
