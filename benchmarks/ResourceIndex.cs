/*
 * Writes two identical manifests and records 100,000 downloaded paths under a temporary folder,
 * then times opening the index and looking paths up. Run closes and opens the index five times,
 * then hands two kinds of look-up to Measure. Times come from ThreadClock, so work done on other
 * threads is not in them.
 */
using System.Diagnostics;
using System.Text.Json;

namespace Kelmo.Benchmarks;

/// <summary>
/// An installation of 100,000 files: opening the index and both manifests below 500 ms, one look-up among the files of
/// a scene below 200 ns.
/// </summary>
public static class ResourceIndex
{
    const int Count = 100_000;
    const int SceneFiles = 1000;

    public static void Run()
    {
        // One folder serves as both roots, so the Delete at the end can clear away what was
        // written under either.
        var folder = Directory.CreateTempSubdirectory("kelmo-index-");
        (ClientPaths.PersistentRoot, ClientPaths.StreamingAssetsRoot) = (folder.FullName, folder.FullName);
        var paths = Enumerable.Range(0, Count).Select(static i => $"/res/model/part{i % 100}/{i}.ab").ToArray();
        const string Md5 = "0123456789abcdef0123456789abcdef";
        var file = new { priority = 50, md5 = Md5, version = 3, size = 123456 };
        var files = paths.ToDictionary(static path => path, _ => file);
        foreach (var manifest in (string[])[PackageLayout.PackageManifest, PackageLayout.ServerManifest])
            FileHelper.WriteBytesRelative(manifest, JsonSerializer.SerializeToUtf8Bytes(files));
        var index = ResourceIndexManager.Current;
        index.Init();
        foreach (var path in paths)
            index.RecordDownloaded(path, 3, Md5);

        for (var run = 0; run < 5; run++)
        {
            // The index is already open here, from the set-up or from the run before, so it is
            // closed first to make Init open it anew.
            index.CloseDatabase();
            var begin = ThreadClock.Milliseconds;
            index.Init();
            var opened = ThreadClock.Milliseconds - begin;
            ServerFileList.Current.LoadServerManifest();
            // Counted from the same begin as the index, so the second figure includes the first.
            var all = ThreadClock.Milliseconds - begin;
            Console.WriteLine($"index and package manifest {opened:f0} ms, with the server's {all:f0} ms");
        }

        // The fixed seed repeats the same order. The scene then goes through the first 1,000
        // shuffled paths 100 times: entry 1,000 is paths[0] again.
        new Random(1).Shuffle(paths);
        var scene = Enumerable.Range(0, Count).Select(i => paths[i % SceneFiles]).ToArray();
        Measure("location", () => scene.Count(path => index.GetLocation(path) > 0));
        Measure("needs a download", () => scene.Count(path => !index.NeedsDownload(path)));

        index.Shutdown();
        folder.Delete(recursive: true);
    }

    static void Measure(string name, Func<int> work)
    {
        // The first second runs code that is not compiled to the end.
        for (var start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 1;)
            work();
        var begin = ThreadClock.Milliseconds;
        var found = work();
        // One call of work makes Count look-ups, so 10 ms would be 10 * 1e6 / 100,000 = 100 ns
        // each.
        Console.WriteLine($"{name}: {(ThreadClock.Milliseconds - begin) * 1e6 / Count:f0} ns ({found} files)");
    }
}
