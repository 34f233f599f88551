/*
 * Packs the sample game into a folder beside the test binaries and copies it from there to where a
 * test wants it. A lock file lets one process at a time do so.
 */
using System.Diagnostics;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>The sample game is packed once, by the test that comes first; the others copy it and pack only their changes.</summary>
static class PackedSample
{
    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "sample");

    public static void CopyTo(string target)
    {
        // Held until the copy is done, so that no other process packs into the folder while it is
        // read.
        using var gate = Lock();
        Pack(Folder);
        Copy(Folder, target);
    }

    public static void Copy(string folder, string target)
    {
        foreach (var file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
        {
            var copy = target + file[folder.Length..];
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            // Throws if the file exists, so the target must not hold the same files yet.
            File.Copy(file, copy);
        }
    }

    public static void Pack(string target, params string[] changes)
    {
        string[] sources =
            [Path.Combine(AppContext.BaseDirectory, "Defaults"), Path.Combine(SampleGame.SourceFolder(), "../../../game"), .. changes];
        new GamePacker(new SourceFolder(sources), target, new PackOptions()).Pack();
    }

    /// <summary>Tests run in several processes.</summary>
    static FileStream Lock()
    {
        for (var clock = Stopwatch.StartNew(); ;)
        {
            try
            {
                // FileShare.None makes a second opening fail with an IOException, which is retried
                // until Patience.Limit and then thrown. Disposing the stream frees the lock; the
                // file stays.
                return new FileStream(Folder + ".lock", FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
            }
            catch (IOException) when (clock.Elapsed < Patience.Limit)
            {
                // Another process packs.
                Thread.Sleep(20);
            }
        }
    }
}
