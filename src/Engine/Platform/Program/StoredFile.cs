namespace Kelmo.Engine;

/// <summary>
/// Files that the program keeps for itself. Scripts may write beside them and over them, so one that nobody would have
/// written counts as damaged.
/// </summary>
public static class StoredFile
{
    const long Longest = 100 << 20;

    /// <summary>All of it; an <see cref="IOException"/> when it is too long.</summary>
    public static byte[] Read(string path) =>
        new FileInfo(path).Length <= Longest ? File.ReadAllBytes(path) : throw new IOException($"{path} is too long.");
}
