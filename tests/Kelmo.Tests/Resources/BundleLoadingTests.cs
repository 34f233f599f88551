/*
 * Checks how bundles are loaded in batches: sharing, priorities, places, downloads on demand,
 * failures and release. Tests ship or serve small text bundles, ask for them through a batch, and
 * then drive frames by hand until the expected lines are in a shared log. Handle callbacks, fetch
 * notices and batch callbacks all write to that log, so its lines and their order are the result
 * that is compared. After each test the clean-up waits for the loaders to go and looks for bundle
 * files that are still open.
 */
using Kelmo.Engine;
using static Kelmo.DownloadPriority;

namespace Kelmo.Tests;

public sealed class BundleLoadingTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly List<string> log = [];

    static DownloadManager Downloads => DownloadManager.Current;

    public BundleLoadingTests() => Downloads.StartWorkers();

    /// <summary>
    /// Read anew on each use, like the download manager above, so that after a restart the tests
    /// talk to whichever instance is current.
    /// </summary>
    static BatchManager Manager => BatchManager.Current;

    /// <summary>Whatever a test did, in the end nothing is left open.</summary>
    public void Dispose()
    {
        (ClientConfig.OnDemandDownload.Value, SceneSwitch.IsRunning) = (false, false);
        // The loaders go only as frames pass, so this must come before the check for open files
        // and before the world is disposed.
        world.RunUntil(() => Frame() && Manager.LoaderCount == 0);
        Assert.DoesNotContain(OpenFiles(), static path => path.EndsWith(".ab"));
        world.Dispose();
    }

    /// <summary>
    /// Lists the targets of the process's own file descriptors, which works on Linux only.
    /// Descriptors without a link target count as an empty path.
    /// </summary>
    static IEnumerable<string> OpenFiles() =>
        new DirectoryInfo("/proc/self/fd").EnumerateFiles().Select(static file => file.LinkTarget ?? "");

    /// <summary>
    /// The text inside carries the name, so "text of a" in the log proves which bundle was really
    /// read and not just which path was asked for.
    /// </summary>
    static byte[] BundleOf(string name)
    {
        var writer = new BundleWriter(name);
        writer.Add(name, AssetKind.Text, 1, ResourceWorld.Bytes("text of " + name));
        return writer.ToArray();
    }

    /// <summary>
    /// Each bundle lies at the root under its own name. The workers are started again after the
    /// restart, since the start in the constructor came before it.
    /// </summary>
    void Ship(params IEnumerable<string> names)
    {
        foreach (var name in names)
            world.Ship($"/{name}.ab", BundleOf(name));
        world.Restart();
        Downloads.StartWorkers();
    }

    /// <summary>
    /// Asks for all names in one batch. The batch is named before anything is added, because the
    /// callback writes that name to the log. For "a" and "b" the log gets "a loaded", "b loaded"
    /// and then "a+b: text of a, text of b".
    /// </summary>
    LoadBatch Load(DownloadPriority priority, params IEnumerable<string> names)
    {
        var batch = Manager.CreateBatch(Completed, (_, path) => log.Add($"{path} is fetched"));
        batch.Name = string.Join('+', names);
        foreach (var name in names)
            Manager.AddToBatch(
                batch, $"/{name}.ab", priority, handle => log.Add(name + (handle.HasError ? " failed" : " loaded")));
        batch.Seal();
        return batch;
    }

    /// <summary>
    /// Writes one line for each batch. In a batch of one bundle that fails, the line equals that of
    /// the handle, so "later failed" is expected twice. Texts follow the order of the handles, not
    /// the order in which they finished.
    /// </summary>
    void Completed(LoadBatch batch)
    {
        if (!LoadBatch.CheckSucceeded(batch))
        {
            log.Add($"{batch.Name} failed");
            return;
        }

        var texts = batch.Handles.Select(static handle => ((TextAsset)handle.Loader.LoadAllAssets()![0]).Text);
        log.Add($"{batch.Name}: {string.Join(", ", texts)}");
    }

    /// <summary>
    /// Returns true only so that it can stand in front of a condition with &amp;&amp;.
    /// </summary>
    bool Frame()
    {
        Runtime.Current.Step();
        Manager.Update();
        return true;
    }

    /// <summary>
    /// Waits for the number of lines and then compares them in order. Surplus lines end the wait as
    /// well and fail the comparison. The log is emptied, so the next call sees only what came
    /// later.
    /// </summary>
    void WaitFor(params string[] lines)
    {
        world.RunUntil(() => Frame() && log.Count >= lines.Length);
        Assert.Equal(lines, log);
        log.Clear();
    }

    [Fact]
    public void One_load_serves_all_who_ask()
    {
        Ship("a", "b");
        Load(DownloadPRI_Common, "a", "b");
        Load(DownloadPRI_Common, "b");
        Assert.Equal(2, Manager.LoaderCount);
        world.RunUntil(() => Frame() && log.Count == 5);
        // Five lines: one for a, two for b because two batches hold it, and one for each batch.
        // They are sorted since the order of arrival is not fixed.
        Assert.Equal(["a loaded", "a+b: text of a, text of b", "b loaded", "b loaded", "b: text of b"], log.Order());
        log.Clear();

        Load(DownloadPRI_Common, "a");
        WaitFor("a loaded", "a: text of a");
    }

    [Fact]
    public void Six_load_at_once_and_the_others_by_priority()
    {
        var names = Enumerable.Range(0, 25).Select(static i => $"n{i}").ToArray();
        Ship(names);
        var common = names[..24].Select(name => Load(DownloadPRI_Common, name)).ToArray();
        var urgent = Load(DownloadPRI_High, "n24");
        Assert.Equal(6, Manager.RunningCount);
        Assert.False(HasBegun(urgent));
        // The seventh common load was asked for before the urgent one, but needs a place that
        // becomes free. Once it has begun, the urgent one must have begun too, or priority was
        // ignored.
        world.RunUntil(() => Frame() && HasBegun(common[6]));
        Assert.True(HasBegun(urgent));
        world.RunUntil(() => Frame() && log.Count(static line => line.EndsWith("loaded")) == 25);

        static bool HasBegun(LoadBatch batch) => batch.Handles[0].Loader.Origin != null;
    }

    [Fact]
    public void Owners_are_called_one_a_frame_unless_they_are_in_a_hurry()
    {
        string[] names = ["a", "b", "c"];
        Ship(names);
        var batches = names.Select(name => Load(DownloadPRI_Superlative_Sync, name)).ToArray();
        // These loads end within the call, so the handle lines are there without a frame. The
        // batch callbacks are still waiting, and each update lets one of them run.
        Assert.Equal(["a loaded", "b loaded", "c loaded"], log);
        log.Clear();
        for (var i = 0; i < 3; i++)
        {
            Manager.Update();
            Assert.Equal(i + 1, log.Count);
        }

        // An immediate batch calls its owner while it is being sealed: the fourth line appears
        // without another update. It has no handle callback that would add a line of its own.
        var batch = Manager.CreateBatch(Completed, immediate: true);
        Manager.AddToBatch(batch, "/a.ab", DownloadPRI_Superlative_Sync);
        batch.Seal();
        Assert.Equal(4, log.Count);
        Assert.All(batches, static released => Assert.Equal(0, released.RefCount));
    }

    /// <summary>
    /// Layout loads within the call except while the scene changes; the superlative priority does
    /// so even then; the necessary one waits for frames. Each of them completes in the end.
    /// </summary>
    [Theory]
    [InlineData(DownloadPRI_Layout, false, true)]
    [InlineData(DownloadPRI_Layout, true, false)]
    [InlineData(DownloadPRI_Superlative_Sync, true, true)]
    [InlineData(DownloadPRI_Necessary, false, false)]
    public void Some_priorities_load_within_the_call(DownloadPriority priority, bool isChangingScene, bool isAtOnce)
    {
        Ship("a");
        SceneSwitch.IsRunning = isChangingScene;
        Load(priority, "a");
        Assert.Equal(isAtOnce, log.Contains("a loaded"));
        WaitFor("a loaded", "a: text of a");
    }

    [Fact]
    public void A_missing_bundle_is_fetched_first_and_takes_no_place()
    {
        ClientConfig.OnDemandDownload.Value = true;
        // Seven missing bundles are one more than the six places. If waiting for the server took a
        // place, "here" could not load while the answers are held.
        var names = Enumerable.Range(0, 7).Select(static i => $"n{i}").ToArray();
        Ship("here");
        foreach (var name in names)
            world.Serve($"/{name}.ab", BundleOf(name));
        world.PublishManifest();
        using var answer = world.HoldAnswers();
        Load(DownloadPRI_High, names);
        Load(DownloadPRI_Bottom, "here");
        WaitFor("/n0.ab is fetched", "here loaded", "here: text of here");

        // As when the client updates itself again: nobody may wait for what was dropped.
        Downloads.ClearQueues();
        world.RunUntil(() => Frame() && log.Contains("n0+n1+n2+n3+n4+n5+n6 failed"));
        log.Clear();
        Load(DownloadPRI_High, names);
        answer.Set();
        // Nine lines: one notice of a fetch, seven loaded bundles and, last at index 8, the line
        // of the batch.
        world.RunUntil(() => Frame() && log.Count == 9);
        Assert.StartsWith("n0+n1+n2+n3+n4+n5+n6: text of n0, text of n1", log[8]);
    }

    [Fact]
    public void What_is_opened_within_a_call_is_fetched_once_for_later_ones()
    {
        ClientConfig.OnDemandDownload.Value = true;
        Ship("res/here");
        world.Serve("/res/here.ab", BundleOf("newer"));
        world.Serve("/res/late.ab", BundleOf("late"));
        world.PublishManifest();
        // Each call opens what is there now: the shipped bundle, or nothing for the two others.
        // The hundred rounds must not add requests, so in the end there is one for each of the two
        // listed files.
        for (var i = 0; i < 100; i++)
            Assert.Equal(("res/here", null, null), (NameOf("here"), NameOf("late"), NameOf("nowhere")));
        world.RunUntil(() => Frame() && (NameOf("here"), NameOf("late")) == ("newer", "late"));
        Assert.Equal(["/res/here.ab", "/res/late.ab"], world.Web.Requests.Select(static request => request.Path).Order());

        static string? NameOf(string bundle)
        {
            // Unloaded at once, so that the next call has to open the bundle anew and can find the
            // fetched one.
            var opened = BundleAssetHelper.LoadBundle(bundle + ".ab");
            opened?.Unload(true);
            return opened?.Name;
        }
    }

    [Fact]
    public void A_server_whose_clock_is_behind_the_packages_is_asked_once()
    {
        ClientConfig.OnDemandDownload.Value = true;
        world.Ship("/a.ab", BundleOf("a"), version: 5);
        world.Restart();
        Downloads.StartWorkers();
        world.Serve("/a.ab", BundleOf("old"), version: 4);
        world.PublishManifest();
        Load(DownloadPRI_Common, "a");
        WaitFor("/a.ab is fetched", "a loaded", "a: text of old");
        // With the loader gone, the second load has to choose between the shipped and the fetched
        // file again. It must take the fetched one, although its version 4 is below 5, without a
        // second request.
        world.RunUntil(() => Frame() && Manager.LoaderCount == 0);
        Load(DownloadPRI_Common, "a");
        WaitFor("a loaded", "a: text of old");
        Assert.Single(world.Web.Requests);
    }

    [Fact]
    public void Who_is_called_when_a_place_is_free_can_load_within_the_call_too()
    {
        var names = Enumerable.Range(0, 6).Select(static i => $"n{i}").ToArray();
        Ship([.. names, "first", "second"]);
        Load(DownloadPRI_Common, names);
        var isThere = false;
        var batch = Manager.CreateBatch(first =>
        {
            Load(DownloadPRI_Superlative_Sync, "second");
            // Noted inside the callback, because later the line would be there even if the load
            // had taken several frames.
            isThere = log.Contains("second loaded");
        }, immediate: true);
        Manager.AddToBatch(batch, "/first.ab", DownloadPRI_Superlative_Sync);
        batch.Seal();
        Assert.False(batch.AllLoaded);
        world.RunUntil(() => Frame() && log.Contains("second: text of second"));
        Assert.True(isThere);
    }

    [Fact]
    public void A_bundle_that_failed_can_load_later()
    {
        Ship("here");
        Load(DownloadPRI_Common, "here", "later");
        world.RunUntil(() => Frame() && log.Count == 3);
        Assert.Equal(["here loaded", "here+later failed", "later failed"], log.Order());
        log.Clear();

        // The second kind of failure: the file now exists but is no bundle. Neither failure may be
        // remembered once a good file is in place.
        world.Ship("/later.ab", "no bundle"u8.ToArray());
        world.Index.Init();
        Load(DownloadPRI_Common, "later");
        WaitFor("later failed", "later failed");

        world.Ship("/later.ab", BundleOf("later"));
        Load(DownloadPRI_Common, "later");
        WaitFor("later loaded", "later: text of later");
    }

    [Fact]
    public void A_batch_opens_again_for_what_its_first_bundle_needs()
    {
        Ship("scene", "a", "b");
        LoadBatch batch = null!;
        batch = Manager.CreateBatch(_ =>
        {
            log.Add("scene");
            // The callback is replaced before the batch is sealed again; otherwise this one would
            // run a second time and add the bundles once more. The batch keeps its first handle,
            // which is why the scene's text appears twice.
            batch.SetCompleteCallback(Completed);
            Manager.AddToBatch(batch, "/scene.ab", DownloadPRI_Common);
            Manager.AddToBatch(batch, "/a.ab", DownloadPRI_Superlative_Sync);
            Manager.AddToBatch(batch, "/b.ab", DownloadPRI_Common);
            batch.Seal();
        });
        batch.Name = "all";
        Manager.AddToBatch(batch, "/scene.ab", DownloadPRI_Common);
        batch.Seal();
        WaitFor("scene", "all: text of scene, text of scene, text of a, text of b");
    }

    [Fact]
    public void A_released_batch_lets_go_of_bundles_that_are_still_loading()
    {
        Ship("a", "b");
        var batch = Load(DownloadPRI_Common, "a");
        // Releasing twice must do no harm. The load of a goes on for the next batch, while the
        // callback of the released one is never called.
        LoadBatch.Release(batch);
        LoadBatch.Release(batch);
        Load(DownloadPRI_Common, "a", "b");
        world.RunUntil(() => Frame() && log.Exists(static line => line.StartsWith("a+b:")));
        Assert.DoesNotContain("a: text of a", log);

        // An empty path gives no handle. The owner that throws is called during the clean-up,
        // which must still get rid of every loader.
        var failing = Manager.CreateBatch(static _ => throw new InvalidOperationException());
        Assert.Null(Manager.AddToBatch(failing, "", DownloadPRI_Common));
        Assert.NotNull(Manager.AddToBatch(failing, "/a.ab", DownloadPRI_Common));
        failing.Seal();
    }

    [Fact]
    public void Unused_bundles_go_two_a_frame_and_all_at_once_between_scenes()
    {
        var names = Enumerable.Range(0, 9).Select(static i => $"n{i}").ToArray();
        Ship(names);
        for (var i = 0; i < 2; i++)
        {
            log.Clear();
            Load(DownloadPRI_Superlative_Sync, names);
            Assert.Equal(9, log.Count);
            // The first update calls the owner and leaves all nine loaders. The next drops two,
            // leaving 7, or all of them while a scene change is running.
            Manager.Update();
            Assert.Equal(9, Manager.LoaderCount);
            SceneSwitch.IsRunning = i == 1;
            Manager.Update();
            Assert.Equal(i == 1 ? 0 : 7, Manager.LoaderCount);
            Patience.StepWhile(static () => Manager.LoaderCount > 0, Manager.Update);
        }
    }

    [Fact]
    public void After_a_thousand_loads_nothing_is_left()
    {
        var names = Enumerable.Range(0, 20).Select(static i => $"n{i}").ToArray();
        Ship(names);
        var random = new Random(5);
        for (var i = 0; i < 1000; i++)
        {
            // The fixed seed repeats the same mix of priorities 0 to 9, and one batch may get the
            // same name twice. Only a batch that succeeded writes a colon, so 1000 such lines mean
            // that none failed or got lost.
            Load((DownloadPriority)random.Next(10), names[random.Next(20)], names[random.Next(20)]);
            if (i % 4 == 0)
                Frame();
        }

        world.RunUntil(() => Frame() && log.Count(static line => line.Contains(':')) == 1000);
    }
}
