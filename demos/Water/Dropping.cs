using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Falls from above, again and again.</summary>
public sealed class Dropping : ScriptComponent
{
    const float Seconds = 9;

    float next;

    /// <summary>Of those that fall one after the other.</summary>
    public int Number { get; set; }

    protected override void OnFrame()
    {
        if (GameClock.Time < next)
            return;
        next = GameClock.Time + (next > 0 ? Seconds : 1 + Number);
        Transform.SetPositionAndRotation(
            new Vector3(Number * 1.6f - 1.6f, 2.5f + Number, Number - 1), Maths.FromEuler(new Vector3(12, Number * 50, 8)));
        this.FindComponent<Rigidbody>()!.Velocity = Vector3.Zero;
    }
}
