/*
 * Packs a small game with various options, installs it and reads it back through the client's
 * normal loading path. The same text is written both to a loose script and to a view inside a
 * bundle, so one word shows which package the client is reading and whether both kinds of file are
 * decoded.
 */
using Kelmo.Engine;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>Games that the packer made, as an installed client sees them.</summary>
public sealed class PackageTests : IDisposable
{
    const string View = "/res/ui/view/bag/bag.ab";

    readonly ResourceWorld world = new();
    readonly PackedGame game = new();

    public void Dispose()
    {
        world.Dispose();
        game.Dispose();
    }

    void Install(PackOptions options, string text)
    {
        game.Write("loading_text.lua", $"LoadingText = {{ wait = '{text}' }}");
        game.Write("ui/view/bag/bag.json", $$"""{ "name": "bag", "children": [{ "name": "{{text}}" }] }""");
        game.Install(world, options);
    }

    /// <summary>
    /// The asset is read straight after it was added, so it relies on the synchronous priority. The
    /// batch is released and frames run until no loader is left, so that the next call loads again
    /// instead of finding the old bundle.
    /// </summary>
    static string ReadView()
    {
        var batch = BatchManager.Current.CreateBatch(null);
        var handle = BatchManager.Current.AddToBatch(batch, View, DownloadPriority.DownloadPRI_Superlative_Sync)!;
        var view = (SceneObject)handle.Loader.LoadAsset("bag", typeof(SceneObject))!;
        LoadBatch.Release(batch);
        Patience.StepWhile(static () => BatchManager.Current.LoaderCount > 0, BatchManager.Current.Update);
        return view.Transform.GetChild(0).Name;
    }

    /// <summary>
    /// Plain files, both keys without an offset, and a text key together with an offset of 100.
    /// </summary>
    public static TheoryData<uint, uint, int> Ways => new() { { 0, 0, 0 }, { 0x1234567, 0x89ABCDEF, 0 }, { 5, 0, 100 } };

    [Theory]
    [MemberData(nameof(Ways))]
    public void Every_way_of_packing_looks_the_same_to_the_client(uint textKey, uint bundleKey, int offset)
    {
        Install(new PackOptions(textKey, bundleKey, offset, IsRemapped: textKey != 0), "old");

        Assert.Equal("LoadingText = { wait = 'old' }", ResourceIndexManager.Current.ReadText(PackageLayout.LoadingText));
        Assert.Equal("old", ReadView());
        Assert.NotEmpty(world.Index.GetIndexKeys());
        var shaders = BundleAssetHelper.LoadBundle("shaders.ab")!;
        Assert.NotEmpty(shaders.LoadAll(typeof(Shader)));
        shaders.Unload(true);
        ServerFileList.Current.LoadServerManifest();
        // What was shipped has to match the server's list, or a fresh install would download files
        // it already holds.
        Assert.All(ServerFileList.Current.Files!, file => Assert.False(world.Index.NeedsDownload(file.Key), file.Key));
    }

    [Fact]
    public void An_upgraded_package_wins_over_what_was_copied_out_of_the_last_one()
    {
        Install(new PackOptions(1, 2, 0, IsRemapped: true), "old");
        Assert.Equal("old", ReadView());
        Assert.NotNull(world.Stored(View));
        // Reading the view has copied it into the storage. The unchanged write time after a
        // restart shows that the same package does not copy it again, whereas the new package
        // below must replace it.
        var copied = File.GetLastWriteTimeUtc(ClientPaths.PersistentPath(View));
        world.Restart();
        Assert.Equal("old", ReadView());
        Assert.Equal(copied, File.GetLastWriteTimeUtc(ClientPaths.PersistentPath(View)));

        Install(new PackOptions(1, 2, 0, IsRemapped: true), "new");

        Assert.Equal("new", ReadView());
    }
}
