/*
 * Checks downloads of many files at once: a run up to a level, a full check of the client and a
 * set asked for by Lua. Files are served and listed in a manifest before a run starts, and the
 * tests then step frames until its callback has come. The web server's list of requests shows what
 * was really fetched, and faults set on it make chosen files fail.
 */
using Kelmo.Engine;
using Kelmo.Lua;
using Kelmo.Server;

namespace Kelmo.Tests;

public sealed class DownloadAllTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly List<DownloadResult> ends = [];

    static DownloadManager Downloads => DownloadManager.Current;

    public DownloadAllTests()
    {
        Downloads.Mode = DownloadMode.Download_ThreadManual;
        Downloads.StartWorkers();
        Downloads.SetDownloadLimits(2, 1, 0);
    }

    public void Dispose() => world.Dispose();

    void RunUntil(Func<bool> isSo) => world.RunUntil(() =>
    {
        Runtime.Current.Step();
        return isSo();
    });

    /// <summary>
    /// The pairs give single paths a level of their own. Every callback adds to one list, so an
    /// owner that is called twice shows up as a second entry.
    /// </summary>
    void Start(int level, params (string Path, int Level)[] levels) => Downloads.StartDownloadAll(
        0, level, levels.ToDictionary(static item => item.Path, static item => item.Level), (result, _) => ends.Add(result));

    [Fact]
    public void Everything_up_to_a_level_arrives_behind_the_urgent_files()
    {
        for (var i = 0; i < 100; i++)
            world.Serve($"/{i}", $"text {i}", priority: i);
        world.PublishManifest();
        world.Fetch("/7");
        Start(50);
        // Started again during the first run, with /99 lowered to 30, which brings it under the
        // limit of 50. File /3 is still fetched although it is now given 60. Both starts together
        // end in one success.
        Start(50, ("/99", 30), ("/3", 60));
        RunUntil(() => ends.Count > 0);

        Assert.Equal([DownloadResult.SUCCESS], ends);
        var fetched = world.Web.Requests.Select(static request => int.Parse(request.Path[1..])).ToArray();
        // Files 0 to 50 without /7, which was there before the run, and with /99 added.
        Assert.Equal(Enumerable.Range(0, 51).Except([7]).Append(99), fetched.Order());
        Assert.Equal(fetched.Sum(static i => $"text {i}".Length), Downloads.DownloadAllTotal);
        Assert.Equal(Downloads.DownloadAllTotal, Downloads.DownloadAllDone);
    }

    [Fact]
    public void The_first_file_that_fails_ends_the_run_for_its_owner()
    {
        for (var i = 0; i < 5; i++)
            world.Serve($"/{i}", $"text {i}");
        world.PublishManifest();
        world.Web.Fault = static request => request.Path is "/1" or "/2" ? new WebFault { Status = 500 } : null;
        Start(50, ("/none", 0));
        // Eleven requests fit three good files asked for once and two failing ones asked for four
        // times each: 3 + 2 * 4.
        RunUntil(() => ends.Count > 0 && Downloads.GetBytesInProgress() == 0 && world.Web.Requests.Length == 11);
        // More frames give the second failing file time to report, which it must not do.
        for (var frame = 0; frame < 20; frame++)
            Downloads.Update();
        Assert.Equal([DownloadResult.FAILED], ends);
    }

    [Fact]
    public void A_full_check_without_gaps_marks_the_client_as_complete()
    {
        world.Serve("/a", "a");
        world.PublishManifest();
        var routine = ClientRoutines.Start(Downloads.StartFullResourceCheck());
        RunUntil(() => routine.IsDone);
        // Without a check list the client is not marked, and the stored version stays 0.
        Assert.Equal(0, StoredVersions.Current.GetResourceVersion());

        Downloads.CheckList = ["/a"];
        for (var run = 0; run < 2; run++)
        {
            ClientConfig.OnDemandDownload.Value = true;
            routine = ClientRoutines.Start(Downloads.StartFullResourceCheck());
            RunUntil(() => routine.IsDone);
            // In the first run /a is missing, so downloads on demand stay on and the version stays
            // 0. It is fetched at the end of that round; the second run finds no gap, turns them
            // off and stores 9999.
            Assert.Equal((run == 0, run == 0 ? 0 : 9999), (ClientConfig.OnDemandDownload.Value, StoredVersions.Current.GetResourceVersion()));
            world.Fetch("/a");
        }
    }

    [Fact]
    public void Scripts_hear_of_a_set_of_files()
    {
        using var state = new LuaVmState();
        state.DoString("""
            notes = {}
            function started(size, paths) notes[#notes + 1] = 'start ' .. size .. ' ' .. paths.Length end
            function failed(path, result) notes[#notes + 1] = path .. ' ' .. result end
            function completed(all, needed) notes[#notes + 1] = 'end ' .. (all and all.Length .. needed.Length or '') end
            """);
        world.Serve("/res/a", "a");
        world.Serve("/res/b", "bb");
        world.Serve("/res/c", "c");
        world.PublishManifest();
        world.Web.Fault = static request => request.Path == "/res/b" ? new WebFault { Status = 404 } : null;
        void Download(params string[] paths) => Downloads.DownloadBatchForLua(
            paths, DownloadPriority.DownloadPRI_High,
            state.GetFunction("started"), state.GetFunction("failed"), state.GetFunction("completed"));
        string Notes() => state.DoString<string>("return table.concat(notes, ', ')", "test")!;

        Download("a", "b", "a", "unlisted");
        RunUntil(() => Notes().Contains("end"));
        Download("a", "unlisted");
        // The first set counts a and b once each, 1 + 2 = 3 bytes, and leaves out the duplicate
        // and the unlisted path. After the failure its end has no lists. The second set needs
        // nothing, so it has no start and ends within the call; "20" is two paths in all next to
        // zero needed.
        Assert.Equal("start 3 2, /res/b 2, end , end 20", Notes());
    }
}
