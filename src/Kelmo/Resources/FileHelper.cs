namespace Kelmo;

/// <summary>Reads and writes whole files of the package and of persistent storage.</summary>
public static class FileHelper
{
    /// <summary>Makes the folder when it is missing.</summary>
    public static void WriteBytes(byte[] bytes, string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }
}
