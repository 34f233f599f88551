namespace Kelmo.Engine;

public enum WayStatus
{
    Complete = 0,

    /// <summary>Leads as near to the goal as one can get.</summary>
    Partial = 1,

    Invalid = 2,
}
