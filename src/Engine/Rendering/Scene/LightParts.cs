namespace Kelmo.Engine;

/// <summary>What lights a scene beside its sun and its ambient colours. Only programs that are asked for it know of it.</summary>
[Flags]
internal enum LightParts : byte
{
    None = 0,
    Lamps = 1,
    Shadows = 2,
    All = 3,

    /// <summary>No light and no colours: only depths, for shadows.</summary>
    Casting = 4,
}
