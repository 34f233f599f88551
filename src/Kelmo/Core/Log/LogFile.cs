using System.Text;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// A log file that any thread writes. The first line of a run starts it afresh, and every line is in the file when the
/// call returns, so that it outlives a crash. Trouble with the file never reaches whoever logs. Of a long log only the end
/// stays.
/// </summary>
internal sealed class LogFile(string path)
{
    const int MostBytes = 16 << 20;
    const int LongestLine = 1 << 20;

    static readonly Dictionary<string, LogFile> Shared = [];

    readonly Lock gate = new();
    byte[] line = new byte[4096];
    FileStream? file;
    bool opened;

    /// <summary>One writer a path for the whole process: two would overwrite each other.</summary>
    public static LogFile At(string path)
    {
        lock (Shared)
        {
            if (!Shared.TryGetValue(path, out var found))
                Shared.Add(path, found = new LogFile(path));
            return found;
        }
    }

    /// <summary>
    /// Lets go of all shared files, so that their folder can be emptied. The next line starts its file anew.
    /// </summary>
    public static void CloseAll()
    {
        lock (Shared)
        {
            foreach (var file in Shared.Values)
                file.Close();
        }
    }

    /// <summary>Keeps a file of the run before under another name.</summary>
    public static void Keep(string path, string copy)
    {
        try
        {
            if (File.Exists(path))
                File.WriteAllBytes(copy, ReadEnd(path, MostBytes));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write($"The last log could not be kept: {exception.Message}", LogKind.Warning);
        }
    }

    /// <summary>The last lines, as many as fit.</summary>
    public static byte[] ReadEnd(string path, int mostBytes)
    {
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 0);
        var isCut = file.Length > mostBytes;
        if (isCut)
            file.Position = file.Length - mostBytes;
        var bytes = new byte[file.Length - file.Position];
        var end = bytes.AsSpan(0, file.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false));
        return end[(isCut ? end.IndexOf((byte)'\n') + 1 : 0)..].ToArray();
    }

    public void WriteLine(string text)
    {
        if (text.Length > LongestLine)
            text = text[..LongestLine];
        lock (gate)
        {
            if (!opened)
                Open();
            if (file == null)
                return;
            var size = Encoding.UTF8.GetMaxByteCount(text.Length) + 1;
            if (line.Length < size)
                line = new byte[size];
            var length = Encoding.UTF8.GetBytes(text, line);
            line[length] = (byte)'\n';
            try
            {
                file.Write(line, 0, length + 1);
                if (file.Position > MostBytes)
                    Shorten();
            }
            catch (IOException)
            {
                // A full disk must not stop the game; the next line tries again.
            }
        }
    }

    public void Close()
    {
        lock (gate)
        {
            file?.Dispose();
            file = null;
            opened = false;
        }
    }

    /// <summary>Goes on behind the last half.</summary>
    void Shorten()
    {
        try
        {
            using var half = new StagedFile(path);
            half.Stream.Write(ReadEnd(path, MostBytes / 2));
            half.Finish();
            var whole = file;
            file = Open(FileMode.Append);
            whole!.Dispose();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Somebody has deleted it, or the disk is full.
            file!.SetLength(0);
            file.Position = 0;
        }
    }

    FileStream Open(FileMode mode) =>
        new(path, mode, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);

    void Open()
    {
        opened = true;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            file = Open(FileMode.Create);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write($"The log file could not be opened: {exception.Message}", LogKind.Warning);
        }
    }
}
