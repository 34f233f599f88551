/*
 * Runs the client's whole update against a local test server and checks what it asked for, what it
 * stored and which state or error it ended in. A test first shapes the release, the package, the
 * settings or the server's faults, then drives the client through UpdateWorld: Begin starts it
 * anew on the same storage, and Step, RunUntil and RunToEnd move it on. The results are read from
 * the stored versions, the resource index, the server's record of requests and the files on disk.
 * Much of the client's state hangs on static members, so a test that changes process-wide values
 * such as the reachability puts them back.
 */
using System.Text;
using System.Text.RegularExpressions;
using Kelmo.Engine;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>From the start to the hand-over to the game, against a server that answers as each test wants.</summary>
public sealed class UpdateFlowTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so each case starts with its own
    /// world and Dispose ends it.
    /// </summary>
    readonly UpdateWorld world = new();

    GameWorld Game => world.Game;

    /// <summary>The resources that the client has asked for.</summary>
    IEnumerable<string> Fetched =>
        Game.Server.Web.Requests.Select(static request => request.Path).Where(static path => path.StartsWith("/res/"));

    /// <summary>
    /// Looked up at each use, so a test that calls Begin in between reads whatever instance is
    /// current by then.
    /// </summary>
    static StoredVersions Versions => StoredVersions.Current;

    public void Dispose() => world.Dispose();

    /// <summary>A first run tells the server, beside all else.</summary>
    void WaitForNotice() =>
        world.RunUntil(() => Array.Exists(Game.Server.Web.Requests, static request => request.Path == "/weblog"));

    [Fact]
    public void A_first_run_stores_the_packages_versions_and_later_ones_only_ask()
    {
        world.RunToEnd();
        // The notice travels apart from the update, so the end of the run does not mean that it
        // has arrived. Without this wait the count of /weblog requests below would depend on
        // timing.
        WaitForNotice();
        Assert.False(Versions.GetFirstRunFlag());
        Assert.Equal(
            (12, 12, 50, 50),
            (Versions.GetAppVersion(), Versions.GetPackageAppVersion(),
                Versions.GetResourceVersion(), Versions.GetResourceLevel()));
        // Single both proves that one question was sent and returns it. The client name "a&b"
        // holds the separator of a query, so it comes back whole only if it was escaped.
        var question = Assert.Single(Game.Questions).Query;
        Assert.Equal(("12", "50", "test", "a&b", "player 1", "51457"),
            ((string?)question["app"], (string?)question["level"], (string?)question["channel"],
                (string?)question["client"], (string?)question["uid"], (string?)question["build"]));

        // The second start finds the stored versions. It asks the server once more, which makes
        // two questions, but sends no second notice and fetches no resource, as the server still
        // offers the release that is installed.
        world.Begin();
        world.RunToEnd();
        Assert.Equal(2, Game.Questions.Length);
        Assert.Single(Game.Server.Web.Requests, static request => request.Path == "/weblog");
        Assert.Empty(Fetched);
    }

    [Fact]
    public void A_game_is_repaired_once_and_then_says_what_is_wrong()
    {
        world.RunToEnd();
        // The first repair leads back into a normal run that ends halted; the second one goes
        // straight to the error state.
        world.Flow.Repair();
        Assert.False(world.Flow.IsInErrorState());
        world.RunToEnd();
        Assert.True(world.Flow.mHalted);
        world.Flow.Repair();
        Assert.True(world.Flow.IsInErrorState());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_package_without_a_list_of_the_servers_files_gets_it_if_there_is_one(bool isServed)
    {
        // Both cases must let the game start. They differ in the list afterwards: with the
        // server's archive in place Files is filled, without it Files stays null.
        File.Delete(Path.Combine(Game.Package, "res/manifest_res.json"));
        if (!isServed)
            File.Delete(Path.Combine(Game.Output, "server", PackageLayout.ServerManifestArchive));
        world.RunToEnd(again: true);
        Assert.True(world.Flow.mHalted, world.Status);
        Assert.Equal(isServed, ServerFileList.Current.Files != null);
    }

    [Fact]
    public void A_new_release_is_fetched_file_by_file_and_remembered()
    {
        // A script below scripts/ui ends up in res/script/ui.zip, so one new file means two
        // downloads: that archive and the new list.
        Game.Write("scripts/ui/new.lua", "return 1");
        Game.Release(13);
        world.RunToEnd();
        Assert.Equal(13, Versions.GetAppVersion());
        Assert.Equal(
            ["/res/manifest_res.zip", "/res/script/ui.zip"],
            Fetched.Order());
        Assert.Contains("CallJava update_step download_done ", world.Host.Calls);

        // The requests of both runs are counted together. A total that stays at two therefore
        // shows that the second run fetched nothing, while its question already names version 13.
        world.Begin();
        world.RunToEnd();
        Assert.Equal("13", Game.Questions[^1].Query["app"]);
        Assert.Equal(2, Fetched.Count());
    }

    [Fact]
    public void A_release_may_have_files_of_any_name()
    {
        // These names hold characters that mean something in an address. "a%41", for example,
        // would turn into "aA" if it were unescaped once too often, and "100%" is no valid escape
        // at all.
        string[] names = ["a b", "a#b", "100%", "a%41", "what?", "ünï+&"];
        foreach (var name in names)
            Game.Write($"image/{name}.txt", name);
        Game.Release(13);
        world.RunToEnd();
        // Each file holds its own name as text, so a file stored under the wrong name shows up as
        // well as a missing one.
        Assert.All(names, static name =>
            Assert.Equal(name, File.ReadAllText(ClientPaths.PersistentPath($"res/image/{name}.txt"))));
    }

    [Fact]
    public void A_release_may_come_in_archives()
    {
        const string Script = "res/script/ui.zip", Archive = "/res/update.zip";
        Game.Write("scripts/ui/new.lua", "return 1");
        Game.Release(13);
        var script = Game.ReadServed(Script);
        var good = Archives.ZipBytes((Script, script));
        // Cutting 30 bytes off the end takes away the closing record of the zip, which is at least
        // 22 bytes long, so the archive cannot be opened.
        var sent = good[..^30];
        // Both answers read the variable sent when the request comes. The digest in the list thus
        // fits the cut archive too, and the failure comes from the unpacking and not from the
        // check of the download.
        Game.Server.Web.Fault = request => request.Path switch
        {
            Archive => new WebFault { Status = 200, Lie = _ => sent },
            "/version" => new WebFault { Lie = answer => Encoding.UTF8.GetBytes(ListArchive(answer)) },
            _ => null,
        };
        Assert.EndsWith("Error 900", world.RunToEnd());
        // A failed unpacking must leave the stored version at 12, or the next run would take the
        // release for installed.
        Assert.Equal(12, Versions.GetAppVersion());

        // From here on the list and the download both follow the whole archive, so the retry can
        // succeed.
        sent = good;
        world.Flow.GotoLocalVersion();
        world.RunUntil(() => world.Flow.mHalted);
        Assert.Equal(script, File.ReadAllBytes(ClientPaths.PersistentPath(Script)));
        // The archive is a means of transport: its content stays and the file itself goes. The two
        // requests counted below are the broken download and the good one.
        Assert.False(File.Exists(ClientPaths.PersistentPath(Archive)));
        Assert.Equal(13, Versions.GetAppVersion());
        Assert.Equal(2, Fetched.Count(static path => path == Archive));

        // Switches the kind of the list from 0 to 1 and puts the one archive in place of all its
        // entries. The group $1 carries over whatever stands between the two places, so the rest
        // of the answer stays as the server wrote it.
        string ListArchive(byte[] answer) => Regex.Replace(
            Encoding.UTF8.GetString(answer), "\"listKind\":0(.*\"list\":){.*}},\"size\"",
            $$$"""
            "listKind":1$1{"{{{Archive}}}":{"version":13,"md5":"{{{Digests.OfBytes(sent)}}}"}},"size"
            """);
    }

    [Fact]
    public void Many_small_files_come_as_one()
    {
        // The client goes from 12 to 14 in one step. The 500 files are written in both releases,
        // so the comparison below also shows that the content of 14 arrived and not that of 13.
        Publish(13, "old");
        Publish(14, "new");
        world.RunToEnd();
        // One archive stands for the 500 bundles. Its path holds 12, the version that the client
        // has before the update.
        Assert.Equal(["/res/manifest_res.zip", "/res/update/12/0.zip"], Fetched.Order());
        Assert.Equal(14, Versions.GetAppVersion());
        Assert.All(Enumerable.Range(0, 500).Select(Bundle),
            path => Assert.Equal(Game.ReadServed(path), File.ReadAllBytes(ClientPaths.PersistentPath(path))));

        world.Begin();
        world.RunToEnd();
        Assert.Equal(2, Fetched.Count());

        void Publish(int release, string tag)
        {
            for (var i = 0; i < 500; i++)
                Game.Write($"ui/view/p{i}/p{i}.json", $$"""{ "name": "p{{i}}", "tag": "{{tag}}" }""");
            Game.Release(release);
        }

        static string Bundle(int number) => PackageLayout.Bundle($"ui/view/p{number}/p{number}");
    }

    [Fact]
    public void Archives_of_an_update_that_was_overtaken_do_not_stay()
    {
        const string Archive = "/res/update/11/0.zip";
        // Puts in place what an earlier update could have left: the archive on disk and its entry
        // in the index. Both must be gone afterwards, as an entry without a file, or a file
        // without an entry, would be half a cleanup.
        ResourceWorld.Put(ClientPaths.PersistentPath(Archive), [1]);
        world.Index.RecordDownloaded(Archive, 12, Digests.OfBytes([1]));
        Game.Release(13);
        world.RunToEnd();
        Assert.Null(world.Index.FindDownloadedEntry(Archive));
        Assert.False(File.Exists(ClientPaths.PersistentPath(Archive)));
    }

    [Fact]
    public void An_update_that_begins_again_while_it_unpacks_comes_to_its_end()
    {
        // So many files keep the unpacking busy over several steps, which leaves room to restart
        // in the middle of it.
        for (var i = 0; i < 1500; i++)
            Game.Write($"image/{i}.txt", $"text {i}");
        Game.Release(13);
        world.RunUntil(() => world.Flow.CurrentState == nameof(UnzipState));
        // Waits until one unpacked file is recorded, so the restart meets an update that is partly
        // done.
        world.RunUntil(() => world.Index.FindDownloadedEntry("/res/image/1.txt") != null);
        world.Flow.Restart();
        world.RunToEnd();
        Assert.Equal(13, Versions.GetAppVersion());
    }

    [Fact]
    public void Without_a_backup_the_main_server_is_asked_again()
    {
        Game.Release(13);
        // With no backup address a failed download has nowhere else to go. The fault hits the
        // first request for the list, so the two fetches are the refused one and its repetition.
        Game.Server.Version.Settings["BackupDownloadUrl"] = "";
        Game.Server.Web.Fault = static request =>
            request is { Path: "/res/manifest_res.zip", Number: 1 } ? new WebFault { Status = 503 } : null;
        world.RunToEnd();
        Assert.Equal((2, 13), (Fetched.Count(), Versions.GetAppVersion()));
    }

    [Fact]
    public void Another_package_takes_the_stored_versions_back()
    {
        world.RunToEnd();
        Game.Release(20);
        Game.Install();
        // Stands for the list of an interrupted update. It belongs to the former package, so the
        // new one has to remove it and set the pending version back to -1.
        File.WriteAllText(ClientPaths.PersistentPath(PendingDownloadFile.Name), "{}");
        world.RunToEnd(again: true);
        Assert.Equal(("20", -1), ((string?)Game.Questions[^1].Query["app"], Versions.GetPendingVersion()));
        Assert.False(File.Exists(ClientPaths.PersistentPath(PendingDownloadFile.Name)));
    }

    [Fact]
    public void A_client_that_held_everything_looks_for_more_with_the_next_package()
    {
        world.RunToEnd();
        // Version and level both at RLT_FULL_3 mark a client that holds everything, for which the
        // next start turns the download on demand off. The new package must turn it on again, as
        // it may lack files.
        Versions.SetResourceVersion((int)ResourceLevel.RLT_FULL_3);
        Versions.SetResourceLevel((int)ResourceLevel.RLT_FULL_3);
        world.Begin();
        world.RunToEnd();
        Assert.False(ClientConfig.OnDemandDownload.Value);
        Game.Release(20);
        Game.Install();
        world.Begin();
        world.RunToEnd();
        Assert.True(ClientConfig.OnDemandDownload.Value);
    }

    [Fact]
    public void An_older_client_does_not_use_the_files_of_a_newer_one()
    {
        const string Script = "/res/script/ui.zip";
        world.RunToEnd();
        ResourceWorld.Put(ClientPaths.PersistentPath(Script), "newer"u8.ToArray());
        world.Index.RecordDownloaded(Script, int.MaxValue, Digests.OfBytes("newer"u8.ToArray()));
        // Makes the storage look as if a package one version newer had run here before.
        Versions.SetPackageAppVersion(GameWorld.FirstVersion + 1);
        world.Begin();
        // Directly after the start the index still points to the stored file. The run that follows
        // has to settle the matter, and its effect is checked after one more start.
        Assert.Equal(ResourceLocationKind.READ_PERSISTENTDATA, world.Index.GetLocation(Script));
        world.RunToEnd();
        world.Begin();
        Assert.Equal(ResourceLocationKind.READ_STREAMINGASSETS, world.Index.GetLocation(Script));
    }

    [Fact]
    public void A_package_with_other_files_is_what_plays_until_the_server_names_stored_ones()
    {
        const string Script = "/res/script/ui.zip";
        world.RunToEnd();
        ResourceWorld.Put(ClientPaths.PersistentPath(Script), "stored"u8.ToArray());
        var md5 = Digests.OfBytes("stored"u8.ToArray());
        world.Index.RecordDownloaded(Script, int.MaxValue, md5);
        Game.Write("scripts/data/new.lua", "return 1");
        // The version stays the same while the files differ, so the client cannot recognise the
        // new package by its number alone.
        Game.Release(GameWorld.FirstVersion);
        Game.Install();
        world.Begin();
        world.RunToEnd();
        Assert.Equal(ResourceLocationKind.READ_STREAMINGASSETS, world.Index.GetLocation(Script));

        world.Begin();
        // The call matters for its effect as well as its result: it returns false, and afterwards
        // the index points to the stored copy with this md5. It must therefore come before the
        // check of the location.
        Assert.False(world.Index.CompareMd5(Script, md5, int.MaxValue));
        Assert.Equal(ResourceLocationKind.READ_PERSISTENTDATA, world.Index.GetLocation(Script));
    }

    [Fact]
    public void A_release_whose_loading_screen_cannot_be_used_gives_way_to_the_next()
    {
        // A screen with nothing but a name lacks the parts that the update needs to show itself.
        // Release 14 still holds this file, so the client has to manage without it both times.
        Game.Write("ui/loading.json", """{ "name": "loading" }""");
        Game.Release(13);
        world.RunToEnd();
        world.Begin();
        Assert.NotEmpty(world.TextOf("clearCacheTxt"));
        Game.Release(14);
        world.RunToEnd();
        Assert.Equal(14, Versions.GetAppVersion());
    }

    [Fact]
    public void An_update_that_begins_again_does_not_end_with_the_downloads_of_the_former_one()
    {
        const string List = "/res/manifest_res.zip";
        Game.Release(13);
        // Holds back the answer for the list until Set is called, so the restart happens while the
        // download is under way.
        using var answer = Game.Server.Web.Hold(List);
        world.RunUntil(() => world.Flow.CurrentState == nameof(DownloadState));
        // A panel that is not built keeps the restarted update in its first state. The late
        // download then arrives before the new update has begun any of its own.
        world.Panel.IsBuilt = false;
        world.Flow.Restart();
        answer.Set();
        world.RunUntil(() => world.Index.FindDownloadedEntry(List) != null);
        // A few more steps give the old download the chance to push the new update on, which it
        // must not do.
        for (var i = 0; i < 10; i++)
            world.Step();
        Assert.Equal(nameof(UpdateStartState), world.Flow.CurrentState);

        world.Panel.IsBuilt = true;
        world.RunToEnd();
        Assert.Equal(13, Versions.GetAppVersion());
    }

    [Fact]
    public void Scenes_that_are_kept_get_their_new_cells_with_an_update()
    {
        Game.Write("scene/yard.json", """{ "name": "yard" }""");
        Game.Write("scene/yard.map.txt", "..");
        Game.Release(GameWorld.FirstVersion);
        Game.Install();
        world.RunToEnd();
        var old = ReadCells();

        Game.Write("scene/yard.map.txt", "#.");
        Game.Release(13);
        // Restart and not Begin: the same client goes on running, so cells that it already holds
        // in memory have to be replaced and not just the file.
        world.Flow.Restart();
        world.RunToEnd();
        Assert.NotEqual(old, ReadCells());

        byte[] ReadCells()
        {
            var isThere = false;
            SceneConfigLoader.Load("yard", "yard", () => isThere = true);
            // The loading moves on only while the late managers are updated, so the wait does that
            // itself. It also lets all loaders finish, so that none is left over from the first
            // reading when the second begins.
            world.RunUntil(() =>
            {
                Client.UpdateLateManagers();
                return isThere && BatchManager.Current.LoaderCount == 0;
            });
            Assert.True(SceneConfigLoader.TryGet("yard", "yard", out var cells));
            return cells!.Bytes;
        }
    }

    [Fact]
    public void An_interrupted_update_goes_on_with_what_is_left()
    {
        Game.Write("scripts/ui/new.lua", "return 1");
        Game.Write("scripts/data/new.lua", "return 2");
        Game.Release(13);
        // An answer that never comes keeps the update open: data.zip arrives, ui.zip does not, and
        // 13 stays pending.
        Game.Server.Web.Fault = static request =>
            request.Path == "/res/script/ui.zip" ? new WebFault { Delay = Timeout.InfiniteTimeSpan } : null;
        world.RunUntil(() =>
            world.Index.FindDownloadedEntry("/res/script/data.zip") != null && Versions.GetPendingVersion() == 13);

        Game.Server.Web.Fault = null;
        world.Begin();
        world.RunToEnd();
        // One request over both runs proves that the second one kept the file that was already
        // there.
        Assert.Single(Game.Server.Web.Requests, static request => request.Path == "/res/script/data.zip");
        Assert.NotNull(world.Index.FindDownloadedEntry("/res/script/ui.zip"));
        Assert.Equal(13, Versions.GetAppVersion());
    }

    [Fact]
    public void Files_that_the_server_has_mended_meanwhile_do_not_hold_up_an_interrupted_update()
    {
        Game.Write("scripts/ui/new.lua", "return 1");
        Game.Release(13);
        Game.Server.Web.Fault = static request =>
            request.Path == "/res/script/ui.zip" ? new WebFault { Delay = Timeout.InfiniteTimeSpan } : null;
        world.RunUntil(() => Versions.GetPendingVersion() == 13);

        Game.Server.Web.Fault = null;
        // Releases 13 once more with other content. What the interrupted update remembers about
        // ui.zip no longer fits what the server sends.
        Game.Write("scripts/ui/new.lua", "return 'better'");
        Game.Release(13);
        world.Begin();
        world.RunToEnd();
        Assert.Equal(13, Versions.GetAppVersion());
        Assert.Equal(
            Game.ReadServed("res/script/ui.zip"), File.ReadAllBytes(ClientPaths.PersistentPath("res/script/ui.zip")));
    }

    [Fact]
    public void An_interrupted_update_takes_also_files_that_were_mended_after_it_had_fetched_them()
    {
        const string Mended = "res/script/data.zip";
        Game.Write("scripts/ui/new.lua", "return 1");
        Game.Write("scripts/data/new.lua", "return 2");
        Game.Release(13);
        Game.Server.Web.Fault = static request =>
            request.Path == "/res/script/ui.zip" ? new WebFault { Delay = Timeout.InfiniteTimeSpan } : null;
        // Makes the client write its list of pending files often, since the wait below reads that
        // list from disk.
        UpdateDownloadManager.Current.SetSyncInterval(1);
        // The pending version is tested first, because reading the list throws while there is no
        // file. Once data.zip is off the list, the client counts it as fetched, and only a new
        // comparison with the server can bring it back.
        world.RunUntil(() => Versions.GetPendingVersion() == 13 && !PendingList().Contains(Mended));

        Game.Server.Web.Fault = null;
        Game.Write("scripts/data/new.lua", "return 'better'");
        Game.Release(13);
        world.Begin();
        world.RunToEnd();
        Assert.Equal(Game.ReadServed(Mended), File.ReadAllBytes(ClientPaths.PersistentPath(Mended)));

        static string PendingList() => File.ReadAllText(ClientPaths.PersistentPath(PendingDownloadFile.Name));
    }

    [Fact]
    public void A_silent_server_is_asked_again_then_elsewhere_then_given_up_until_the_player_returns()
    {
        Game.Server.Web.Fault = static request => request.Path == "/version" ? new WebFault { Status = 503 } : null;
        world.IsHurried = true;
        Assert.EndsWith("Error 103", world.RunToEnd());
        world.RunUntil(() => Game.Questions.Length == 10);
        // Of the ten questions four go to the backup, which leaves six for the main server.
        Assert.Equal(4, Game.Questions.Count(static question => question.Query.ContainsKey("backup")));
        Assert.Contains("CallJava update_step configuration_failed ", world.Host.Calls);

        Game.Server.Web.Fault = null;
        world.IsHurried = false;
        // Losing the focus must not start anything. Getting it back is what takes the client out
        // of the error state, and by then the server answers again.
        Runtime.Current.Program.SetFocus(false);
        world.Step();
        Assert.True(world.Flow.IsInErrorState());
        Runtime.Current.Program.SetFocus(true);
        world.RunUntil(() => world.Flow.mHalted);
    }

    [Fact]
    public void Without_any_address_the_game_must_be_installed_again_and_with_the_second_one_it_plays()
    {
        Install("Settings = { ChannelName = 'test' }");
        Assert.EndsWith("Error 500", world.RunToEnd(again: true));
        // Only the backup address is set here, and that has to be enough to reach the game.
        Install($"Settings = {{ BackupVersionServerUrl = '{Game.Server.Web.Url}/version' }}");
        world.IsHurried = true;
        world.RunToEnd(again: true);
        Assert.True(world.Flow.mHalted, world.Status);

        void Install(string settings) => File.WriteAllText(Path.Combine(Game.Package, PackageLayout.Settings), settings);
    }

    /// <summary>
    /// The cases go from text without any markers, over JSON of the wrong shape, to Lua that does
    /// not parse, gives values of the wrong type, never ends, calls os.remove or builds a text of a
    /// billion characters.
    /// </summary>
    [Theory]
    [InlineData("nothing at all")]
    [InlineData("[version-json>>{\"code\":0,\"listKind\":0}<<version-json][version-lua>>ServerAnswer={}<<version-lua]")]
    [InlineData("[version-json>>{\"code\":7}<<version-json]")]
    [InlineData("[version-json>>[1]<<version-json][version-lua>><<version-lua]")]
    [InlineData("ANSWER(while true do end)")]
    [InlineData("ANSWER(ServerAnswer = 5)")]
    [InlineData("ANSWER(ServerAnswer = { ServerResVersion = 'many' })")]
    [InlineData("ANSWER(ServerAnswer = { DownloadUrl = {} })")]
    [InlineData("ANSWER(os.remove('x') ServerAnswer = {})")]
    [InlineData("ANSWER(ServerAnswer = { Text = (' '):rep(1e9) })")]
    [InlineData("ANSWER(ServerAnswer = )")]
    public void An_answer_that_makes_no_sense_counts_as_none(string answer)
    {
        // Takes off the seven characters "ANSWER(" and the last bracket, so "ANSWER(ServerAnswer =
        // 5)" gives "ServerAnswer = 5". The JSON around it is well formed, so that the Lua alone
        // decides the case.
        var bad = answer.StartsWith("ANSWER", StringComparison.Ordinal)
            ? "[version-json>>{\"code\":0,\"listKind\":0,\"updateList\":null}<<version-json]"
                + $"[version-lua>>{answer[7..^1]}<<version-lua]"
            : answer;
        Game.Server.Web.Fault = request =>
            request is { Path: "/version", Number: 1 } ? new WebFault { Lie = _ => Encoding.UTF8.GetBytes(bad) } : null;
        world.RunUntil(() => Game.Questions.Length == 1);
        // After the bad answer the client must neither go on nor fail at once, but stay in the
        // version check. Moving the clock on by 16 seconds then brings the next question, which
        // gets a proper answer.
        for (var i = 0; i < 100; i++)
            world.Step();
        Assert.Equal(nameof(VersionCheckState), world.Flow.CurrentState);
        world.Pass(seconds: 16);
        world.RunUntil(() => world.Flow.mHalted);
        Assert.NotEqual(1, Game.Questions.Length);
        Assert.Equal(12, ServerAnswer.Current.ServerResVersion);
    }

    /// <summary>
    /// Code 1 ends with the same error as a server that does not answer, code 2 with one of its
    /// own.
    /// </summary>
    [Theory]
    [InlineData(1, "Error 103")]
    [InlineData(2, "Error 101")]
    public void A_refusal_ends_the_update(int code, string status)
    {
        Game.Server.Version.Code = code;
        Assert.EndsWith(status, world.RunToEnd());
    }

    [Fact]
    public void Without_a_window_the_terminal_hears_why_it_ends_also_of_a_masked_package()
    {
        var (terminal, program) = (Console.Error, Runtime.Current.Program);
        var lines = new StringWriter();
        // The error stream belongs to the whole process. It is put back before the assertion, so a
        // failed comparison does not leave it redirected for other tests.
        Console.SetError(lines);
        (EngineLog.PrintsLines, program.IsOffscreen) = (false, true);
        world.Flow.Fail(UpdateErrorCode.LS_TIMEOUT);
        program.IsOffscreen = false;
        Console.SetError(terminal);
        Assert.Contains("Error 700", lines.ToString());
    }

    [Fact]
    public void An_answer_that_comes_too_late_changes_nothing()
    {
        var isHeld = true;
        Game.Server.Web.Fault = request =>
            isHeld && request.Path == "/version" ? new WebFault { Delay = TimeSpan.FromSeconds(1) } : null;
        world.RunUntil(() => Game.Questions.Length == 1);
        // The answer already under way stays delayed, while later requests would be answered at
        // once.
        isHeld = false;
        world.Flow.Fail(UpdateErrorCode.LS_PLATFORM_ERROR);
        // Steps on long enough for the late answer to come in. The error set by Fail must still
        // stand then.
        for (var i = 0; i < 1500; i++)
            world.Step();
        Assert.EndsWith("Error 600", world.Status);
    }

    /// <summary>
    /// The host answers in text, so "10" means ten free bytes, too few for the update.
    /// </summary>
    [Theory]
    [InlineData("IsExternalStorageMounted", "false", "Error 300")]
    [InlineData("GetFreeStorageBytes", "10", "Error 302")]
    public void Without_storage_nothing_is_downloaded(string question, string answer, string status)
    {
        Game.Release(13);
        world.Host.Answers[question] = answer;
        Assert.EndsWith(status, world.RunToEnd());
    }

    [Fact]
    public void What_a_killed_run_had_reserved_is_free_for_the_next()
    {
        Game.Release(13);
        // A .part file as an interrupted download leaves it. The check below looks through all
        // folders under res for such files.
        ResourceWorld.Put(ClientPaths.PersistentPath("res/model/m_killed.ab.part"), [1]);
        world.Host.Answers["GetFreeStorageBytes"] = "10";
        world.RunToEnd();
        Assert.Empty(Directory.GetFiles(ClientPaths.PersistentPath("res"), "*.part", SearchOption.AllDirectories));
    }

    [Fact]
    public void On_mobile_data_the_player_decides()
    {
        Game.Release(13);
        ApplicationHost.Reachability = Reachability.CarrierData;
        // The reachability is static, so it is put back even if an assertion fails; otherwise
        // later tests would run as if on mobile data.
        try
        {
            world.RunUntil(() => world.Status == "Waiting for your answer");
            Click("cancelBtn");
            Assert.Equal("The game cannot start without the update.", world.Status);
            world.Flow.GotoLocalVersion();
            world.RunUntil(() => world.Status == "Waiting for your answer");
            var question = world.TextOf("dialogTxt");
            // Two clicks open the other question, and a single cancel must bring the first one
            // back. A second click may therefore not take the other question for the one to return
            // to.
            ClickListener.Get(world.Panel.clearCacheTxt!).onClick!(null);
            ClickListener.Get(world.Panel.clearCacheTxt!).onClick!(null);
            Assert.NotEqual(question, world.TextOf("dialogTxt"));
            Click("cancelBtn");
            Assert.Equal(question, world.TextOf("dialogTxt"));
            Click("confirmBtn");
            world.RunUntil(() => world.Flow.mHalted);
            Assert.Equal(13, Versions.GetAppVersion());
        }
        finally
        {
            ApplicationHost.Reachability = Reachability.LocalNetwork;
        }
    }

    [Fact]
    public void Without_network_it_waits_then_gives_up()
    {
        ApplicationHost.Reachability = Reachability.None;
        world.IsHurried = true;
        try
        {
            Assert.EndsWith("Error 301", world.RunToEnd());
            // The missing network is noticed before the version check, so the server hears
            // nothing.
            Assert.Empty(Game.Questions);
        }
        finally
        {
            ApplicationHost.Reachability = Reachability.LocalNetwork;
        }
    }

    [Fact]
    public void A_client_that_is_too_old_says_so()
    {
        Game.Server.Version.Settings["AppUpdateKind"] = 2;
        Game.Server.Version.Settings["resAppUpdateArg"] = "http://shop";
        Assert.EndsWith("Error 102", world.RunToEnd());
        Assert.Contains(
            world.Host.Calls, static call => call.StartsWith("ShowAppUpdateDialog") && call.EndsWith("http://shop"));
    }

    [Fact]
    public void A_downloaded_replacement_takes_its_place_and_asks_for_a_restart()
    {
        Game.Server.Version.Settings["ApplyReplacement"] = 1;
        ResourceWorld.Put(ClientPaths.PersistentPath("res/client.patch"), [1]);
        ResourceWorld.Put(ClientPaths.PersistentPath("res/client.patch.new"), [2]);
        world.RunUntil(() => world.Flow.CurrentState == nameof(UpdateFinishState));
        Assert.Equal([2], File.ReadAllBytes(ClientPaths.PersistentPath("res/client.patch")));
        // The replacement is in place, but the running client still works with the old one. It
        // therefore waits for the restart and does not hand over to the game.
        Assert.False(world.Flow.mHalted);
        Click("confirmBtn");
        Assert.Contains("RestartApplication", world.Host.Calls);

        world.Begin();
        // The server still asks for a replacement, but no .new file is left. The record must thus
        // say that nothing was replaced this time and that the patch is there.
        world.RunUntil(() => world.Flow.mHalted);
        Assert.Matches(
            "\"replaced\": false,\\s*\"present\": true",
            File.ReadAllText(ClientPaths.PersistentPath("update_finish.json")));
    }

    [Fact]
    public void Privacy_terms_hold_the_update_until_they_are_accepted()
    {
        File.AppendAllText(
            Path.Combine(ClientPaths.StreamingAssetsRoot, PackageLayout.Settings), "\nSettings.PrivacyConfirm = 1");
        // The settings were read before the line was added, so they have to be loaded again to
        // take effect.
        SettingsScripts.LoadSettings();
        for (var i = 0; i < 200; i++)
            world.Step();
        Assert.Equal(nameof(LocalVersionState), world.Flow.CurrentState);
        Assert.StartsWith("Do you accept", world.TextOf("dialogTxt"));
        // Until the player accepts, no request at all may go out, not even the notice of the first
        // run.
        Assert.Empty(Game.Server.Web.Requests);
        Click("confirmBtn");
        world.RunToEnd();
        WaitForNotice();
        world.RunToEnd(again: true);
    }

    [Fact]
    public void The_screen_shows_how_much_of_a_long_file_has_come()
    {
        // 3 << 20 bytes are 3 MB and the stall comes after 2 << 20, so the display stops at 2.0 of
        // 3.0 MB. The wait itself is the test: it looks for exactly that text.
        var picture = new byte[3 << 20];
        new Random(1).NextBytes(picture);
        Game.Write("image/large.png", picture);
        Game.Release(13);
        Game.Server.Web.Fault = static request =>
            request.Path == "/res/image/large.png" ? new WebFault { StallAfter = 2 << 20 } : null;
        world.RunUntil(() => world.TextOf("progressTxt").StartsWith(" 2.0 MB of 3.0 MB"));
    }

    [Fact]
    public void A_list_that_leaves_the_storage_writes_nothing_outside()
    {
        Game.Release(13);
        // Rewrites the path of an entry so that it climbs two folders up. The check is made on the
        // requests: a path that leads out of the storage must not even be asked for.
        Game.Server.Web.Fault = request => request.Path == "/version" ? new WebFault
        {
            Lie = body => Encoding.UTF8.GetBytes(
                Encoding.UTF8.GetString(body).Replace("\"/res/common.ab\"", "\"/../../common.ab\"")),
        } : null;
        world.RunToEnd();
        Assert.DoesNotContain(
            Game.Server.Web.Requests, static request => request.Path.EndsWith("common.ab", StringComparison.Ordinal));
    }

    /// <summary>
    /// Calls the button's handler directly, without a pointer or a position on the screen. First
    /// throws if the panel has no button of that name, so a wrong name fails the test and is not
    /// passed over.
    /// </summary>
    void Click(string button) => ButtonListener.Get(
        world.Panel.SceneObject.ComponentsBelow<UILib.Button>(true)
            .First(target => target.Name == button)).onClick!(null);
}
