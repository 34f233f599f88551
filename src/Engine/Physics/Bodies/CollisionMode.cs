namespace Kelmo.Engine;

public enum CollisionMode
{
    /// <summary>Looks at each step's end only: very fast bodies pass through thin ones.</summary>
    Discrete = 0,

    /// <summary>Also looks at the way there.</summary>
    Continuous = 1,
}
