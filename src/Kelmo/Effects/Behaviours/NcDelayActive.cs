namespace Kelmo;

/// <summary>Does nothing; effects may hold one.</summary>
public sealed class NcDelayActive : NcEffectBehaviour
{
    public string NotAvailable = "This component does nothing.";
    public float m_fDelayTime;
    public bool m_bActiveRecursively = true;
    public float m_fParentDelayTime;
}
