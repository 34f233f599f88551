using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Kelmo.Desktop;

/// <summary>
/// Keeps a second client from a storage folder: they would overwrite each other's files. The folder itself is locked, as
/// scripts may delete whatever lies in it.
/// </summary>
internal sealed partial class StorageLock : IDisposable
{
    const int ReadOnly = 0, CloseForChildren = 0x80000;
    const int Exclusive = 2, AtOnce = 4;

    // How the system says that somebody else holds the folder. Some network folders cannot be locked at all.
    const int WouldBlock = 11;

    readonly SafeFileHandle handle;

    public StorageLock(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            var sample = Path.Combine(folder, "in_use");
            new FileStream(sample, FileMode.Create, FileAccess.Write, FileShare.None, 0, FileOptions.DeleteOnClose).Dispose();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new IOException(
                $"The client cannot keep its files in {folder}: {exception.Message} --storage DIR names another folder");
        }

        handle = Open(folder, ReadOnly | CloseForChildren);
        if (Lock(handle, Exclusive | AtOnce) == 0 || Marshal.GetLastPInvokeError() != WouldBlock)
            return;
        handle.Dispose();
        throw new IOException($"Another client keeps its files in {folder}; --storage DIR gives this one its own");
    }

    public void Dispose() => handle.Dispose();

    [LibraryImport("libc", EntryPoint = "open", StringMarshalling = StringMarshalling.Utf8)]
    private static partial SafeFileHandle Open(string path, int flags);

    [LibraryImport("libc", EntryPoint = "flock", SetLastError = true)]
    private static partial int Lock(SafeFileHandle handle, int operation);
}
