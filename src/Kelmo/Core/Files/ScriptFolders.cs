using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Scripts come over the network: whatever road their paths take, they read below the package and the storage folder
/// only, and write below the latter.
/// </summary>
static class ScriptFolders
{
    const int MostBytes = 1 << 28;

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

    /// <summary>Films are named by bundles and panels too, which come from the same places.</summary>
    internal static void GuardFilms() => ApplicationHost.FindFilm = static path => Rule.Find(path, forWriting: false);

    /// <summary>The folder as it was checked. Raises an error for one whose files scripts may not touch.</summary>
    internal static string FindFolder(string folder, bool forWriting) =>
        Path.GetDirectoryName(Rule.Find(Path.Combine(folder, "file"), forWriting))
            ?? throw new UnauthorizedAccessException($"Scripts may not use the folder {folder}");

    internal static bool Exists(string? path) => File.Exists(Rule.Find(path, forWriting: false));

    /// <summary>
    /// A file that scripts may read, or none after a line in the log. It is opened within the call: whoever looked the path
    /// up again later might be led elsewhere.
    /// </summary>
    internal static FileStream? Open(string? path)
    {
        var trouble = "there is none that scripts may read";
        try
        {
            if (Rule.Find(path, forWriting: false) is { } found && File.Exists(found))
            {
                // It may be a log that is still being written.
                var file = new FileStream(found, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
                if (file.Length <= MostBytes)
                    return file;
                file.Dispose();
                trouble = "it is too large";
            }
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            trouble = exception.Message;
        }

        ClientLog.Info("The file {0} is not read: {1}", path, trouble);
        return null;
    }

    /// <summary>The whole file, under the same conditions.</summary>
    internal static byte[]? Read(string? path) => Open(path) is { } file ? TakeAll(file) : null;

    /// <summary>Reads what was opened, and closes it. Any thread.</summary>
    internal static byte[] TakeAll(FileStream file)
    {
        using (file)
        {
            var bytes = new byte[file.Length];
            return bytes[..file.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false)];
        }
    }
}
