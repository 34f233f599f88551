namespace Kelmo;

/// <summary>
/// Writes a file beside its place and moves it there when it is complete, so that a killed run leaves no half file. A
/// second writer of the same file gets an <see cref="IOException"/>.
/// </summary>
internal sealed class StagedFile : IDisposable
{
    const string Suffix = ".part";

    readonly string path;
    bool isFinished;

    public StagedFile(string path)
    {
        this.path = path;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        Stream = new FileStream(path + Suffix, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
    }

    public FileStream Stream { get; }

    /// <summary>Moves before it closes: until then, the lock keeps others from the file.</summary>
    public void Finish()
    {
        File.Move(path + Suffix, path, overwrite: true);
        isFinished = true;
    }

    public void Dispose()
    {
        if (!isFinished)
            File.Delete(path + Suffix);
        Stream.Dispose();
    }
}
