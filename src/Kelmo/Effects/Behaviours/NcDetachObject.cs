using Kelmo.Engine;

namespace Kelmo;

/// <summary>Kept for effects that hold one: <see cref="NcDetachParent"/> knows its parent itself.</summary>
public sealed class NcDetachObject : NcEffectBehaviour
{
    public SceneObject? mLinkedObject;
}
