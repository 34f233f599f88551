using Kelmo.Engine;

namespace Kelmo;

/// <summary>Empties folders that the client has written, and no others, whoever asks.</summary>
public static class ClientFolder
{
    const int Attempts = 20;
    const int PauseMilliseconds = 50;

    /// <summary>
    /// False for a folder outside the client's storage, or one that is reached through a link, and when something stays.
    /// </summary>
    public static bool TryEmpty(string? path)
    {
        if (string.IsNullOrEmpty(path) || !IsOwn(Path.TrimEndingDirectorySeparator(Path.GetFullPath(path))))
            return false;
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                Empty(new DirectoryInfo(path));
                return true;
            }
            catch (IOException) when (attempt < Attempts)
            {
                // Downloads that are just ending still write there.
                Thread.Sleep(PauseMilliseconds);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                ClientLog.Error("{0} cannot be emptied: {1}", path, exception.Message);
                return false;
            }
        }
    }

    static void Empty(DirectoryInfo folder)
    {
        foreach (var entry in folder.EnumerateFileSystemInfos())
        {
            // A link goes itself, not what it leads to.
            if (entry is DirectoryInfo { LinkTarget: null } inner)
                inner.Delete(recursive: true);
            else
                entry.Delete();
        }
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
