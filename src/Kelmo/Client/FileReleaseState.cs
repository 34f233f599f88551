namespace Kelmo;

/// <summary>Copies bundles out of a package that hides them under other names.</summary>
public sealed class FileReleaseState
{
    static readonly string[] Releasable = ["res/model/", "res/effect/", "res/scene/", "res/ui/"];

    public static bool IsReleasablePath(string path)
    {
        path = ClientUtil.StripPathPrefix(path);
        return Array.Exists(Releasable, prefix => path.StartsWith(prefix, StringComparison.OrdinalIgnoreCase));
    }
}
