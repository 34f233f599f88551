namespace Kelmo.Engine;

/// <summary>At a time of a clip, a method is called on the scripts of the animated object.</summary>
/// <param name="time">Seconds from the clip's start.</param>
public sealed class AnimationEvent(float time, string method, object? argument = null)
{
    public float Time => time;

    public string Method => method;

    public object? Argument => argument;
}
