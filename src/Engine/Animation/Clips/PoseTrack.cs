namespace Kelmo.Engine;

/// <summary>What a clip does to one bone.</summary>
/// <param name="path">Names from the animated object down to the bone; empty for the object itself.</param>
internal abstract class PoseTrack(string path)
{
    public string Path => path;

    /// <summary>Seconds.</summary>
    public abstract float Length { get; }

    public abstract BoneParts Parts { get; }

    /// <summary>Of its keys; a part of another track has none of its own.</summary>
    public virtual long HeldBytes => 0;

    /// <summary>Changes only what the track has keys for.</summary>
    public abstract void Sample(float time, ref BonePose pose);
}
