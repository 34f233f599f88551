/*
 * Plays whole updates with a small game, its packer, its server and a client. A test writes files,
 * packs them with Game.Release, runs the client with world.RunToEnd and compares what it then
 * reads with AssertPlays. The world starts with release 12 installed; a later release reaches the
 * client as an update, unless Game.Install puts it in the package first. Trouble comes from web
 * faults, replaced files on the server and links to a full device. With again: true the client
 * begins once more on what it has stored.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Kelmo.Engine;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>What the client stores and plays is one release, whole, or an error says why not.</summary>
public sealed class ReleaseTests : IDisposable
{
    /// <summary>
    /// Relative to the server's folder as well as to the client's storage, hence without the
    /// leading slash that requests and the index use.
    /// </summary>
    const string List = "res/manifest_res.zip";

    static readonly TimeSpan Year = TimeSpan.FromDays(365);

    readonly UpdateWorld world = new();

    GameWorld Game => world.Game;

    static StoredVersions Versions => StoredVersions.Current;

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Twenty changed files are enough for an update archive, while a single one is fetched by
    /// itself, so both ways are tried.
    /// </summary>
    [Theory]
    [InlineData("no room", 20, "Error 302")]
    [InlineData("no room", 1, "Error 302")]
    [InlineData("broken", 20, "Error 900")]
    public void An_update_whose_list_cannot_be_used_is_not_done_and_goes_on_when_it_can(
        string trouble, int files, string expected)
    {
        Write(files, "old");
        Game.Release(13);
        world.RunToEnd();
        // Tidying removes unfinished .part files, so it has to be over before one is put there as
        // a link.
        world.Index.Tidying.Wait();
        Write(files, "new");
        Game.Release(14);
        var list = Game.ReadServed(List);
        if (trouble == "broken")
            Game.Serve(List, [1, 2, 3]);
        else
            FillDisk(PackageLayout.ServerManifest + ".new.part", "storage_check");
        Assert.EndsWith(expected, world.RunToEnd(again: true));
        // The failed update must not count as done, whatever it has fetched.
        Assert.Equal(13, Versions.GetAppVersion());

        // Mends the broken list. In the other cases the list was good, and the client itself has
        // deleted the links when writing to them failed.
        Game.Serve(List, list);
        Assert.DoesNotContain("Error", world.RunToEnd(again: true));
        Assert.Equal(14, Versions.GetAppVersion());
        AssertPlays(files, "new");
        // The archive may be fetched once in both runs together: the second one goes on with what
        // the first has stored.
        Assert.InRange(Game.Server.Web.Requests.Count(static request => request.Path == "/res/update/13/0.zip"), 0, 1);
    }

    [Fact]
    public void Without_room_for_the_index_no_release_counts_as_the_newest()
    {
        const string Index = "resources.db";
        Write(1, "new");
        Game.Release(13);
        // The index has to let go of its database before a link can take the file's place.
        world.Index.Shutdown();
        File.Delete(ClientPaths.PersistentPath(Index));
        FillDisk(Index, "storage_check");
        Assert.EndsWith("Error 302", world.RunToEnd(again: true));
        // Coming back to the foreground makes the client try again. The link is still there, so
        // this ends in an error too, and not with a release taken for the newest.
        ComeBack();
        world.RunUntil(() => world.Status.EndsWith("Error 500", StringComparison.Ordinal));

        File.Delete(ClientPaths.PersistentPath(Index));
        ComeBack();
        world.RunUntil(() => world.Flow.mHalted);
        AssertPlays(1, "new");
        Assert.Equal(13, Versions.GetAppVersion());

        void ComeBack()
        {
            Runtime.Current.Program.SetFocus(false);
            // A frame without focus lies between, so that the client sees it go and return.
            world.Step();
            Runtime.Current.Program.SetFocus(true);
        }
    }

    /// <summary>
    /// With 0 the update is skipped before anything of it was fetched; with 10 it breaks off once
    /// that file is stored.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(10)]
    public void An_update_that_was_skipped_comes_when_it_is_no_longer(int fetched)
    {
        Write(20, "package");
        Game.Release(GameWorld.FirstVersion);
        Game.Install();
        world.RunToEnd(again: true);
        Write(20, "update");
        Game.Release(13);
        if (fetched > 0)
        {
            world.Begin();
            world.RunUntil(() => world.Index.FindDownloadedEntry($"/res/image/{fetched}.txt") != null);
        }

        // The first run skips the update and the second does not. What was fetched earlier or
        // noted while skipping must not keep the second from completing it.
        foreach (var isSkipped in (int[])[1, 0])
        {
            Game.Server.Version.Settings["SkipUpdate"] = isSkipped;
            world.RunToEnd(again: true);
        }

        AssertPlays(20, "update");
    }

    [Fact]
    public void A_package_does_not_take_the_list_that_an_older_update_was_about_to()
    {
        world.RunToEnd();
        Write(1, "older");
        Game.Release(13);
        var list = Game.ReadServed(List);
        Write(1, "newer");
        Game.Release(14);
        Game.Install();
        // The list of release 13 lies where an interrupted update would have left it, while the
        // package is already 14 and brings its own.
        ResourceWorld.Put(ClientPaths.PersistentPath(List), list);
        world.RunToEnd(again: true);
        Assert.Equal(Digests.OfBytes("newer0"u8.ToArray()), ServerFileList.Current.GetServerFileMd5("/res/image/0.txt"));
    }

    [Fact]
    public void A_file_that_a_release_no_longer_has_keeps_nobody_from_its_update()
    {
        const string Gone = "/res/image/1.txt";
        Write(2, "new");
        Game.Release(13);
        // The answer never comes, so the update is still waiting for this file when the client
        // starts again.
        RunUntilAskedFor(Gone, new WebFault { Delay = Timeout.InfiniteTimeSpan });
        // The update has to be noted as pending first, or the next start would have nothing to
        // take up.
        world.RunUntil(static () => Versions.GetPendingVersion() == 13);

        Game.Server.Web.Fault = null;
        Game.Delete("image/1.txt");
        // The number stays 13 but the list is now shorter. Going on with the old list would ask
        // for a file that no longer exists.
        Game.Release(13);
        Assert.DoesNotContain("Error", world.RunToEnd(again: true));
        Assert.Equal((13, null), (Versions.GetAppVersion(), world.Index.FindDownloadedEntry(Gone)));
        AssertPlays(1, "new");
    }

    [Fact]
    public void A_release_that_changes_while_it_is_fetched_gives_way_to_the_next()
    {
        Write(2, "old");
        Game.Release(13);
        // The server seems to change in the middle of the update: the bytes do not fit the list of
        // release 13. They are exactly those of release 14, so the fault can stay in place.
        RunUntilAskedFor("/res/image/0.txt", new WebFault { Lie = static _ => "new0"u8.ToArray() });
        Write(2, "new");
        Game.Release(14);
        Assert.DoesNotContain("Error", world.RunToEnd());
        AssertPlays(2, "new");
        Assert.Equal(14, Versions.GetAppVersion());
    }

    /// <summary>
    /// File 0 has changed and fails its digest, in the second case also with 2097152 more
    /// characters; file 1 is gone from the server.
    /// </summary>
    [Theory]
    [InlineData(0, 0, DownloadResult.MD5_NOT_MATCH)]
    [InlineData(0, 2 << 20, DownloadResult.MD5_NOT_MATCH)]
    [InlineData(1, 0, DownloadResult.FAILED)]
    public void A_release_that_was_mended_under_its_number_reaches_whoever_could_not_get_a_file_of_it(
        int file, int growth, DownloadResult expected)
    {
        Write(2, "old");
        Game.Release(13);
        world.RunToEnd();
        var mended = "new" + new string('x', growth);
        Write(1, mended);
        Game.Delete("image/1.txt");
        Game.Release(13);
        DownloadResult? result = null;
        // The client still has the list from before the mending, so it expects the old content.
        DownloadManager.Current.RequestDownload(
            $"/res/image/{file}.txt", DownloadPriority.DownloadPRI_Common, task => result = task.Result);
        world.RunUntil(() => result != null);
        Assert.Equal(expected, result);

        // The number is the same as the stored one, so it is the failed download that must make
        // this start look for a new list.
        Assert.DoesNotContain("Error", world.RunToEnd(again: true));
        AssertPlays(1, mended);
    }

    /// <summary>For as long as a file is asked for so often.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(4, true)]
    public void A_file_that_finds_no_room_in_the_index_is_fetched_again_or_the_update_says_so(int attempts, bool isTold)
    {
        Write(1, "new");
        Game.Release(13);
        // Every attempt to enter a .txt file in the index fails until the trigger is dropped,
        // although the download itself succeeds.
        Run("CREATE TRIGGER full BEFORE INSERT ON files WHEN new.path LIKE '%.txt' BEGIN SELECT RAISE(ABORT, 'full'); END");
        FillDisk("storage_check");
        Game.Server.Web.Fault = request =>
        {
            // With 1 the second request already finds room and the player sees no error. With 4
            // the update gives up before a fifth request, which then comes in the next run and
            // removes the trigger.
            if (request.Path == "/res/image/0.txt" && request.Number == attempts + 1)
                Run("DROP TRIGGER full");
            return null;
        };
        Assert.Equal(isTold, world.RunToEnd().EndsWith("Error 302", StringComparison.Ordinal));
        world.RunToEnd(again: true);
        AssertPlays(1, "new");

        static void Run(string statement) => RunIn(ClientParts.Of<IndexDatabase>(), statement);
    }

    /// <summary>
    /// Reaches a method of the index by its name and signature. Renaming it there still compiles,
    /// but this call then fails at run time.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = "Run")]
    static extern DataTable? RunIn(IndexDatabase index, string statement, params object?[] values);

    [Fact]
    public void A_file_that_stays_damaged_on_the_server_ends_the_update()
    {
        Write(1, "new");
        Game.Release(13);
        // The list keeps the digest of the good file, so no further attempt can succeed.
        Game.Serve("res/image/0.txt", "damaged"u8.ToArray());
        Assert.EndsWith("Error 701", world.RunToEnd());
    }

    [Fact]
    public void What_was_unpacked_before_a_client_was_killed_is_not_fetched_again()
    {
        const string Archive = "/res/update/12/0.zip";
        Write(20, "new");
        Game.Release(13);
        // Waiting for the state to begin and then to end stops the client right after unpacking.
        world.RunUntil(() => world.Flow.CurrentState == nameof(UnzipState));
        world.RunUntil(() => world.Flow.CurrentState != nameof(UnzipState));
        Assert.False(File.Exists(ClientPaths.PersistentPath(Archive)));
        // Takes back what the client has noted about its progress, as if it had been killed before
        // that; the unpacked files stay.
        Versions.DistrustStorage();
        Versions.SetAppVersion(GameWorld.FirstVersion);
        world.RunToEnd(again: true);
        AssertPlays(20, "new");
        Assert.Equal(13, Versions.GetAppVersion());
        // One request in both runs: the second recognises the files although the archive is
        // deleted.
        Assert.Single(Game.Server.Web.Requests, static request => request.Path == Archive);
    }

    [Fact]
    public void What_is_wrong_in_an_archive_is_fetched_by_itself()
    {
        Write(20, "new");
        Game.Release(13);
        // File 0 is right, file 1 has the wrong content and the other 18 are missing; all but the
        // first have to be fetched singly.
        Game.Serve("res/update/12/0.zip", Archives.Zip(("res/image/0.txt", "new0"), ("res/image/1.txt", "old1")));
        Assert.DoesNotContain("Error", world.RunToEnd());
        AssertPlays(20, "new");
    }

    [Fact]
    public void A_release_plays_whatever_the_clocks_say_and_a_newer_package_stays_as_it_is()
    {
        Write(1, "package");
        Game.Release(GameWorld.FirstVersion, Year);
        Game.Install();
        world.Begin();
        Write(1, "update");
        // The update is packed by a machine whose clock is two years behind that of the package,
        // and which knows nothing of earlier releases. Only the version number can tell which is
        // newer.
        Game.Release(13, -Year, isElsewhere: true);
        // The second start must not fall back to the package, which seems younger by its date.
        for (var run = 0; run < 2; run++)
        {
            world.RunToEnd(again: true);
            AssertPlays(1, "update");
        }

        Write(1, "newer");
        Game.Release(15, -Year, isElsewhere: true);
        Game.Install();
        Write(1, "older");
        // Now the server offers less than the package has, with a date that looks later.
        Game.Release(14, Year, isElsewhere: true);
        // Only requests from here on count, since the file was fetched earlier for release 13.
        var asked = Game.Server.Web.Requests.Length;
        for (var run = 0; run < 2; run++)
        {
            world.RunToEnd(again: true);
            AssertPlays(1, "newer");
        }

        Assert.DoesNotContain(Game.Server.Web.Requests[asked..], static request => request.Path == "/res/image/0.txt");
    }

    [Fact]
    public void A_server_that_goes_back_takes_players_along_also_those_who_were_under_way()
    {
        Write(20, "package");
        Game.Release(GameWorld.FirstVersion);
        Game.Install();
        world.RunToEnd(again: true);
        Write(20, "update");
        Game.Release(13);
        world.Begin();
        // At least one file of release 13 is stored, the update is not finished, and the server
        // then returns to 12.
        world.RunUntil(() => world.Index.FindDownloadedEntry("/res/image/0.txt") != null);
        Write(20, "package");
        Game.Release(GameWorld.FirstVersion);
        world.RunToEnd(again: true);
        // All twenty must be the package's, including those already replaced by the broken-off
        // update.
        AssertPlays(20, "package");
    }

    [Theory]
    [InlineData("gone")]
    [InlineData("damaged")]
    public void A_stored_list_that_has_suffered_is_fetched_again(string accident)
    {
        Write(1, "new");
        Game.Release(13);
        world.RunToEnd();
        var list = ClientPaths.PersistentPath(PackageLayout.ServerManifest);
        File.Delete(list);
        if (accident == "damaged")
            File.WriteAllText(list, "{");
        world.RunToEnd(again: true);
        // Only the list has suffered; the file it names is still good and is not to be fetched
        // again.
        Assert.False(world.Index.NeedsDownload("/res/image/0.txt"));
        Assert.Equal(Digests.OfBytes("new0"u8.ToArray()), ServerFileList.Current.GetServerFileMd5("/res/image/0.txt"));
    }

    [Fact]
    public void Nothing_half_written_stays()
    {
        // An unfinished bundle, an unfinished archive, and a whole archive for a version older
        // than the installed 12.
        string[] parts = ["res/ui/old.ab.part", "res/update/11/0.zip.part", "res/update/11/1.zip"];
        foreach (var part in parts)
            ResourceWorld.Put(ClientPaths.PersistentPath(part), [1]);
        world.RunToEnd();
        // Tidying goes on beside the game after the update has ended, so the test waits for it.
        world.RunUntil(() => !Array.Exists(parts, static part => File.Exists(ClientPaths.PersistentPath(part))));
    }

    [Theory]
    [InlineData(40, true)]
    [InlineData(70, false)]
    public void An_answer_may_list_half_a_million_files_but_one_without_end_counts_as_none(int megabytes, bool isTaken)
    {
        // Only the first answer is padded, with 40 or 70 times 1048576 blanks. If it is refused,
        // the client asks again and gets a normal one, so the number of questions tells what
        // happened.
        Game.Server.Web.Fault = request =>
            request is { Path: "/version", Number: 1 } ? new WebFault { Lie = answer => Pad(answer, megabytes << 20) } : null;
        world.RunToEnd();
        Assert.Equal(isTaken, Game.Questions.Length == 1);
    }

    [Fact]
    public void A_long_answer_may_take_its_time_on_a_slow_line()
    {
        Game.Server.Web.Fault = static request => request.Path == "/version"
            ? new WebFault { Lie = static answer => Pad(answer, 900 << 10), Drip = TimeSpan.FromMilliseconds(1) }
            : null;

        // Seconds pass quickly, but several pieces arrive in each.
        world.IsHurried = true;
        world.RunUntil(() =>
        {
            // The server pauses 1 ms between pieces; sleeping longer than that in each step lets
            // them keep up with the hurried clock.
            Thread.Sleep(10);
            // An error also ends the wait, so that the assertion can show its status.
            return world.Flow.mHalted || world.Flow.IsInErrorState();
        });
        Assert.True(world.Flow.mHalted, world.Status);
    }

    [Fact]
    public void What_was_in_memory_is_that_of_the_new_release_after_a_restart_in_place()
    {
        // The template refers to the picture by path, so it must be loaded anew along with it.
        Game.Write("ui/view/main/gate.json", """
            { "name": "gate", "components": [{ "type": "UILib.RawImage", "Texture": "@ui/texture/photos/lake.png" }] }
            """);
        Draw(8);
        Game.Release(GameWorld.FirstVersion);
        Game.Install();
        world.RunToEnd(again: true);
        // The same picture is reached in five ways, each of which may keep its own copy in memory.
        Assert.Equal([8, 8, 8, 8, 8], Seen());
        var shown = UIResManager.Current.LoadImageTexture("photos", "lake");

        Draw(16);
        Game.Release(13);
        // The process goes on, so whatever is kept in memory outlives the release unless it is
        // dropped.
        world.Flow.Restart();
        world.RunToEnd();
        Assert.Equal([16, 16, 16, 16, 16], Seen());
        // Whoever still holds the old picture keeps it undamaged.
        Assert.Equal(8, shown!.Width);

        void Draw(int size)
        {
            var picture = PictureFile.EncodePng(new Picture(size, size, TextureFormat.Rgba32));
            foreach (var path in (string[])["ui/texture/photos/lake.png", "ui/atlas/icons/coin.png", "image/flag.png"])
                Game.Write(path, picture);
        }

        static int[] Seen()
        {
            var panels = UIResManager.Current;
            return
            [
                panels.LoadImageTexture("photos", "lake")!.Width, (int)panels.LoadAtlas("icons")!.GetSprite("coin")!.Rect.Width,
                panels.LoadTemplate("main/gate")!.FindComponent<UILib.RawImage>()!.Texture!.Width,
                BundleAssetHelper.LoadImageTexture("flag")!.Width,
                (int)MeshTextAtlases.Current.Find("icons")!.FindSprite("coin").Rect.Width,
            ];
        }
    }

    [Fact]
    public void Models_and_effects_of_the_old_release_stay_with_those_who_show_them_and_go_to_nobody_else()
    {
        Make(1);
        Game.Release(GameWorld.FirstVersion);
        Game.Install();
        Begin(again: true);
        var (former, played) = Show();
        // The objects shown by one round stay until the next, which restarts the client beneath
        // them. Size 2 is release 14 and size 3 is release 15.
        for (var size = 2; size <= 3; size++)
        {
            Make(size);
            Game.Release(GameWorld.FirstVersion + size);
            world.Flow.Restart();
            Begin();
            // What is on show keeps the model, material and effect of the release before.
            Assert.Equal((size - 1, size - 1, size - 1), Sizes(former, played));
            var (entity, effect) = Show();
            Assert.Equal((size, size, size), Sizes(entity, effect));

            // Shaders come in their own time, beside what is shown.
            WaitFor(() => ShaderRegistry.Current.FindShader("Stone").OrNull()?.RenderQueue == 2000 + size);
            Assert.Equal(2000 + size, Shader.Find("Stone")!.RenderQueue);

            // Given back only now, the old objects are free for reuse; the next Show must still
            // get new ones.
            former.Release();
            played.Release();
            (former, played) = Show();
            Assert.Equal((size, size, size), Sizes(former, played));
            entity.Release();
            effect.Release();
        }

        // The size goes into the shader's queue, the material's number and the scale, so that each
        // part tells which release it is from.
        void Make(int size)
        {
            Game.Write("shader/stone.shader", $"""
                [shader Stone]
                queue = {2000 + size}
                _Size = number {size}
                [pass 0 main]
                """);
            Game.Write("material/stone.json", $$"""{ "shader": "Stone", "values": { "_Size": {{size}} } }""");
            foreach (var name in (string[])["model/m_stone", "effect/dust"])
                Game.Write(name + ".json", $$"""
                    { "name": "{{Path.GetFileName(name)}}", "scale": {{size}}, "mesh": "@prop/shadow.glb", "material": "@material/stone.json" }
                    """);
        }

        void Begin(bool again = false)
        {
            world.RunToEnd(again);
            // Effects and models are looked up in lists that belong to the release, so both are
            // read again after each run and before Show.
            EffectManager.Current.LoadEffectConfig();
            Assert.True(EntityManager.Current.LoadModelManifest());
        }

        (SceneEntity, EffectObject) Show()
        {
            var entity = EntityManager.Current.CreateEntity(1, EntityKind.Item, "model/m_stone", null)!;
            var effect = EffectManager.Current.Spawn("dust", default, new EffectOptions(
                EffectLoadScope.DestroyOnLoad, EffectHideLevel.NotHide, true, null, DownloadPriority.DownloadPRI_Common))!;
            WaitFor(() => effect.IsLoaded && entity.GetModelNode() != null);
            return (entity, effect);
        }

        void WaitFor(Func<bool> isSo) => world.RunUntil(() =>
        {
            // The client's late managers are updated here by hand, or what was asked for would not
            // finish loading.
            Client.UpdateLateManagers();
            return isSo();
        });

        static (float Model, float Material, float Effect) Sizes(SceneEntity entity, EffectObject effect)
        {
            var model = entity.GetModelNode()!;
            var material = model.FindComponentBelow<Renderer>()!.SharedMaterial!;
            return (model.Transform.LocalScale.X, material.GetFloat(Shader.PropertyId("_Size")), effect.Node!.Transform.LocalScale.X);
        }
    }

    /// <summary>
    /// Returns as soon as the request is seen, without waiting for its answer. The fault stays
    /// until a test replaces it.
    /// </summary>
    void RunUntilAskedFor(string path, WebFault fault)
    {
        Game.Server.Web.Fault = request => request.Path == path ? fault : null;
        world.RunUntil(() => Array.Exists(Game.Server.Web.Requests, request => request.Path == path));
    }

    void Write(int files, string text)
    {
        // Each file gets its number at the end, so Write(2, "new") makes "new0" and "new1". Files
        // with higher numbers from an earlier call stay in the game.
        for (var i = 0; i < files; i++)
            Game.Write($"image/{i}.txt", text + i);
    }

    void AssertPlays(int files, string text)
    {
        for (var i = 0; i < files; i++)
            Assert.Equal(text + i, Encoding.UTF8.GetString(world.Index.ReadBytes($"/res/image/{i}.txt")!));
    }

    static byte[] Pad(byte[] answer, int length)
    {
        // Blanks in front make the answer longer without changing what it says.
        var padding = new byte[length];
        padding.AsSpan().Fill((byte)' ');
        return [.. padding, .. answer];
    }

    /// <summary>What is written there finds no room.</summary>
    static void FillDisk(params string[] paths)
    {
        // The device can be opened, but each write to it fails for want of space. Nothing may
        // exist at the path yet, or creating the link throws.
        foreach (var path in paths)
            File.CreateSymbolicLink(ClientPaths.PersistentPath(path), "/dev/full");
    }
}
