using Kelmo.Engine;

namespace Kelmo.Desktop;

/// <summary>Pictures that the player picks on this machine, and copies of them that fit the game.</summary>
internal static class PlayerPictures
{
    const int MostBytes = 1 << 28;
    const string Folder = "picked";

    /// <summary>The copy that the client may read; empty when there is none.</summary>
    public static string TakeIn(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return "";
        try
        {
            if (new FileInfo(path).Length > MostBytes)
                throw new IOException("it is too large");
            var copy = Path.Combine(Application.TemporaryPath, Folder, Path.GetFileName(path));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(path, copy, overwrite: true);
            return copy;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write($"The picture {path} cannot be taken: {exception.Message}", LogKind.Warning);
            return "";
        }
    }

    /// <summary>False when the source is no picture, or the copy cannot be written.</summary>
    public static bool SaveFitting(string source, string target, int maxWidth, int maxHeight)
    {
        try
        {
            if (new FileInfo(source).Length > MostBytes
                || PictureScaler.Fit(File.ReadAllBytes(source), maxWidth, maxHeight) is not { } picture)
                return false;
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.WriteAllBytes(target, picture);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write($"The picture {source} cannot be scaled: {exception.Message}", LogKind.Warning);
            return false;
        }
    }
}
