/*
 * Checks how Resources turns a path into an asset, using a temporary data folder that holds a
 * plain text file and a bundle with two texts. The constructor points the application at that
 * folder before a test runs, and Dispose removes it afterwards. The tests cover paths that leave
 * the folder, sharing of loaded assets, and unloading.
 */
using System.Text;

namespace Kelmo.Engine.Tests;

public sealed class ResourcesTests : EmptyWorld
{
    readonly string root = Directory.CreateTempSubdirectory("kelmo-test").FullName;

    public ResourcesTests()
    {
        ApplicationHost.Folders = new Folders { Data = root };
        Directory.CreateDirectory(Path.Combine(root, "resources", "texts"));
        // Lies beside the resources folder, not in it, so the path "../secret.txt" names a file
        // that exists and must still be refused.
        File.WriteAllText(Path.Combine(root, "secret.txt"), "secret");
        File.WriteAllText(Path.Combine(root, "resources", "plain.txt"), "plain");
        var writer = new BundleWriter("pair");
        writer.Add("first", AssetKind.Text, 1, Encoding.UTF8.GetBytes("one"));
        writer.Add("second", AssetKind.Text, 2, Encoding.UTF8.GetBytes("two"));
        File.WriteAllBytes(Path.Combine(root, "resources", "texts", "pair.ab"), writer.ToArray());
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(root, recursive: true);
    }

    /// <summary>
    /// A bundle is named without its extension and gives its first asset, while a plain file is
    /// named in full. Missing, climbing and absolute paths give null.
    /// </summary>
    [Theory]
    [InlineData("texts/pair", "one")]
    [InlineData("plain.txt", "plain")]
    [InlineData("missing", null)]
    [InlineData("../secret.txt", null)]
    [InlineData("/etc/hostname", null)]
    public void A_path_names_an_asset_inside_the_folder_only(string path, string? text) =>
        Assert.Equal(text, Resources.Load(path)?.ToString());

    [Fact]
    public void Assets_are_shared_listed_and_unloaded()
    {
        var all = Resources.LoadAll("texts/pair");
        Assert.Equal(2, all.Length);
        Assert.Same(all[0], Resources.Load("texts/pair", typeof(TextAsset)));
        Assert.Null(Resources.Load("texts/pair", typeof(Mesh)));

        var request = Resources.LoadAsync("texts/pair");
        Step();
        // One frame is enough here, and the request hands out the object that is already loaded.
        Assert.Same(all[0], request.Asset);
        Assert.Equal(all, Resources.FindAll(typeof(TextAsset)));

        // After this only the second text is listed, and the next load has to read the first one
        // again.
        Resources.Unload((TextAsset)all[0]);
        Assert.Equal([all[1]], Resources.FindAll(typeof(TextAsset)));
        Assert.Equal("one", ((TextAsset)Resources.Load("texts/pair")!).Text);
        // Objects of a scene are not assets, so unloading one is reported as a wrong argument.
        Assert.Throws<ArgumentException>(() => Resources.Unload(new SceneObject("object")));
    }
}
