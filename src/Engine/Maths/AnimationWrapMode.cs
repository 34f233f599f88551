namespace Kelmo.Engine;

/// <summary>What a curve or clip does outside its keys. The numbers are fixed: scripts pass them.</summary>
public enum AnimationWrapMode
{
    Default = 0,
    Once = 1,
    Loop = 2,
    PingPong = 4,
    HoldEnd = 8,
}
