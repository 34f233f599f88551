using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Scripts come over the network: whatever road their paths take, they read below the package and the storage folder
/// only, and write below the latter.
/// </summary>
static class ScriptFolders
{
    internal static LuaFolders Rule { get; } =
        new(static () => ClientUtil.StreamingAssetsRoot, static () => ClientUtil.PersistentRoot);

    /// <summary>The file to send, or none after a line in the log.</summary>
    internal static string? FindToSend(string? path)
    {
        var file = Rule.Find(path, forWriting: false);
        if (File.Exists(file))
            return file;
        ClientLog.Info("There is no file {0} to send.", path);
        return null;
    }
}
