namespace Kelmo.Engine;

/// <summary>There is one picture for both eyes.</summary>
public enum Eye
{
    Left = 0,
    Right = 1,
    Mono = 2,
}
