/*
 * Drives the update manager with lists of served files and checks order, limits, failure,
 * resumption and the pending file that notes what is left. Start serves the files and hands over
 * the list. Update and download managers then advance only while a test runs frames, and the final
 * results collect in ends. Held or falsified answers of the web server fix the moment at which a
 * test looks.
 */
using System.Diagnostics;
using Kelmo.Server;

namespace Kelmo.Tests;

public sealed class UpdateDownloadTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly List<DownloadResult> ends = [];

    UpdateDownloadManager Updates => world.Updates;

    string? Pending => world.Stored(PendingDownloadFile.Name);

    static DownloadManager Downloads => DownloadManager.Current;

    /// <summary>
    /// Paths that the pending file still names; none when there is no such file.
    /// </summary>
    string[] PendingFiles() => Pending is { } text ? [.. FileList.Parse(ResourceWorld.Bytes(text)).list.Keys] : [];

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Each file is one byte longer than the one before, so all hashes differ. Priorities fall from
    /// files to 1, and a lower number is fetched first: the last file leads and /res/0.ab comes at
    /// the end.
    /// </summary>
    void Start(int files, int size = 10, int workers = 3)
    {
        for (var i = 0; i < files; i++)
            world.Serve($"/res/{i}.ab", new byte[size + i], priority: files - i);
        Downloads.SetMaxDownloads(workers);
        Downloads.StartWorkers();
        Updates.SetPerSecondLimit(0);
        Updates.StartDownload(world.Release, ends.Add);
    }

    [Fact]
    public void A_list_arrives_in_order_and_is_noted_until_its_end()
    {
        ServerAnswer.Current.ServerResVersion = 13;
        // File 0 is the last in line, so holding its answer stops the list with seven files done.
        using var answer = world.HoldAnswers("/res/0.ab");
        Start(8, size: 1 << 20, workers: 1);
        // Starting the same list again while it runs adds a second callback but no requests: both
        // report success after eight requests in all.
        Updates.StartDownload(world.Release, ends.Add);
        Assert.Equal(8, Updates.TotalMegabytes);
        world.RunUntil(() => world.Web.Requests.Length == 8 && PendingFiles().Length == 2);
        Assert.Equal(13, StoredVersions.Current.GetPendingVersion());
        // Seven files of 1 MB plus 1 to 7 bytes make 7 MB and 28 bytes, which counts as 7.
        Assert.Equal(7, UpdateDownloadManager.MegabytesOf(Updates.BytesDone));
        answer.Set();
        world.RunUntil(() => ends.Count > 0 && Pending == null);

        Assert.Equal([DownloadResult.SUCCESS, DownloadResult.SUCCESS], ends);
        Assert.Equal(
            Enumerable.Range(0, 8).Select(static i => $"/res/{7 - i}.ab"),
            world.Web.Requests.Select(static request => request.Path));
        // Everything is in place now, so the callback comes within the call, without a frame.
        Updates.StartDownload(world.Release, ends.Add);
        Assert.Equal(3, ends.Count);
    }

    [Fact]
    public void The_first_file_that_fails_ends_the_list_and_the_next_one_goes_on_from_there()
    {
        // An empty body does not match the listed hash, so this file fails although the server
        // answers.
        world.Web.Fault = static request => request.Path == "/res/2.ab" ? new WebFault { Lie = static _ => [] } : null;
        Start(6);
        world.RunUntil(() => ends.Count > 0);
        Assert.Equal([DownloadResult.MD5_NOT_MATCH], ends);
        Assert.Contains("/res/2.ab", PendingFiles());

        world.Web.Fault = null;
        var asked = world.Web.Requests.Length;
        // Starts another list from within a callback. Only the empty list's result is collected,
        // so the second entry in ends is its success.
        Updates.StartDownload(world.Release, result => Updates.StartDownload(new FileList(), ends.Add));
        world.RunUntil(() => ends.Count > 1 && Pending == null);
        Assert.Equal([DownloadResult.MD5_NOT_MATCH, DownloadResult.SUCCESS], ends);
        // At least the failed file is asked for again, but not all six.
        Assert.InRange(world.Web.Requests.Length - asked, 1, 5);
        Assert.All(world.Release.list, file => Assert.False(world.Index.CompareMd5(file.Key, file.Value.md5)));
    }

    [Fact]
    public void What_the_game_wanted_of_the_former_release_does_not_end_up_in_the_next_one()
    {
        // Within this method the name hides System.IO.File.
        const string File = "/res/a.ab";
        world.Serve(File, "old");
        world.PublishManifest();
        // No worker runs yet, so this request for the old version is still queued when the server
        // moves on to version 2.
        Downloads.RequestDownload(File, DownloadPriority.DownloadPRI_Common);
        world.Serve(File, "new", version: 2);
        Downloads.StartWorkers();
        Updates.StartDownload(world.Release, ends.Add);
        world.RunUntil(() => ends.Count > 0);
        Assert.Equal([DownloadResult.SUCCESS], ends);
        Assert.Equal(("new", 2), (world.Stored(File), world.Index.FindDownloadedEntry(File)?.Version));
    }

    [Fact]
    public void Files_go_out_within_the_limits()
    {
        using var answer = world.HoldAnswers();
        // A pause before the start does not hold the new list: four files go out all the same.
        Updates.Pause();
        Start(20, workers: 1);
        Updates.SetInFlightLimit(4);
        Frames(40);
        Assert.Equal(4, Downloads.GetQueuedUrgentCount());

        // An in-flight limit of 0 means none, so from here only the pause keeps the count at 4.
        Updates.SetInFlightLimit(0);
        Updates.Pause();
        Frames(40);
        Assert.Equal(4, Downloads.GetQueuedUrgentCount());

        Updates.Resume();
        Updates.SetPerSecondLimit(5);
        var clock = Stopwatch.StartNew();
        Patience.StepWhile(() => clock.Elapsed.TotalSeconds < 1.2 || Downloads.GetQueuedUrgentCount() < 9, () => Frames(1));
        // No answer arrives, so the count only grows: 4 from before plus at least 5. After 1.2
        // seconds the upper bound is 9 + 5 * 2 = 19.
        Assert.InRange(Downloads.GetQueuedUrgentCount(), 9, 9 + 5 * (int)(clock.Elapsed.TotalSeconds + 1));
        answer.Set();
    }

    [Fact]
    public void Lists_travel_as_json()
    {
        var list = new FileList { file_type = FileListKind.ZipFile };
        list.Add("/res/ü \"1\".ab", new FileListEntry { priority = 5, md5 = "ab", version = 3, size = int.MaxValue });
        list.Add("/b", new FileListEntry { size = int.MaxValue });
        // A path that is already listed is refused and leaves the total size alone.
        Assert.False(list.Add("/b", new FileListEntry()));
        Assert.StartsWith(
            """{"list":{"/res/ü \"1\".ab":{"priority":5,"md5":"ab","version":3,"size":2147483647},"/b":""",
            System.Text.Encoding.UTF8.GetString(list.ToJson()));
        var copy = new FileList(FileList.Parse(list.ToJson()));
        Assert.True(copy.Remove("/b"));
        // Two sizes of int.MaxValue overflow an int, so the total must be a long. Removing from
        // the copy leaves the first list untouched.
        Assert.Equal((2, 2L * int.MaxValue, FileListKind.ZipFile), (list.list.Count, list.size, copy.file_type));
        Assert.Equal((1, int.MaxValue), (copy.list.Count, copy.size));
        Assert.Equal(3, copy.list["/res/ü \"1\".ab"].version);

        // A missing list reads as empty and a path that climbs out is dropped, whereas a list of
        // the wrong type or trailing text throws.
        Assert.Empty(FileList.Parse("""{"size":5,"file_type":0}"""u8).list);
        Assert.Empty(FileList.Parse("""{"list":{"../x":{"size":1}}}"""u8).list);
        Assert.ThrowsAny<System.Text.Json.JsonException>(() => FileList.Parse("""{"list":[]}"""u8));
        Assert.ThrowsAny<System.Text.Json.JsonException>(() => FileList.Parse("{} x"u8));
    }

    void Frames(int count)
    {
        for (var i = 0; i < count; i++)
        {
            Updates.Update();
            Downloads.Update();
        }
    }
}
