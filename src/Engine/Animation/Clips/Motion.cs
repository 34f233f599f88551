using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Something that can be played. No motion carries a body through the world: callers move their objects.
/// </summary>
public abstract class Motion : EngineObject
{
    private protected Motion()
    {
    }

    public float AverageDuration => Seconds;

    public float AverageAngularSpeed => 0;

    public Vector3 AverageSpeed => Vector3.Zero;

    public float ApparentSpeed => 0;

    public bool IsLooping => Repeats;

    public bool IsLegacy { get; private protected set; }

    public bool IsHumanMotion => false;

    private protected abstract float Seconds { get; }

    private protected abstract bool Repeats { get; }
}
