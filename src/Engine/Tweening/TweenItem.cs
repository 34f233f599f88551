namespace Kelmo.Engine;

/// <summary>Anything on the time line of a sequence.</summary>
public abstract class TweenItem
{
    /// <summary>Seconds from the start of the sequence.</summary>
    internal double ItemStart { get; set; }

    internal double ItemEnd { get; set; }
}
