namespace Kelmo.Engine;

public partial class ScriptComponent
{
    /// <summary>
    /// A collider enters the trigger on this object, or this object's own collider enters a trigger. The same goes for
    /// the colliders below a rigid body on this object. Runs with the fixed steps.
    /// </summary>
    protected internal virtual void OnTriggerEnter(Collider other)
    {
    }

    /// <summary>At each further step until it leaves.</summary>
    protected internal virtual void OnTriggerStay(Collider other)
    {
    }

    /// <summary>Also when one of the two is switched off, but not when it is destroyed.</summary>
    protected internal virtual void OnTriggerExit(Collider other)
    {
    }

    /// <summary>Every frame while the left button, pressed on a collider of this object, stays down.</summary>
    protected internal virtual void OnPointerDrag()
    {
    }
}
