namespace Kelmo.Engine;

/// <summary>Which other clips end when one begins.</summary>
public enum AnimationPlayMode
{
    StopSameLayer = 0,
    StopAll = 1,
}
