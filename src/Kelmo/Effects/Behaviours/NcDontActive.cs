namespace Kelmo;

/// <summary>Its object is there for authors alone, and is never seen in the game.</summary>
public sealed class NcDontActive : NcEffectBehaviour
{
    protected override void Begin() => EndObject();
}
