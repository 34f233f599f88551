namespace Kelmo.Packer;

/// <summary>One packs into a folder at a time; the next one waits.</summary>
internal static class OutputLock
{
    /// <summary>What the system answers when somebody else has the file.</summary>
    const int Taken = 11;

    public static IDisposable Take(string folder)
    {
        Directory.CreateDirectory(folder);
        for (var isWaiting = false; ; Thread.Sleep(100))
        {
            try
            {
                return new FileStream(Path.Combine(folder, "lock"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException exception) when (exception.HResult == Taken)
            {
                if (!isWaiting)
                    Console.Error.WriteLine($"Another run packs into {folder}; this one follows.");
                isWaiting = true;
            }
        }
    }
}
