namespace Kelmo;

/// <summary>How the package stores its resources: names, keys, offsets.</summary>
public static class ResourceCipherConfig
{
    /// <summary>The name under which the package stores a path.</summary>
    public static string RemapPath(string path) => path;
}
