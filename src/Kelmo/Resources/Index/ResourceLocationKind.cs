namespace Kelmo;

/// <summary>Where the current copy of a resource lies.</summary>
public enum ResourceLocationKind
{
    /// <summary>In the installed package.</summary>
    READ_STREAMINGASSETS = 0,

    /// <summary>In persistent storage.</summary>
    READ_PERSISTENTDATA = 1,

    RESOURCE_NOT_FOUND = 2,
}
