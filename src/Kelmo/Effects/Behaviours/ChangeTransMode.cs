namespace Kelmo;

/// <summary>What of a part of an effect follows the ground.</summary>
public enum ChangeTransMode
{
    None = 0,
    Height = 1,

    /// <summary>Does nothing; effects may hold it, like the next one.</summary>
    Rotate = 2,

    Both = 3,
}
