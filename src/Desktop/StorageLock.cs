namespace Kelmo.Desktop;

/// <summary>Keeps a second client from a storage folder: they would overwrite each other's files.</summary>
internal sealed class StorageLock : IDisposable
{
    // How the system says that somebody else holds the file.
    const int WouldBlock = 11;

    readonly FileStream file;

    public StorageLock(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            file = new FileStream(Path.Combine(folder, "in_use"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
        }
        catch (IOException exception) when (exception.HResult == WouldBlock)
        {
            throw new IOException($"Another client keeps its files in {folder}; --storage DIR gives this one its own");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            throw new IOException(
                $"The client cannot keep its files in {folder}: {exception.Message} --storage DIR names another folder");
        }
    }

    public void Dispose() => file.Dispose();
}
