using Kelmo.Engine;

namespace Kelmo;

/// <summary>Base of what plays from a beginning to an end, which it can tell somebody.</summary>
public abstract class NcEffectAniBehaviour : NcEffectBehaviour
{
    /// <summary>Called on the receiver, with this component.</summary>
    public string m_OnEndAniFunction = "OnEndAnimation";

    SceneObject? receiver;

    public bool IsAnimationEnded { get; private set; }

    public void SetEndMessageReceiver(SceneObject? target) => receiver = target;

    protected override void OnEnabled()
    {
        IsAnimationEnded = false;
        base.OnEnabled();
    }

    /// <summary>Only the first end counts.</summary>
    protected void EndAnimation()
    {
        if (IsAnimationEnded)
            return;
        IsAnimationEnded = true;
        receiver.OrNull()?.SendMessage(m_OnEndAniFunction, this, MessageOptions.DontRequireReceiver);
    }
}
