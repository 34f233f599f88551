namespace Kelmo.Tests;

/// <summary>For a while there is next to no room for what a player downloads.</summary>
sealed class FullDisk : IDisposable
{
    readonly string[] places;
    readonly Thread filler;
    volatile bool isOver;

    public FullDisk(GameWorld game)
    {
        places = [.. game.ServedFiles.Select(path => Path.Combine(game.Storage, path) + ".part"), Path.Combine(game.Storage, "storage_check")];
        foreach (var place in places)
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        filler = new Thread(Fill);
        filler.Start();
    }

    public void Dispose()
    {
        isOver = true;
        filler.Join();
        foreach (var place in places)
            if (new FileInfo(place).LinkTarget != null)
                File.Delete(place);
    }

    /// <summary>Whoever has failed to write there deletes what he has written.</summary>
    void Fill()
    {
        while (!isOver)
        {
            foreach (var place in places)
            {
                try
                {
                    if (!File.Exists(place))
                        File.CreateSymbolicLink(place, "/dev/full");
                }
                catch (IOException)
                {
                    // The client was faster.
                }
            }

            Thread.Sleep(1);
        }
    }
}
