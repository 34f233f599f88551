using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Scripts come over the network: whatever road their paths take, they read below the package and the storage folder
/// only, and write below the latter.
/// </summary>
static class ScriptFolders
{
    static readonly ClientValue<string> package = new("");
    static readonly ClientValue<string> storage = new("");

    internal static LuaFolders Rule { get; } = new(static () => Package, static () => Storage);

    internal static string Package
    {
        get => package.Value;
        set => package.Value = value;
    }

    internal static string Storage
    {
        get => storage.Value;
        set => storage.Value = value;
    }

    /// <summary>Raises an error for a folder whose files scripts may not touch.</summary>
    internal static string CheckFolder(string folder, bool forWriting) =>
        Rule.Find(Path.Combine(folder, "file"), forWriting) != null
            ? folder
            : throw new UnauthorizedAccessException($"Scripts may not use the folder {folder}");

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
