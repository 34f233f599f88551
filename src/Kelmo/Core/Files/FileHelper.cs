using System.IO.Compression;
using System.Text;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Reads and writes whole files of the package and of persistent storage. Trouble is logged and gives no bytes or
/// false. A written file shows under its name only when it is complete. Any thread.
/// </summary>
public static class FileHelper
{
    const int BlockLength = 4096;

    /// <summary>As the package stores them; null when it has no such file, or one that cannot be read.</summary>
    public static byte[]? ReadPackageBytes(string path)
    {
        try
        {
            return AndroidBridge.ReadPackageFile(ClientPaths.StripPathPrefix(ResourceCipherConfig.Current.RemapPath(path)));
        }
        catch (Exception exception) when (IsFileTrouble(exception))
        {
            ClientLog.Info("{0} cannot be read in the package: {1}", path, exception.Message);
            return null;
        }
    }

    /// <summary>Empty when the package has no such file.</summary>
    public static string ReadPackageText(string path) => TextOf(ReadPackageBytes(path));

    /// <summary>The persistent copy, else the package's.</summary>
    public static byte[]? ReadBytes(string path)
    {
        try
        {
            var copy = ClientPaths.PersistentPath(path);
            if (File.Exists(copy))
                return StoredFile.Read(copy);
        }
        catch (Exception exception) when (IsFileTrouble(exception))
        {
            ClientLog.Info("{0} is read from the package: {1}", path, exception.Message);
        }

        return ReadPackageBytes(path);
    }

    /// <summary>Empty when there is no such file.</summary>
    public static string ReadText(string path) => TextOf(ReadBytes(path));

    /// <summary>Makes the folder of a file when it is missing.</summary>
    public static bool EnsureDirectory(string fullPath) =>
        Try("No folder for " + fullPath, () => Directory.CreateDirectory(Path.GetDirectoryName(fullPath)!));

    public static bool WriteBytes(byte[] bytes, string fullPath) =>
        Try("Not written: " + fullPath, () => Write(bytes, fullPath));

    /// <summary>Copies through the buffer, from the stream's place to its end.</summary>
    public static bool WriteStream(Stream source, string fullPath, byte[]? buffer = null) =>
        Try("Not written: " + fullPath, () =>
        {
            buffer ??= new byte[BlockLength];
            using var file = new StagedFile(fullPath);
            for (int length; (length = source.Read(buffer)) > 0;)
                file.Stream.Write(buffer, 0, length);
            file.Finish();
        });

    public static bool WriteTextAt(string fullPath, string text) => WriteBytes(Encoding.UTF8.GetBytes(text), fullPath);

    /// <summary>Into persistent storage, like all that take a resource path.</summary>
    public static bool WriteBytesRelative(string path, byte[] bytes) =>
        Try("Not written: " + path, () => Write(bytes, ClientPaths.PersistentPath(path)));

    public static bool WriteTextRelative(string path, string text) =>
        WriteBytesRelative(path, Encoding.UTF8.GetBytes(text));

    /// <summary>Copies a file of the package as it is.</summary>
    public static bool CopyToPersistent(string path) =>
        ReadPackageBytes(path) is { } bytes && WriteBytesRelative(path, bytes);

    /// <summary>Copies a bundle of the package and unmasks it.</summary>
    public static bool ReleaseFromPackage(string path, string targetPath)
    {
        if (ReadPackageBytes(path) is not { } bytes)
            return false;
        ResourceCipherConfig.Current.DecodeBundleBytes(bytes);
        return WriteBytesRelative(targetPath, bytes);
    }

    /// <summary>Copies a file of the package's folder, unless persistent storage has one already.</summary>
    public static bool ReleaseFile(string path, bool force) => Try("Not copied out: " + path, () =>
    {
        var target = ClientPaths.PersistentPath(path);
        if (force || !File.Exists(target))
            Join(target, [ClientPaths.StreamingAssetsPath(path)], overwrite: true);
    });

    public static bool CopyFile(string source, string target, bool overwrite) =>
        Try($"{source} is not copied to {target}", () => Join(target, [source], overwrite));

    /// <summary>In place of the target, when there is one.</summary>
    public static bool MoveFile(string source, string target) =>
        Try($"{source} is not moved to {target}", () => File.Move(source, target, overwrite: true));

    /// <summary>Makes one file of several, in their order.</summary>
    public static bool JoinParts(string target, Queue<string> parts, bool overwrite) =>
        Try("Not joined: " + target, () => Join(target, parts, overwrite));

    /// <summary>True as well when there is no such file.</summary>
    public static bool Delete(string fullPath) => Try("Not deleted: " + fullPath, () =>
    {
        if (File.Exists(fullPath))
            File.Delete(fullPath);
    });

    /// <summary>With all that is in it. True as well when there is no such folder.</summary>
    public static bool DeleteFolder(string fullPath) => Try("Not deleted: " + fullPath, () =>
    {
        if (Directory.Exists(fullPath))
            Directory.Delete(fullPath, recursive: true);
    });

    /// <summary>Deletes what killed runs have half written below a folder.</summary>
    internal static bool DeleteLeftOvers(string folder) => Try("Left over: " + folder, () =>
    {
        if (Directory.Exists(folder))
            StagedFile.DeleteLeftOvers(folder);
    });

    /// <summary>Unpacks a zip archive. Entries that would leave the folder end it.</summary>
    public static bool UnzipTo(string folder, string archivePath) => Try("Not unpacked: " + archivePath, () =>
    {
        Directory.CreateDirectory(folder);
        ZipFile.ExtractToDirectory(archivePath, folder, overwriteFiles: true);
    });

    static void Write(byte[] bytes, string fullPath)
    {
        using var file = new StagedFile(fullPath);
        file.Stream.Write(bytes);
        file.Finish();
    }

    static void Join(string target, IEnumerable<string> parts, bool overwrite)
    {
        if (!overwrite && File.Exists(target))
            throw new IOException("It exists already.");
        using var file = new StagedFile(target);
        foreach (var part in parts)
        {
            using var source = File.OpenRead(part);
            source.CopyTo(file.Stream);
        }

        file.Finish();
    }

    static string TextOf(byte[]? bytes) => Encoding.UTF8.GetString(bytes ?? []);

    static bool Try(string failure, Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception exception) when (IsFileTrouble(exception))
        {
            ClientLog.Info("{0}: {1}", failure, exception.Message);
            return false;
        }
    }

    static bool IsFileTrouble(Exception exception) =>
        exception is IOException or UnauthorizedAccessException or InvalidDataException or ArgumentException
            or NotSupportedException;
}
