using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets a part of an effect lie on the ground, however that slopes.</summary>
public sealed class EffectChangeTrans : ScriptComponent
{
    /// <summary>Metres from the middle of the effect, and the direction in degrees, as authors noted them.</summary>
    public float distance;

    public float angle;

    /// <summary>What other parts attach to the effect follows the ground in any case.</summary>
    public ChangeTransMode effectchange;

    /// <param name="height">Metres above the middle of the effect.</param>
    internal void ApplyHeight(float height)
    {
        Transform.LocalPosition = Transform.LocalPosition with { Y = 0 };
        Transform.Position += new System.Numerics.Vector3(0, height, 0);
    }
}
