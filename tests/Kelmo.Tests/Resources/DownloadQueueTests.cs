/*
 * Runs the download manager against a test web server, to pin down in which order files are
 * fetched, how failures are reported and what stays on disk. A test serves files and publishes the
 * manifest that lists them, then picks a mode, starts the workers and puts its requests, before or
 * after that start. Finished requests land in one shared list through their callbacks, and the
 * tests run frames until enough have arrived. The paths the server saw then show what was really
 * fetched, as opposed to what was merely reported.
 */
using System.Net;
using System.Net.Sockets;
using Kelmo.Engine.Tests;
using Kelmo.Server;

namespace Kelmo.Tests;

[LongTests]
public sealed class DownloadQueueTests : IDisposable
{
    readonly ResourceWorld world = new();
    /// <summary>
    /// One entry for each callback, so two requests for the same file give two entries even when a
    /// single download served both.
    /// </summary>
    readonly List<(string Path, DownloadResult Result)> reports = [];

    ResourceIndexManager Index => world.Index;

    static DownloadManager Downloads => DownloadManager.Current;

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Takes the priority as a bare number, where a lower one is more urgent, so that a test can
    /// use levels without needing their names.
    /// </summary>
    void Request(string path, int priority) => Downloads.RequestDownload(
        path, (DownloadPriority)priority, task => reports.Add((task.Path, task.Result)));

    /// <summary>
    /// The mode and the limit are set before the workers start, so requests queued earlier wait
    /// until this call and are then sorted as a whole.
    /// </summary>
    void Start(DownloadMode mode, int count = 1)
    {
        Downloads.Mode = mode;
        Downloads.SetMaxDownloads(count);
        Downloads.StartWorkers();
    }

    /// <summary>
    /// Paths in the order in which the server received them. The log grows through the whole test,
    /// so a test that needs the share of one step has to subtract the earlier length.
    /// </summary>
    string[] Asked() => [.. world.Web.Requests.Select(static request => request.Path)];

    /// <summary>
    /// A repeated request can only raise a file's urgency: b moves from 5 to 3 and overtakes /c at
    /// 4, while /a keeps its 5 although 6 is asked for later. /d rises from 8 to 6 and queues
    /// behind /f, which had 6 before it. /e ends at 7, a level that is served only where there are
    /// background workers.
    /// </summary>
    [Theory]
    [InlineData(DownloadMode.Download_ThreadPool)]
    [InlineData(DownloadMode.Download_ThreadManual)]
    public void Urgent_files_come_first_then_the_order_of_asking(DownloadMode mode)
    {
        foreach (var name in (string[])["a", "b", "c", "d", "e", "f"])
            world.Serve("/" + name, name);
        world.PublishManifest();
        Request("a", 5);
        Request("b", 5);
        Request("/c", 4);
        Request("/d", 8);
        Request("/e", 8);
        Request("/f", 6);
        Request("b", 3);
        Request("/d", 6);
        Request("/e", 7);
        Request("/a", 6);
        Start(mode);
        var hasBackground = mode == DownloadMode.Download_ThreadManual;
        // Every request is reported, not every file: b, a, d and e were asked for twice, c and f
        // once, which makes 10. Without background workers the two reports for /e never come, so 8
        // is the number to wait for.
        world.RunUntil(() => reports.Count == (hasBackground ? 10 : 8));

        Assert.Equal(hasBackground ? ["/b", "/c", "/a", "/f", "/d", "/e"] : ["/b", "/c", "/a", "/f", "/d"], Asked());
        // Some requests had no leading slash, but the reports carry the path with one. Both
        // callbacks of a file come together, before those of the next file.
        Assert.Equal(["/b", "/b", "/c", "/a", "/a"], reports.Take(5).Select(static report => report.Path));
        Assert.All(reports, report => Assert.Equal(DownloadResult.SUCCESS, report.Result));
        Assert.Equal("b", world.Stored("/b"));
        Assert.False(Index.NeedsDownload("/b"));
    }

    /// <summary>
    /// The order of the members matters: the test compares with Silent, and from there on the
    /// troubles are those that use up the time limit. A new member has to go on the matching side.
    /// </summary>
    public enum Trouble
    {
        WrongBytes,
        Missing,
        CutOff,
        Endless,
        Silent,
        Stalled,
        Dripping,
    }

    /// <summary>
    /// The served file has 5000 bytes, so 2000 is well inside it. Endless sends 2 MiB but stalls
    /// one byte before its end, so a client that waited for the whole answer would time out instead
    /// of reporting a wrong digest. Dripping falls to the last case.
    /// </summary>
    static WebFault FaultOf(Trouble trouble) => trouble switch
    {
        Trouble.WrongBytes => new() { Lie = static _ => [1, 2, 3] },
        Trouble.Missing => new() { Status = 404 },
        Trouble.CutOff => new() { CutAfter = 2000 },
        Trouble.Silent => new() { Delay = Timeout.InfiniteTimeSpan },
        Trouble.Stalled => new() { StallAfter = 2000 },
        Trouble.Endless => new() { Lie = static _ => new byte[2 << 20], StallAfter = (2 << 20) - 1 },
        _ => new() { Drip = TimeSpan.FromMilliseconds(400) },
    };

    /// <summary>
    /// The second value is the result expected in thread pool mode, the third the one with manual
    /// threads. Null means that the trouble is not tried in that mode.
    /// </summary>
    [Theory]
    [InlineData(Trouble.WrongBytes, DownloadResult.MD5_NOT_MATCH, DownloadResult.MD5_NOT_MATCH)]
    [InlineData(Trouble.Missing, DownloadResult.FAILED, DownloadResult.FAILED)]
    [InlineData(Trouble.CutOff, DownloadResult.FAILED, DownloadResult.FAILED)]
    [InlineData(Trouble.Stalled, DownloadResult.TIME_OUT, DownloadResult.FAILED)]
    [InlineData(Trouble.Dripping, DownloadResult.TIME_OUT, null)]
    [InlineData(Trouble.Endless, DownloadResult.MD5_NOT_MATCH, DownloadResult.MD5_NOT_MATCH)]
    [InlineData(Trouble.Silent, null, DownloadResult.FAILED)]
    public void A_file_that_cannot_be_had_is_given_up_after_four_attempts(
        Trouble trouble, DownloadResult? alone, DownloadResult? pooled)
    {
        world.Serve("/file", new byte[5000]);
        world.PublishManifest();
        world.Web.Fault = _ => FaultOf(trouble);
        // All attempts of these cases can run into the time limit, so a short one keeps the test
        // from waiting for the usual limit up to four times over.
        if (trouble >= Trouble.Silent)
            DownloadManager.Timeout.Value = 1;
        foreach (var (mode, expected) in (ReadOnlySpan<(DownloadMode, DownloadResult?)>)
            [(DownloadMode.Download_ThreadPool, alone), (DownloadMode.Download_ThreadManual, pooled)])
        {
            if (expected == null)
                continue;
            // The second mode must not profit from what the first left in memory, so the client
            // begins again and has to read the server's list anew before it can judge the file.
            world.Restart();
            ServerFileList.Current.LoadServerManifest();
            Start(mode);
            reports.Clear();
            var asked = Asked().Length;
            Request("/file", 5);
            world.RunUntil(() => reports.Count > 0);

            Assert.Equal([("/file", expected.Value)], reports);
            // On a busy machine an attempt may run out of time before the server hears of it.
            Assert.InRange(Asked().Length - asked, trouble >= Trouble.Silent ? 1 : 4, 4);
            // Apart from logs only the database may remain, so no partly fetched file is left
            // behind after giving up.
            Assert.Equal(["resources.db", "resources.db-wal"], Files());
            Assert.True(Index.NeedsDownload("/file"));
        }
    }

    /// <summary>
    /// Both texts are five bytes long, so only the digest can tell them apart. With the check off,
    /// the wrong bytes are stored and reported as a success.
    /// </summary>
    [Fact]
    public void Without_the_check_wrong_bytes_are_taken()
    {
        world.Serve("/file", "right");
        world.PublishManifest();
        world.Web.Fault = static _ => new WebFault { Lie = static _ => "wrong"u8.ToArray() };
        ResourceIndexManager.VerifyMd5.Value = false;
        Start(DownloadMode.Download_ThreadPool);
        Request("/file", 5);
        world.RunUntil(() => reports.Count > 0);
        Assert.Equal(("wrong", DownloadResult.SUCCESS), (world.Stored("/file"), reports[0].Result));
    }

    [Fact]
    public void A_client_that_held_everything_still_fetches_what_is_asked_for()
    {
        world.Serve("/urgent", "text");
        world.Serve("/background", "text");
        world.PublishManifest();
        Start(DownloadMode.Download_ThreadManual);
        // Stopping the pools comes before the requests, and nothing starts the workers again here,
        // so asking has to be enough to get both an urgent and a background file. The reports are
        // not cleared, hence the targets 2 and 4.
        for (var run = 1; run <= 2; run++)
        {
            Downloads.StopThreadPools();
            Request("/urgent", 5);
            Request("/background", 8);
            world.RunUntil(() => reports.Count == 2 * run);
        }
    }

    [Fact]
    public void Behind_a_dead_main_address_the_backup_serves()
    {
        // Port 0 lets the system choose a free port, which is known only after Start. The listener
        // takes connections but never answers, so the client has to run out of time on the main
        // address before it turns to the backup.
        using var deadEnd = new TcpListener(IPAddress.Loopback, 0);
        deadEnd.Start();
        (ServerAnswer.Current.BackupDownloadUrl, ServerAnswer.Current.DownloadUrl) = (world.Web.Url, $"http://{deadEnd.LocalEndpoint}");
        DownloadManager.Timeout.Value = 3;
        world.Serve("/file", "text");
        world.PublishManifest();
        Start(DownloadMode.Download_ThreadManual);
        Request("/file", 5);
        world.RunUntil(() => reports.Count > 0);
        Assert.Equal(("text", DownloadResult.SUCCESS), (world.Stored("/file"), reports[0].Result));
    }

    /// <summary>
    /// The disk is mounted for a child process, so the checks run there and reach this test only as
    /// an exit code, where 0 means success. Where mounting is not possible the test is skipped.
    /// </summary>
    [Fact]
    public void A_full_disk_leaves_nothing_behind_and_what_it_has_no_room_for_is_not_even_asked_for()
    {
        Assert.SkipUnless(SmallDiskRun.IsPossible(), "Nobody may mount a disk here.");
        using var run = ChildProcess.StartThrough(SmallDiskRun.Disk, "small disk");
        Assert.True(Patience.UntilEnd(run));
        Assert.Equal(0, run.ExitCode);
    }

    /// <summary>
    /// Both first requests share one download. The exception of the first callback must not keep
    /// the second from being called, and the request made inside that second callback starts a new
    /// fetch, which makes two in all.
    /// </summary>
    [Fact]
    public void Whoever_hears_of_a_file_may_ask_for_it_again()
    {
        EngineEar.Expect("wanted");
        world.Serve("/file", "text");
        world.PublishManifest();
        Start(DownloadMode.Download_ThreadPool);
        Downloads.RequestDownload("/file", DownloadPriority.DownloadPRI_Common, _ => throw new InvalidOperationException("wanted"));
        Downloads.RequestDownload("/file", DownloadPriority.DownloadPRI_Common, _ => Request("/file", 5));
        world.RunUntil(() => reports.Count > 0);
        Assert.Equal(2, Asked().Length);
    }

    /// <summary>
    /// The path climbs above the storage folder. It is reported as failed, and the server never
    /// hears of it.
    /// </summary>
    [Fact]
    public void Paths_that_leave_the_folder_are_never_fetched()
    {
        Start(DownloadMode.Download_ThreadPool);
        Request("/../../file", 5);
        world.RunUntil(() => reports.Count > 0);
        Assert.Equal(DownloadResult.FAILED, reports[0].Result);
        Assert.Empty(Asked());
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void A_dropped_download_that_still_runs_serves_the_next_request_for_the_same_file(bool isNewer, int requests)
    {
        world.Serve("/file", "old");
        world.PublishManifest();
        // Answers are held back so that the first download is surely still running when the queues
        // are cleared.
        using var answer = world.HoldAnswers();
        Start(DownloadMode.Download_ThreadPool, 3);
        Request("/file", 5);
        world.RunUntil(() => world.Web.Requests.Length > 0);

        // Clearing reports the waiting request as failed at once, without a frame, although the
        // transfer itself goes on.
        Downloads.ClearQueues();
        Assert.Equal([("/file", DownloadResult.FAILED)], reports);
        reports.Clear();
        if (isNewer)
            world.Serve("/file", "new", version: 2);
        world.PublishManifest();
        Request("/file", 5);
        // Three downloads are allowed and only one is running, so these frames would be enough to
        // start a second fetch of the same file. The single request afterwards shows that the new
        // request waits for the old transfer. If the manifest has moved on to version 2, that
        // transfer is not enough and a second one follows.
        for (var frame = 0; frame < 20; frame++)
            Downloads.Update();
        Assert.Single(Asked());
        answer.Set();
        world.RunUntil(() => reports.Count > 0);

        Assert.Equal([("/file", DownloadResult.SUCCESS)], reports);
        Assert.Equal((requests, isNewer ? "new" : "old"), (Asked().Length, world.Stored("/file")));
    }

    /// <summary>
    /// Sorted because the system promises no order for a folder's files. Logs are left out, and
    /// subfolders are not searched.
    /// </summary>
    static IEnumerable<string?> Files() => Directory.GetFiles(ClientPaths.PersistentRoot).Select(Path.GetFileName)
        .Where(static name => !name!.EndsWith(".log")).Order();
}
