namespace Kelmo;

/// <summary>What grows fainter or stronger.</summary>
public enum AlphaTargetType
{
    /// <summary>The colours of vertices.</summary>
    MeshColor = 0,

    MaterialColor = 1,
}
