namespace Kelmo.Engine;

/// <summary>When a queued clip begins.</summary>
public enum AnimationQueueMode
{
    AfterOthers = 0,
    AtOnce = 1,
}
