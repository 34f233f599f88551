/*
 * Damages the installed copy of one view bundle and checks when the server's copy replaces it. A
 * small game is packed, installed and also served; then the installed file is cut or moved away,
 * and the view is loaded through a batch. The name of the view's first child tells which copy was
 * shown. The tests count web requests to see that the server is not asked again without reason.
 */
using Kelmo.Engine;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>Bundles of the installed package that cannot be used.</summary>
public sealed class DamagedPackageTests : IDisposable
{
    const string View = "/res/ui/view/bag/bag.ab";

    readonly ResourceWorld world = new();
    readonly PackedGame game = new();

    public void Dispose()
    {
        // This setting is static and would otherwise reach tests that run later.
        ClientConfig.OnDemandDownload.Value = false;
        world.Dispose();
        game.Dispose();
    }

    /// <summary>
    /// The place on disk depends on the current cipher settings, so ask for it after the package is
    /// installed.
    /// </summary>
    static string FileOf(string path) => ClientPaths.StreamingAssetsPath(ResourceCipherConfig.Current.RemapPath(path));

    /// <summary>
    /// Package and server start with the same bundle; the tests then spoil one side or both. The
    /// name of the child is the mark by which two versions are told apart.
    /// </summary>
    void Install(PackOptions options, string shown = "purse")
    {
        game.Write("ui/view/bag/bag.json", $$"""{ "name": "bag", "children": [{ "name": "{{shown}}" }] }""");
        game.Install(world, options);
        Serve(game.Served(View[1..]));
        DownloadManager.Current.StartWorkers();
    }

    void Serve(byte[] bytes)
    {
        world.Serve(View, bytes);
        world.PublishManifest();
    }

    /// <summary>
    /// Takes the last 30 bytes away, so the file must have at least that many.
    /// </summary>
    static void Cut(string file) => File.WriteAllBytes(file, File.ReadAllBytes(file)[..^30]);

    /// <summary>What the view shows; null when there is no bundle.</summary>
    string? Show()
    {
        LoadBatch? loaded = null;
        var batch = BatchManager.Current.CreateBatch(batch => loaded = batch);
        var handle = BatchManager.Current.AddToBatch(batch, View, DownloadPriority.DownloadPRI_Common)!;
        batch.Seal();
        RunUntil(() => loaded != null);
        var shown = (handle.Loader.LoadAsset("bag", typeof(SceneObject)) as SceneObject).OrNull()?.Transform.GetChild(0).Name;
        // Waiting for the loaders to go makes the next call load the bundle anew instead of
        // sharing this one.
        RunUntil(static () => BatchManager.Current.LoaderCount == 0);
        return shown;
    }

    void RunUntil(Func<bool> isSo) => world.RunUntil(() =>
    {
        Runtime.Current.Step();
        BatchManager.Current.Update();
        return isSo();
    });

    [Theory]
    [MemberData(nameof(PackageTests.Ways), MemberType = typeof(PackageTests))]
    public void The_servers_takes_the_place_of_a_damaged_one_once(uint textKey, uint bundleKey, int offset)
    {
        Install(new PackOptions(textKey, bundleKey, offset, IsRemapped: textKey != 0));
        ClientConfig.OnDemandDownload.Value = true;
        Cut(FileOf(View));
        // Taken before the view is loaded, so that it stands for the damaged file. It must stop
        // being current once the server's copy is in use.
        var former = new ResourceOrigin(View);
        Assert.Equal("purse", Show());
        Assert.False(former.IsCurrent, "What was taken out of the damaged file is still shown to others");

        world.Restart();
        ServerFileList.Current.LoadServerManifest();
        Assert.Equal("purse", Show());
        // Still a single request after the restart, so the copy fetched before is used again.
        Assert.Single(world.Web.Requests);
    }

    [Fact]
    public void A_server_that_has_it_damaged_too_is_asked_again_when_it_has_another_one()
    {
        // Installed first only to get the bytes of a "sack" version for later; the second install
        // puts "purse" in the package and on the server.
        Install(new PackOptions(), "sack");
        var next = game.Served(View[1..]);
        Install(new PackOptions());
        ClientConfig.OnDemandDownload.Value = true;
        Cut(FileOf(View));
        world.Web.Fault = static _ => new WebFault { Lie = static _ => [1, 2, 3] };
        Assert.Null(Show());
        var asked = world.Web.Requests.Length;
        Assert.Null(Show());
        // The same bad file is not asked for again. Publishing other content below is what makes a
        // new request worthwhile.
        Assert.Equal(asked, world.Web.Requests.Length);

        world.Web.Fault = null;
        Serve(next);
        Assert.Equal("sack", Show());
    }

    [Fact]
    public void It_is_fetched_also_where_no_other_file_is_fetched_on_demand()
    {
        Install(new PackOptions());
        Cut(FileOf(View));
        Assert.Equal("purse", Show());
    }

    [Fact]
    public void One_that_cannot_be_read_for_a_moment_is_not_lost()
    {
        Install(new PackOptions());
        // The fault stays on to the end, so the last "purse" can only come from the installed file
        // that was moved back.
        world.Web.Fault = static _ => new WebFault { CutAfter = -1 };
        File.Move(FileOf(View), FileOf(View) + ".away");
        Assert.Null(Show());
        File.Move(FileOf(View) + ".away", FileOf(View));
        Assert.Equal("purse", Show());
    }
}
