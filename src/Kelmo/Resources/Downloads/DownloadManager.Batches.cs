using Kelmo.Lua;

namespace Kelmo;

/// <summary>Sets of files that scripts ask for.</summary>
public sealed partial class DownloadManager
{
    /// <summary>
    /// Fetches those files below the resource root that need it. Scripts hear of the start (bytes, paths), of each file
    /// that fails (path, result) and of the end; when nothing is needed, only of the end (all paths, no paths).
    /// </summary>
    public void DownloadBatchForLua(
        string[] paths, DownloadPriority priority,
        LuaFunctionRef? started, LuaFunctionRef? fileFailed, LuaFunctionRef? completed)
    {
        var all = paths.Select(ClientPaths.ResourceUrl).Select(ClientPaths.NormalizePath).Distinct().ToArray();
        var needed = new List<string>();
        var size = CollectNeededDownloads(all, needed);
        ClientLog.Info("Scripts ask for {0} files; {1} need a download", all.Length, needed.Count);
        if (needed.Count == 0)
        {
            if (LuaReference.IsSet(completed))
                completed!.Call(all, Array.Empty<string>());
            return;
        }

        if (LuaReference.IsSet(started))
            started!.Call((double)size, needed.ToArray());
        var batch = new LuaDownloadBatch(needed, fileFailed, completed);
        foreach (var path in needed)
            RequestDownload(path, priority, batch.OnFileDone);
    }

    /// <summary>
    /// Adds the normalised paths of the files that need a download, and answers the bytes that they take.
    /// </summary>
    public long CollectNeededDownloads(IEnumerable<string> paths, List<string> needed)
    {
        var size = 0L;
        foreach (var path in paths.Where(Index.LacksFile))
        {
            needed.Add(ClientPaths.NormalizePath(path));
            size += Server.GetServerFileSize(path);
        }

        return size;
    }
}
