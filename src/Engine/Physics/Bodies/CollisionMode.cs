namespace Kelmo.Engine;

public enum CollisionMode
{
    /// <summary>
    /// Looks at each step's end only: very fast bodies pass through thin ones, but not through the front of a mesh.
    /// </summary>
    Discrete = 0,

    /// <summary>Also looks at the way there.</summary>
    Continuous = 1,
}
