/*
 * Checks how the client decides which copy of a file counts, the one in the package or the one it
 * fetched, and when the server's copy has to be fetched instead. The index keeps a record of
 * fetched files in a database, while the manifests tell what the package and the server hold. Most
 * tests put files and manifests in place, restart the world to drop what is only in memory, and
 * ask the index again.
 */
using Kelmo.Engine;
using static Kelmo.ResourceLocationKind;

namespace Kelmo.Tests;

public sealed class ResourceIndexTests : IDisposable
{
    /// <summary>
    /// Hides System.IO.File inside this class, so calls to that type are written with their full
    /// name.
    /// </summary>
    const string File = "/res/a.ab";

    readonly ResourceWorld world = new();

    static StoredVersions Versions => StoredVersions.Current;

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The higher version wins, and with equal versions, as in 3 and 3, the fetched copy does. A
    /// shipped version of 0 counts as no copy at all.
    /// </summary>
    [Theory]
    [InlineData(0, 0, RESOURCE_NOT_FOUND)]
    [InlineData(3, 0, READ_STREAMINGASSETS)]
    [InlineData(3, 2, READ_STREAMINGASSETS)]
    [InlineData(3, 3, READ_PERSISTENTDATA)]
    [InlineData(0, 1, READ_PERSISTENTDATA)]
    public void The_newest_copy_is_the_current_one(int shipped, int fetched, ResourceLocationKind expected)
    {
        world.Ship(File, "shipped"u8.ToArray(), shipped);
        if (fetched > 0)
            ResourceWorld.Put(ClientPaths.PersistentPath(File), ResourceWorld.Bytes("fetched"));
        world.Restart();
        // The fetched bytes may already lie in the folder, but without a record they do not count.
        // Only RecordDownloaded below makes them a candidate.
        Assert.Equal(shipped > 0 ? READ_STREAMINGASSETS : RESOURCE_NOT_FOUND, world.Index.GetLocation("res\\a.ab"));
        if (fetched > 0)
            world.Index.RecordDownloaded(File, fetched, "x");

        // The second pass comes after a restart, so it has to get the same answers from what was
        // stored.
        for (var run = 0; run < 2; run++)
        {
            Assert.Equal(expected, world.Index.GetLocation("res/a.ab"));
            Assert.Equal(Math.Max(shipped, fetched), world.Index.GetLocalVersion(File));
            var text = expected switch { READ_PERSISTENTDATA => "fetched", READ_STREAMINGASSETS => "shipped", _ => null };
            Assert.Equal(text, world.Index.ReadBytes(File) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null);
            Assert.Equal(text, world.Index.ResolvePath(File) is { } path ? System.IO.File.ReadAllText(path) : null);
            world.Restart();
        }
    }

    [Fact]
    public void Stored_numbers_outlive_the_run()
    {
        // These are the values of a client that has stored nothing yet.
        Assert.Equal((0, true, false), (Versions.GetPendingVersion(), Versions.GetFirstRunFlag(), Versions.IsWebLogSent()));
        Versions.SetPendingVersion(-7);
        Versions.SetFirstRunFlag(false);
        world.Restart();
        Assert.Equal((-7, false), (Versions.GetPendingVersion(), Versions.GetFirstRunFlag()));

        ResourceWorld.Put(ClientPaths.StreamingAssetsPath(PackageLayout.AppVersion), "12_3"u8.ToArray());
        // Only the number before the underscore counts.
        Assert.Equal(12, Versions.GetAppVersion());
        world.Index.CloseDatabase();
        // With the database closed the answer is -1, which differs from the 0 of a number that was
        // never set.
        Assert.Equal(-1, Versions.GetPendingVersion());
    }

    [Fact]
    public void Without_a_database_the_run_still_knows_what_it_fetched()
    {
        world.Index.Shutdown();
        System.IO.File.Delete(ClientPaths.PersistentPath("resources.db"));
        // A folder under the database's name keeps it from being opened. The index has to be shut
        // down first, so that the old file is no longer in use.
        Directory.CreateDirectory(ClientPaths.PersistentPath("resources.db"));
        world.Index.Init();
        world.Serve(File, "new");
        world.PublishManifest();
        Assert.True(world.Index.NeedsDownload(File));

        Store("new", 1);

        Assert.False(world.Index.NeedsDownload(File));
    }

    [Theory]
    [InlineData("removed")]
    [InlineData("emptied")]
    [InlineData("shortened")]
    [InlineData("unreadable")]
    public void A_stored_file_that_has_suffered_gives_way_to_the_package_and_is_fetched_again(string accident)
    {
        var shipped = new BundleWriter("shipped").ToArray();
        var stored = new BundleWriter("stored").ToArray();
        world.Ship(File, shipped);
        world.Serve(File, stored, version: 2);
        world.PublishManifest();
        world.Fetch(File);
        // A version is stored for the package, so that the restart finds a settled client and the
        // stored bundle is still the one in use just below.
        Versions.SetPackageAppVersion(12);
        world.Restart();
        ServerFileList.Current.LoadServerManifest();
        Assert.Equal(("stored", false), (Open(), world.Index.NeedsDownload(File)));

        var path = ClientPaths.PersistentPath(File);
        // Removal is the first accident itself and makes room for the others. Shortened loses just
        // the last byte, and unreadable puts a folder where the file was.
        System.IO.File.Delete(path);
        if (accident == "shortened")
            ResourceWorld.Put(path, stored[..^1]);
        else if (accident == "emptied")
            ResourceWorld.Put(path, []);
        else if (accident == "unreadable")
            Directory.CreateDirectory(path);

        // The order counts: opening the bundle is what finds the damage, and the question about
        // the download is asked after it. The package's copy opens, but the server's newer one is
        // wanted again.
        Assert.Equal(("shipped", true), (Open(), world.Index.NeedsDownload(File)));
        Assert.False(Versions.IsStorageTrusted);
        world.Restart();
        ServerFileList.Current.LoadServerManifest();
        // The need for a download survives the restart, so the damage is not forgotten with the
        // run.
        Assert.True(world.Index.NeedsDownload(File));

        string? Open()
        {
            var bundle = BundleFile.Open(world.Index.Locate(File));
            bundle?.Unload(true);
            return bundle?.Name;
        }
    }

    /// <summary>
    /// A file the server does not list needs no download. Keys may lack the leading slash and
    /// numbers may be given as text. In the last case ABC equals the stored abc because case is
    /// ignored, and the md5 inside the unknown member is passed over.
    /// </summary>
    [Theory]
    [InlineData("{}", false)]
    [InlineData("""{"res/a.ab":{"version":"2","md5":"ABC","priority":"50","size":9}}""", true)]
    [InlineData("""{"/res/a.ab":{"md5":"abd"}}""", true)]
    [InlineData("""{"/res/a.ab":{"md5":"ABC","more":{"md5":"x"}}}""", false)]
    public void A_file_needs_a_download_when_the_server_has_another_one(string manifest, bool expected)
    {
        // The stored digest is "old" only in the second case, where the server's ABC has to
        // differ. All others store "abc".
        Store("text", 1, expected && manifest.Contains("ABC") ? "old" : "abc");
        Publish(manifest);
        Assert.Equal(expected, world.Index.NeedsDownload("res\\a.ab"));
        Assert.False(world.Index.NeedsDownload("/res/unknown.ab"));
    }

    /// <summary>
    /// The broken texts are an empty one, a list, an entry that is no object, a missing brace, text
    /// after the end, and half of a surrogate pair in a name. Each is tried as the server's
    /// manifest and as the package's.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("[]")]
    [InlineData("""{"/res/a.ab":5}""")]
    [InlineData("""{"/res/a.ab":{"md5":"x"}""")]
    [InlineData("""{"/res/a.ab":{"md5":"x"}} more""")]
    [InlineData("""{"/res/\ud800":{"md5":"x"}}""")]
    public void A_manifest_of_the_wrong_shape_leaves_the_last_one_in_force(string broken)
    {
        world.Ship(File, "shipped"u8.ToArray(), 3);
        world.Index.LoadPackageManifest();
        // A file without an entry in the server's list has the version -1.
        Assert.Equal(-1, ServerFileList.Current.GetServerFileVersion(File));
        Publish("""{"/res/a.ab":{"md5":"m","version":7,"size":9}}""");

        Publish(broken);
        ResourceWorld.Put(ClientPaths.StreamingAssetsPath(PackageLayout.PackageManifest), ResourceWorld.Bytes(broken));
        world.Index.LoadPackageManifest();

        Assert.Equal((7, 9), (ServerFileList.Current.GetServerFileVersion(File), ServerFileList.Current.GetServerFileSize(File)));
        Assert.Equal(3, world.Index.GetLocalVersion(File));
    }

    [Fact]
    public void Manifests_cannot_name_files_outside_the_folder()
    {
        Publish("""
            {
              "/res/../../x": {"md5":"m"}, "/res/../x": {"md5":"m"}, "..\\x": {"md5":"m"},
              "/res/a.ab": {"md5":"m","size":-5}
            }
            """);
        // "/res/../x" steps back only to the root and stays, under the key as it was written. The
        // other two climb above the root and are dropped. The negative size becomes 0.
        Assert.Equal(["/res/../x", File], ServerFileList.Current.Files!.Keys);
        Assert.Equal(0, ServerFileList.Current.GetServerFileSize(File));
    }

    [Fact]
    public void A_fetched_manifest_comes_out_of_its_archive_once()
    {
        var archive = ClientPaths.PersistentPath(PackageLayout.ServerManifestArchive);
        ResourceWorld.Put(archive, Archives.Zip(("manifest_res.json", """{"/res/a.ab":{"md5":"m","version":8}}""")));
        world.Index.RecordDownloaded(PackageLayout.ServerManifestArchive, 1, "x");
        ServerFileList.Current.LoadServerManifest();
        Assert.Equal(8, ServerFileList.Current.GetServerFileVersion(File));
        // Once unpacked, the archive and its record both go, while the manifest taken from it
        // stays in use.
        Assert.False(System.IO.File.Exists(archive));
        Assert.Null(world.Index.FindDownloadedEntry(PackageLayout.ServerManifestArchive));

        // Something that is not an archive loses its record too, and version 8 from the earlier
        // one remains in force.
        ResourceWorld.Put(archive, "no archive"u8.ToArray());
        world.Index.RecordDownloaded(PackageLayout.ServerManifestArchive, 2, "x");
        world.Restart();
        ServerFileList.Current.LoadServerManifest();
        Assert.Equal(8, ServerFileList.Current.GetServerFileVersion(File));
        Assert.Null(world.Index.FindDownloadedEntry(PackageLayout.ServerManifestArchive));

        ResourceWorld.Put(archive, Archives.Zip(("manifest_res.json", "[]")));
        ServerFileList.Current.LoadServerManifest();
        // The archive can be opened this time but holds a manifest of the wrong shape. Restarting
        // shows that the stored manifest was not overwritten by it, rather than merely kept in
        // memory.
        world.Restart();
        ServerFileList.Current.LoadServerManifest();
        Assert.Equal(8, ServerFileList.Current.GetServerFileVersion(File));
    }

    /// <summary>
    /// Writes the file and records it as fetched. Without a given md5 the true digest of the text
    /// is recorded. Passing another one makes the record disagree with what the server lists.
    /// </summary>
    void Store(string text, int version, string? md5 = null)
    {
        var bytes = ResourceWorld.Bytes(text);
        ResourceWorld.Put(ClientPaths.PersistentPath(File), bytes);
        world.Index.RecordDownloaded(File, version, md5 ?? Digests.OfBytes(bytes));
    }

    /// <summary>
    /// Puts the manifest in place unpacked, so this way does not touch the handling of archives.
    /// </summary>
    void Publish(string manifest)
    {
        ResourceWorld.Put(ClientPaths.PersistentPath(PackageLayout.ServerManifest), ResourceWorld.Bytes(manifest));
        ServerFileList.Current.LoadServerManifest();
    }
}
