/*
 * Ticks off the batch's paths as their downloads end, reports failures at once, and after the last
 * path calls the completion and releases both callbacks.
 */
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Files that scripts fetch together. They hear of each that fails, and of the end.</summary>
internal sealed class LuaDownloadBatch(IEnumerable<string> paths, LuaFunctionRef? fileFailed, LuaFunctionRef? completed)
{
    /// <summary>
    /// A path given twice is waited for once; case counts.
    /// </summary>
    readonly HashSet<string> waiting = new(paths, StringComparer.Ordinal);

    public void OnFileDone(DownloadTask task)
    {
        waiting.Remove(task.Path);
        // Should the failure callback throw, the last file still ends the batch.
        try
        {
            if (task.Result != DownloadResult.SUCCESS && LuaReference.IsSet(fileFailed))
                fileFailed!.Call(task.Path, task.Result);
        }
        finally
        {
            if (waiting.Count == 0)
                Complete();
        }
    }

    void Complete()
    {
        if (LuaReference.IsSet(completed))
            completed!.Call();
        completed?.Dispose();
        fileFailed?.Dispose();
    }
}
