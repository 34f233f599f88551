namespace Kelmo.Lua;

/// <summary>The folders in which scripts may read and write files. They are asked for at every use: a client may move them.</summary>
public sealed class LuaFolders(Func<string> package, Func<string> storage)
{
    const int MaxLinks = 40;

    /// <summary>Neither is open to scripts.</summary>
    public static LuaFolders None { get; } = new(static () => "", static () => "");

    /// <summary>Where the file really lies once all links are followed; null outside the folders.</summary>
    public string? Find(string? path, bool forWriting)
    {
        if (string.IsNullOrEmpty(path) || path.Contains('\0'))
            return null;
        var links = 0;
        var file = Follow(Path.GetFullPath(path), ref links);
        return file is not null && (IsBelow(storage(), file) || (!forWriting && IsBelow(package(), file))) ? file : null;
    }

    static bool IsBelow(string folder, string file)
    {
        var links = 0;
        return folder.Length > 0
            && Follow(Path.GetFullPath(folder), ref links) is { } root
            && file.StartsWith(Path.TrimEndingDirectorySeparator(root) + Path.DirectorySeparatorChar, StringComparison.Ordinal);
    }

    static string? Follow(string path, ref int links)
    {
        if (Path.GetDirectoryName(path) is not { } parent)
            return path;
        if (Follow(parent, ref links) is not { } folder)
            return null;
        var place = Path.Combine(folder, Path.GetFileName(path));
        if (new FileInfo(place).LinkTarget is not { } target)
            return place;
        return ++links > MaxLinks ? null : Follow(Path.GetFullPath(target, folder), ref links);
    }
}
