namespace Kelmo.Engine;

/// <summary>A clip under a name that a clip player plays it by.</summary>
internal struct NamedClip
{
    /// <summary>None: the clip's own.</summary>
    public string? Name;

    public AnimationClip? Clip;
}
