/*
 * Kills a real client process several times in the middle of an update and lets a last run finish.
 * Child and test share the storage folder, so the test closes its own index first and opens it
 * again only when the last child has ended.
 */
using System.Diagnostics;

namespace Kelmo.Tests;

public sealed class KilledUpdateTests : IDisposable
{
    const int Workers = 3;

    readonly ResourceWorld world = new();
    /// <summary>
    /// A fixed seed gives the same files and the same kill points on each run.
    /// </summary>
    readonly Random random = new(1);

    public void Dispose() => world.Dispose();

    [Fact]
    public void An_update_killed_again_and_again_fetches_every_file_once()
    {
        var (files, kills) = Endurance.Choose((120, 4), (500, 20));
        for (var i = 0; i < files; i++)
        {
            var bytes = new byte[random.Next(1, 300_000)];
            random.NextBytes(bytes);
            world.Serve($"/res/{i % 7}/{i}.ab", bytes);
        }

        UpdateRun.Prepare(world.Release);
        world.Index.Shutdown();
        for (var run = 1; run <= kills; run++)
        {
            using var client = Start();
            // Spreads the kills over the update. With 120 files and 4 kills the first comes at 24
            // to 28 requests and the last at 96 to 100, so there is still work left to interrupt.
            var end = files * run / (kills + 1) + random.Next(5);
            Assert.True(Patience.Until(() => world.Web.Requests.Length >= end));
            client.Kill();
            client.WaitForExit();
            Assert.All(world.Release.list, file => Assert.True(!IsThere(file.Key) || IsWhole(file.Key, file.Value)));
        }

        using (var client = Start())
            Assert.True(Patience.Until(() => client.HasExited));

        world.Restart();
        Assert.All(world.Release.list, file =>
        {
            Assert.True(IsWhole(file.Key, file.Value));
            Assert.Equal(new ResourceEntry(file.Value.version, file.Value.md5), world.Index.FindDownloadedEntry(file.Key));
        });
        Assert.Equal(files, Directory.GetFiles(ClientPaths.PersistentPath("res"), "*", SearchOption.AllDirectories).Length);
        // What was under way when a run was killed comes again, nothing else.
        Assert.InRange(world.Web.Requests.Length, files, files + kills * Workers);
    }

    Process Start() => ChildProcess.Start("update", ClientPaths.PersistentRoot, world.Web.Url);

    static bool IsThere(string path) => File.Exists(ClientPaths.PersistentPath(path));

    static bool IsWhole(string path, FileListEntry file) => Digests.OfFile(ClientPaths.PersistentPath(path)) == file.md5;
}
