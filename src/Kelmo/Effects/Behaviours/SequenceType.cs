namespace Kelmo;

/// <summary>Which tile of a material is seen.</summary>
public enum SequenceType
{
    /// <summary>One after the other.</summary>
    TimeSequence = 0,

    /// <summary>Any, by chance.</summary>
    TimeRandom = 1,

    /// <summary>Always the same.</summary>
    FixedFrame = 2,
}
