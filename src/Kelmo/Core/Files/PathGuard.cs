namespace Kelmo;

/// <summary>
/// Keeps names that come from outside (manifests, archives, addresses, messages, scripts) under the folder they are
/// meant for. Both kinds of slashes separate, leading ones mean the folder itself.
/// </summary>
public static class PathGuard
{
    /// <summary>True unless the path climbs out of the folder it is relative to, at its end or on its way.</summary>
    public static bool StaysInside(ReadOnlySpan<char> relativePath)
    {
        if (relativePath.Contains('\0'))
            return false;
        if (!relativePath.Contains("..", StringComparison.Ordinal))
            return true;
        var depth = 0;
        foreach (var range in relativePath.SplitAny('/', '\\'))
        {
            var part = relativePath[range];
            if (part is "..")
                depth--;
            else if (part is not "" and not ".")
                depth++;
            if (depth < 0)
                return false;
        }

        return true;
    }

    /// <summary>Raises an <see cref="InvalidDataException"/> for a path that leaves its folder.</summary>
    public static void Check(string relativePath)
    {
        if (!StaysInside(relativePath))
            throw new InvalidDataException($"The path '{relativePath}' leaves its folder.");
    }

    /// <summary>
    /// The full path of a file under a folder; raises an <see cref="InvalidDataException"/> when it is not.
    /// </summary>
    public static string Combine(string folder, string relativePath)
    {
        Check(relativePath);
        return Path.Combine(folder, relativePath.Replace('\\', '/').TrimStart('/'));
    }

    /// <summary>True for a plain name that means one file in whatever folder it is put.</summary>
    public static bool IsFileName(ReadOnlySpan<char> name) =>
        name is not "" and not "." and not ".." && name.IndexOfAny("/\\\0") < 0;

    /// <summary>The decoded last part of an address without query and fragment; null when it is no file name.</summary>
    public static string? FileNameOf(string address)
    {
        var end = address.AsSpan().IndexOfAny('?', '#');
        var path = end < 0 ? address : address[..end];
        var name = Uri.UnescapeDataString(path[(path.LastIndexOf('/') + 1)..]);
        return IsFileName(name) ? name : null;
    }
}
