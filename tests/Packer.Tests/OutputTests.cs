/*
 * Packs small game folders again and again and checks what a run leaves behind: after mistakes,
 * damage, swapped files, parallel runs and changed versions. The usual pattern is a first Pack, a
 * change to sources or output, and a second Pack, whose count of things made tells whether old
 * work was used again. AssertLikeNew then packs into an empty folder and compares, so that reuse
 * cannot hide a stale result. Other tests look at the warnings and faults that a run reports.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Kelmo.Packer.Tests;

/// <summary>What lies in the output folder, whatever becomes of a run.</summary>
[Collection("Runtime")]
public sealed class OutputTests : GameFolderTests
{
    [Fact]
    public void A_run_with_mistakes_names_all_changes_nothing_and_leaves_its_work_to_the_next()
    {
        foreach (var name in (string[])["a", "b", "c"])
            Write($"ui/view/v/{name}.json", "{}");
        Pack();
        var before = ReleaseContents.Of(Output);
        Write("ui/view/v/a.json", """{ "tag": "new" }""");
        Write("ui/view/v/b.json", "{ broken }");
        Write("model/m_hero.glb", "broken");
        Write("material/a.json", "[]");
        Write("material/b.json", "[]");
        Write("game.json", "{ broken }");
        Write("scene/hill.json", """
            { "mesh": "@prop/none.glb",
              "components": [{ "type": "SceneLook", "Skybox": "@material/none.json" },
                             { "type": "MeshCollider", "Mesh": "@prop/none.glb" }] }
            """);
        // Five broken files and three references of the hill to missing files make 8. The second
        // run must name them all again, although it finds the work of the first.
        for (var i = 0; i < 2; i++)
            Assert.Equal(8, Assert.Throws<AggregateException>(() => Pack()).InnerExceptions.Count);
        Assert.Equal(before, ReleaseContents.Of(Output));

        Write("ui/view/v/b.json", """{ "tag": "mended" }""");
        File.Delete(Place("model/m_hero.glb"));
        File.Delete(Place("game.json"));
        File.Delete(Place("scene/hill.json"));
        File.Delete(Place("material/a.json"));
        File.Delete(Place("material/b.json"));
        // The new a.json was already packed by the failed runs, and its result was kept in "made";
        // only the mended b.json is left to do.
        Assert.Equal(1, Pack().Made);
        AssertLikeNew();
        // The kept work is needed only until a run succeeds, and is gone afterwards.
        Assert.False(Directory.Exists(Path.Combine(Output, "made")));

        // The old source comes back with its old time.
        var time = File.GetLastWriteTimeUtc(Place("ui/view/v/c.json"));
        Write("ui/view/v/c.json", "[]");
        Assert.Throws<AggregateException>(() => Pack());
        Write("ui/view/v/c.json", "{}");
        // With content and time as they were, the source matches what the last good run knew, so
        // nothing is made.
        File.SetLastWriteTimeUtc(Place("ui/view/v/c.json"), time);
        Assert.Equal(0, Pack().Made);
        AssertLikeNew();
    }

    [Fact]
    public void What_a_power_cut_has_left_empty_or_cut_short_is_packed_again()
    {
        Write("ui/view/v/a.json", "{}");
        Write("ui/view/v/b.json", "{}");
        Write("rules.txt", "no running");
        Pack();
        var (rules, lists) = (InPackage("res/rules.txt"), OnServer(PackageLayout.ServerManifestArchive));
        var list = File.ReadAllBytes(lists);
        // This text is altered but not empty, and the runs below leave it alone; only once it is
        // cut to nothing must it be written again.
        File.WriteAllText(rules, "no walking either");
        Cut(OnServer(PackageLayout.Bundle("ui/view/v/a")), 0);
        Cut(InPackage(PackageLayout.Bundle("ui/view/v/b")), 10);
        // One bundle is empty and the other has 10 bytes left; both count as damaged.
        Assert.Equal(2, Pack().Made);
        Cut(lists, 0);
        // The list is written anew from what is known, without making any bundle again, and must
        // come out the same to the byte.
        Assert.Equal(0, Pack().Made);
        Assert.Equal(list, File.ReadAllBytes(lists));
        Assert.Equal("no walking either", File.ReadAllText(rules));

        Cut(rules, 0);
        Write("ui/view/v/a.json", """{ "tag": "new" }""");
        Write("ui/view/v/b.json", "{ broken }");
        Assert.Throws<AggregateException>(() => Pack());
        // The failed run has left finished work here. It is emptied, except for files whose names
        // end in "list", so the next run must not trust it merely because it exists.
        foreach (var file in Directory.GetFiles(Path.Combine(Output, "made")).Where(static file => !file.EndsWith("list")))
            Cut(file, 0);
        Write("ui/view/v/b.json", "{}");
        Pack();
        AssertLikeNew();

        var options = new PackOptions(TextKey: 1, Offset: 100, IsRemapped: true);
        Pack(options);
        // These options change the bytes that are written, and the check for damage must not take
        // the changed form for a broken one.
        Assert.Equal(0, Pack(options).Made);

        static void Cut(string path, int length)
        {
            // OpenWrite keeps what is there, so SetLength leaves exactly the first bytes of the
            // old content.
            using var file = File.OpenWrite(path);
            file.SetLength(length);
        }
    }

    [Fact]
    public void An_output_that_is_right_stays_untouched()
    {
        Write("rules.txt", "no running");
        Write("resources/notes.txt", "");
        Pack();
        // A folder's time changes when an entry is added, renamed or removed, so this also notices
        // a temporary file that comes and goes.
        var time = Directory.GetLastWriteTimeUtc(OnServer("res"));
        Pack();
        Assert.Equal(time, Directory.GetLastWriteTimeUtc(OnServer("res")));
    }

    [Fact]
    public void Files_that_change_places_are_seen()
    {
        Write("image/a.txt", "one");
        Write("image/b.txt", "two");
        // Both files have three bytes and now the same time, and moving keeps that time. After the
        // swap neither size nor time tells them apart, yet both must be packed again.
        File.SetLastWriteTimeUtc(Place("image/b.txt"), File.GetLastWriteTimeUtc(Place("image/a.txt")));
        Pack();
        File.Move(Place("image/a.txt"), Place("image/c.txt"));
        File.Move(Place("image/b.txt"), Place("image/a.txt"));
        File.Move(Place("image/c.txt"), Place("image/b.txt"));
        Assert.Equal(2, Pack().Made);
        Assert.Equal("two", File.ReadAllText(OnServer("res/image/a.txt")));
    }

    [Fact]
    public void Runs_into_one_folder_follow_each_other()
    {
        var options = new[] { new PackOptions(), new PackOptions(1, 2, 0, IsRemapped: true), new PackOptions(3, 0, Offset: 100) };
        for (var i = 0; i < 30; i++)
            Write($"ui/view/v/{i}.json", "{}");
        // Three runs with different options write to the same output at once, so each has to wait
        // for the one before. The last Pack brings back the plain options, which AssertLikeNew
        // compares with.
        Parallel.ForEach(options, option => Pack(option));
        Pack();
        AssertLikeNew();
    }

    [Fact]
    public void Update_archives_stay_as_long_as_they_are_right()
    {
        // Two digits in each name make the order by name the order by number. Each file is 1 MiB
        // of its own byte, so no two are alike.
        for (var i = 0; i < 40; i++)
            File.WriteAllBytes(Place($"image/{i / 10}{i % 10}.txt"), [.. Enumerable.Repeat((byte)i, 1 << 20)]);
        Write("game.json", """{ "appVersion": 1 }""");
        Pack();
        // Every file now differs from version 1, so the update holds all forty and has to be split
        // into archives.
        for (var i = 0; i < 40; i++)
            File.AppendAllText(Place($"image/{i / 10}{i % 10}.txt"), "!");
        Write("game.json", """{ "appVersion": 2 }""");
        Pack();
        var archives = Directory.GetFiles(OnServer(PackageLayout.UpdateFolder(1))).Order().ToArray();
        var times = archives.Select(File.GetLastWriteTimeUtc).ToArray();
        Assert.Equal(3, times.Length);
        File.AppendAllText(Place("image/00.txt"), "?");
        Pack();
        // The changed 00.txt belongs to the first archive; the others still hold the right files
        // and keep their times.
        Assert.Equal([false, true, true], archives.Select((file, i) => File.GetLastWriteTimeUtc(file) == times[i]));

        // Without a memory nobody knows what they hold.
        File.Delete(Path.Combine(Output, "state.json"));
        Pack();
        // With state.json gone, the packer cannot tell what an update from version 1 needs, so it
        // removes the archives instead of keeping them.
        Assert.All(archives, static file => Assert.False(File.Exists(file)));
    }

    [Fact]
    public void What_takes_long_is_named_meanwhile()
    {
        Write("scene/plain.json", "{}");
        var (terminal, lines) = (Console.Error, new StringWriter());
        Console.SetError(lines);
        Pack(clock: new HastyClock());
        // The terminal is put back before the check, so that a failure is not written into the
        // captured text.
        Console.SetError(terminal);
        Assert.Single(lines.ToString().Split('\n'), "Still packing scene/plain ...");
    }

    [Fact]
    public void A_disk_that_cannot_be_written_is_told_once()
    {
        Directory.CreateDirectory(Output);
        // A file stands where the folder for unfinished work should be, so that folder cannot be
        // created.
        File.WriteAllText(Path.Combine(Output, "made"), "");
        // Throws wants this very type: one exception by itself, not an AggregateException with a
        // fault for each source.
        Assert.Throws<IOException>(() => Pack());
    }

    [Fact]
    public void Two_models_that_want_one_bundle_are_named()
    {
        // The clips of m_cap go into the bundle model/m_cap_anim, which is also the name of the
        // bundle for the second model.
        foreach (var name in (string[])["m_cap", "m_cap_anim"])
            File.Copy(InSample("model/m_mushroom.glb"), Place($"model/{name}.glb"));
        Write("material/monster.json", """{ "shader": "Monster/Standard" }""");
        Assert.Contains(
            Assert.Throws<AggregateException>(() => Pack()).InnerExceptions,
            static fault => fault.Message == "model/m_cap_anim.glb and model/m_cap.glb: both want the bundle model/m_cap_anim");
    }

    [Theory]
    [InlineData("loading/village.jpg", "loading/a.jpg", "its end is missing")]
    [InlineData("loading/village.jpg", "texture/a.jpg", "its end is missing")]
    [InlineData("sound/loading.ogg", "sound/a.ogg", "its end is missing")]
    [InlineData("sound/open.wav", "sound/a.wav", "its end is missing")]
    [InlineData("game.json", "image/a.png", "no picture")]
    public void What_players_would_see_or_hear_only_in_part_is_named(string sample, string path, string expected)
    {
        var bytes = File.ReadAllBytes(InSample(sample));
        File.WriteAllBytes(Place(path), bytes);
        // The whole sample must pass without a warning first, to show that the cut causes it. The
        // JSON file is no picture even when whole, so that case skips this.
        if (!expected.StartsWith("no"))
            Assert.DoesNotContain(Pack().Warnings, line => line.StartsWith(path));
        File.WriteAllBytes(Place(path), bytes[..(bytes.Length * 2 / 3)]);
        Assert.Contains(Pack().Warnings, line => line.StartsWith(path + ": ") && line.Contains(expected));
        // The second run has nothing new to pack and must still repeat the warning.
        Assert.Contains(Pack().Warnings, line => line.StartsWith(path + ": ") && line.Contains(expected));
    }

    /// <summary>
    /// Which file wins depends on the folder: in ui/texture the .jpg goes before the .png, in
    /// ui/atlas it is the other way round. The second case differs in letter case and subfolder,
    /// and still counts as one name.
    /// </summary>
    [Theory]
    [InlineData("ui/texture/photos/p.jpg", "ui/texture/photos/p.png")]
    [InlineData("ui/texture/photos/P.png", "ui/texture/photos/old/p.png")]
    [InlineData("ui/atlas/icons/p.png", "ui/atlas/icons/p.jpg")]
    [InlineData("sound/hit.ogg", "sound/hit.wav")]
    [InlineData("ui/font/big.json", "ui/font/big.ttf")]
    [InlineData("ui/font/default.json", "ui/font/default.ttf")]
    [InlineData("ui/loading_tex/fill.jpg", "ui/loading_tex/fill.png")]
    [InlineData("ui/loading_tex/tip.jpg", "ui/loading_tex/tip.png")]
    public void Of_two_files_with_one_name_the_packer_says_which_one_the_game_takes(string taken, string other)
    {
        foreach (var path in (string[])[taken, other])
            File.Copy(FileLike(path), Place(path));
        // The list must hold this one line and no other, so the copies need real content; the
        // second run must give the same line although nothing has changed.
        for (var run = 0; run < 2; run++)
            Assert.Equal([$"{other}: {taken} has the same name, and is the one that the game takes"], Pack().Warnings);

        static string FileLike(string path) => Path.GetExtension(path) switch
        {
            ".jpg" => InSample("loading/village.jpg"),
            ".png" => InSample("ui/atlas/icons/coin.png"),
            ".ogg" => InSample("sound/loading.ogg"),
            ".wav" => InSample("sound/hit.wav"),
            ".json" => Path.Combine(AppContext.BaseDirectory, "Defaults/ui/font/default.json"),
            _ => Directory.EnumerateFiles("/usr/share/fonts", "*.ttf", SearchOption.AllDirectories).First(),
        };
    }

    [Fact]
    public void Pictures_that_are_only_pointed_to_may_share_a_name()
    {
        File.Copy(InSample("loading/village.jpg"), Place("texture/p.jpg"));
        File.Copy(InSample("ui/atlas/icons/coin.png"), Place("texture/p.png"));
        // Others refer to these pictures by their whole path, ending included, so the two do not
        // collide.
        Assert.Empty(Pack().Warnings);
    }

    [Fact]
    public void A_pipe_among_the_files_is_left_out()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Place("image/pipe"))!);
        // mkfifo exists on Unix systems only. Reading a pipe to which nobody writes would wait for
        // ever, so the packer has to recognise it without opening it.
        Process.Start("mkfifo", [Place("image/pipe")]).WaitForExit();
        Assert.Contains("image/pipe: this is no file, and is left out", Pack().Warnings);
    }

    [Theory]
    [InlineData("app_version.txt")]
    [InlineData("effect_deps.json")]
    public void A_file_that_the_packer_makes_itself_cannot_be_replaced(string path)
    {
        var usual = Path.Combine(Output, "package/res", path);
        Pack();
        var made = File.ReadAllBytes(usual);
        Directory.CreateDirectory(Path.GetDirectoryName(Place(path))!);
        File.WriteAllText(Place(path), "7");
        Assert.Contains(Pack().Warnings, line => line.StartsWith(path + ": the packer makes"));
        // The file of the same name in the sources gives a warning, and the packer's own version
        // stays in the package to the byte.
        Assert.Equal(made, File.ReadAllBytes(usual));
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the samples are found from there, two
    /// folders up. Callers leave the second argument out.
    /// </summary>
    static string InSample(string path, [CallerFilePath] string file = "") =>
        Path.Combine(Path.GetDirectoryName(file)!, "../../game", path);

    /// <summary>
    /// The fresh run uses the plain options, so the last run into Output must have used them too.
    /// The fresh folder lies inside Output during the comparison and must not count as part of it.
    /// </summary>
    void AssertLikeNew()
    {
        var fresh = Path.Combine(Output, "fresh");
        Pack(output: fresh);
        Assert.Equal(ReleaseContents.Of(fresh), ReleaseContents.Of(Output));
        Directory.Delete(fresh, recursive: true);
    }

    /// <summary>Ten seconds pass at once.</summary>
    sealed class HastyClock : TimeProvider
    {
        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
        {
            // The callback runs at once, before the caller even holds its timer. The real timer
            // gets an endless wait, so it does not fire a second time, and timers with other waits
            // do not start by themselves.
            if (dueTime == TimeSpan.FromSeconds(10))
                callback(state);
            return base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, period);
        }
    }
}
