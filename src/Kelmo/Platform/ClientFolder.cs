using Kelmo.Engine;

namespace Kelmo;

/// <summary>Empties folders that the client has written, and no others, whoever asks.</summary>
public static class ClientFolder
{
    /// <summary>False for a folder outside the client's storage, or one that is reached through a link.</summary>
    public static bool TryEmpty(string? path)
    {
        if (string.IsNullOrEmpty(path) || !IsOwn(Path.TrimEndingDirectorySeparator(Path.GetFullPath(path))))
            return false;
        foreach (var entry in new DirectoryInfo(path).EnumerateFileSystemInfos())
        {
            // A link goes itself, not what it leads to.
            if (entry is DirectoryInfo { LinkTarget: null } folder)
                folder.Delete(recursive: true);
            else
                entry.Delete();
        }

        return true;
    }

    static bool IsOwn(string path)
    {
        string[] roots = [Path.GetFullPath(Application.PersistentPath), Path.GetFullPath(Application.TemporaryPath)];
        for (var folder = path; folder != null && Directory.Exists(folder); folder = Path.GetDirectoryName(folder))
        {
            if (roots.Contains(folder))
                return true;
            if (new DirectoryInfo(folder).LinkTarget != null)
                return false;
        }

        return false;
    }
}
