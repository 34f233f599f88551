/*
 * Runs archives through the unzip worker in an installed client and checks which files come out,
 * which archives stay and which result is reported. A test serves files, publishes the list,
 * stores archives and enqueues them. The callback's result is then awaited by running frames,
 * because the tests drive the worker's updates themselves. ExtractFile is the other way in: it
 * answers directly, without queue or frames.
 */
using System.IO.Compression;
using System.Runtime.CompilerServices;

namespace Kelmo.Tests;

public sealed class UnzipTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly List<UnzipResult> results = [];

    UnzipWorker Worker => UnzipWorker.Current;

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Also records the archive in the index, with a made-up hash, so that a test can see whether
    /// the worker drops that record along with the file.
    /// </summary>
    string Store(string name, byte[] archive)
    {
        ResourceWorld.Put(ClientPaths.PersistentPath(name), archive);
        world.Index.RecordDownloaded(name, 1, "archive");
        return name;
    }

    /// <summary>
    /// Reaches the lock by the field's name, so renaming the field breaks this at run time and not
    /// at build time.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "gate")]
    static extern ref readonly Lock GateOf(IndexDatabase index);

    /// <summary>
    /// Runs the archives as one job. Results are cleared first, or the wait would end at once on an
    /// earlier one.
    /// </summary>
    UnzipResult Unzip(params string[] archives)
    {
        results.Clear();
        Worker.Enqueue(archives, results.Add);
        world.RunUntil(() => results.Count > 0);
        return results[0];
    }

    [Fact]
    public void Needed_files_come_out_and_the_archives_go()
    {
        world.Serve("/res/new.ab", "new", version: 5);
        world.Serve("/res/same.ab", "same");
        world.PublishManifest();
        // This file is now in place with the listed hash, so the archive's copy is not needed.
        world.Fetch("/res/same.ab");
        // Only new.ab is both listed and needed; the folder, the unlisted file and the path that
        // climbs out are passed over without spoiling the result.
        Store("/a.zip", Archives.Zip(
            ("res/", ""), ("res/new.ab", "new"), ("res/same.ab", "same"), ("res/unlisted.ab", "x"), ("../../out", "x")));
        Store("/b.zip", Archives.Zip());

        Assert.Equal(UnzipResult.Success, Unzip("/a.zip", "/b.zip"));

        Assert.Equal(
            ["new.ab", "same.ab"],
            Directory.GetFiles(ClientPaths.PersistentPath("res"), "*.ab").Select(Path.GetFileName).Order());
        Assert.Equal(5, world.Index.FindDownloadedEntry("/res/new.ab")?.Version);
        Assert.Equal((null, null), (world.Stored("/a.zip"), world.Index.FindDownloadedEntry("/a.zip")));
        // Only the 3 bytes of "new" count, while the empty second archive still counts as one of
        // two.
        Assert.Equal((3, "2/2"), (Worker.GetUnzippedBytes(), Worker.ProgressText));
    }

    [Theory]
    [InlineData("wrong", true, UnzipResult.ResMd5Error)]
    [InlineData("wrong", false, UnzipResult.Success)]
    [InlineData("blocked", true, UnzipResult.ResWriteError)]
    [InlineData("broken", true, UnzipResult.UnzipError)]
    [InlineData("missing", true, UnzipResult.UnzipError)]
    public void Trouble_with_one_file_keeps_the_archives(string trouble, bool isChecked, UnzipResult expected)
    {
        ResourceIndexManager.VerifyMd5.Value = isChecked;
        world.Serve("/res/bad.ab", "right");
        world.Serve("/res/good.ab", "good");
        world.PublishManifest();
        var archive = Archives.Zip(("res/bad.ab", trouble == "wrong" ? "wrong" : "right"));
        // The entry's local header starts at byte 0, so it is overwritten too.
        if (trouble == "broken")
            archive.AsSpan(0, archive.Length / 2).Fill(0xFF);
        if (trouble != "missing")
            Store("/a.zip", archive);
        // Whether good.ab comes out shows if the job went on to the second archive: it does after
        // a wrong hash or a failed write, but not after an unreadable archive.
        Store("/b.zip", Archives.Zip(("res/good.ab", "good")));

        using (trouble == "blocked" ? new StagedFile(ClientPaths.PersistentPath("/res/bad.ab")) : null)
            Assert.Equal(expected, Unzip("/a.zip", "/b.zip"));

        Assert.Equal(expected == UnzipResult.UnzipError ? null : "good", world.Stored("/res/good.ab"));
        Assert.Equal(expected != UnzipResult.Success, world.Stored("/b.zip") != null);
        // One that cannot be read is fetched again.
        Assert.Equal(
            expected is UnzipResult.Success or UnzipResult.UnzipError, world.Index.FindDownloadedEntry("/a.zip") == null);
        Assert.Equal(isChecked ? null : "wrong", world.Stored("/res/bad.ab"));
        Assert.Empty(Directory.GetFiles(ClientPaths.PersistentRoot, "*.part", SearchOption.AllDirectories));
    }

    /// <summary>
    /// Holding the index lock keeps the first job from finishing before it is cancelled. The cancel
    /// must not spill over to the second job, which succeeds and thereby removes the archive, so
    /// the third finds none and reports UnzipError.
    /// </summary>
    [Fact]
    public void A_cancelled_job_stops_after_its_file_even_if_the_next_one_waits_already()
    {
        for (var i = 0; i < 200; i++)
            world.Serve($"/{i}", $"text {i}");
        world.PublishManifest();
        Store("/a.zip", Archives.Zip([.. Enumerable.Range(0, 200).Select(static i => ($"{i}", $"text {i}"))]));

        // Until this ends, the worker waits with its first file.
        lock (GateOf(ClientParts.Of<IndexDatabase>()))
        {
            Worker.Enqueue(["/a.zip"], results.Add);
            Worker.SetCancel(true);
        }

        Assert.Equal((1, 2), (Worker.Enqueue(["/a.zip"], results.Add), Worker.Enqueue(["/a.zip"], results.Add)));
        world.RunUntil(() => results.Count > 2);
        Assert.Equal([UnzipResult.UserCancel, UnzipResult.Success, UnzipResult.UnzipError], results);
        Assert.Equal("text 199", world.Stored("/199"));
    }

    [Fact]
    public void A_single_archive_unpacks_at_once_to_a_name_or_to_its_own()
    {
        var archive = ClientPaths.PersistentPath(Store("/a.zip", Archives.Zip(("scripts\\main.pack", "pack"))));
        Assert.Equal(UnzipResult.Success, UnzipWorker.ExtractFile(archive, "packs/base"));
        // With an empty name the entry's own path is used, its backslash taken as a folder
        // separator.
        Assert.Equal(UnzipResult.Success, UnzipWorker.ExtractFile(archive, ""));
        Assert.Equal(("pack", "pack"), (world.Stored("/packs/base"), world.Stored("/scripts/main.pack")));

        archive = ClientPaths.PersistentPath(Store("/a.zip", Archives.Zip(("../../evil", "x"))));
        Assert.Equal(UnzipResult.UnzipError, UnzipWorker.ExtractFile(archive, null));
        Assert.False(FileHelper.UnzipTo(ClientPaths.PersistentPath("/folder"), archive));
    }

    [Fact]
    public void An_entry_that_unpacks_to_more_than_it_says_is_cut_off()
    {
        world.Serve("/bomb", "right");
        world.PublishManifest();
        var archive = new MemoryStream();
        using (var zip = new ZipArchive(archive, ZipArchiveMode.Create, leaveOpen: true))
        using (var entry = zip.CreateEntry("bomb").Open())
            entry.Write(new byte[50_000_000]);
        var bytes = archive.ToArray();
        // Finds the entry's record in the central directory, where the unpacked size stands at
        // offset 24, and makes it claim 5 bytes instead of 50,000,000.
        var directory = bytes.AsSpan().LastIndexOf("PK\x01\x02"u8);
        BitConverter.TryWriteBytes(bytes.AsSpan(directory + 24), 5);
        Store("/a.zip", bytes);
        // With the check on, the wrong hash alone could keep the file out, and the length would
        // prove nothing.
        ResourceIndexManager.VerifyMd5.Value = false;
        Unzip("/a.zip");
        Assert.InRange(world.Stored("/bomb")?.Length ?? 0, 0, 5);
    }
}
