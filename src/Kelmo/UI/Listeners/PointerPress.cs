using Kelmo.Engine;

namespace Kelmo;

/// <summary>One press of a pointer, which becomes long after a time. It stays long until the next one.</summary>
struct PointerPress
{
    bool isDown;
    float began;

    public bool IsLong { get; private set; }

    public void Begin() => (isDown, IsLong, began) = (true, false, GameClock.Time);

    /// <summary>True in one frame of a press at most.</summary>
    public bool BecomesLong(float duration)
    {
        if (!isDown || IsLong || GameClock.Time - began < duration)
            return false;
        IsLong = true;
        return true;
    }

    public void End() => isDown = false;

    public void Forget() => isDown = IsLong = false;
}
