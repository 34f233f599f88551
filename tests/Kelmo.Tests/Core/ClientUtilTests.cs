using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class ClientUtilTests : IDisposable
{
    const string EmptyDigest = "d41d8cd98f00b204e9800998ecf8427e";

    readonly TemporaryFolder folder = new();

    public ClientUtilTests()
    {
        ClientUtil.PersistentRoot = folder.Root;
        ClientUtil.StreamingAssetsRoot = "/package";
        ClientUtil.ClearPathCache();
    }

    public void Dispose()
    {
        folder.Dispose();
        ClientUtil.ClearPathCache();
        (ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.BackupDownloadUrl, ServerAnswer.Current.VersionedUrls) = (null, null, false);
    }

    [Theory]
    [InlineData("a/b", "/a/b", "a/b")]
    [InlineData("/a", "/a", "a")]
    [InlineData(@"\a\b", "//a/b", "/a/b")]
    [InlineData("", "/", "")]
    public void Separators_become_one_kind(string path, string normal, string stripped) =>
        Assert.Equal((normal, stripped), (ClientUtil.NormalizePath(path), ClientUtil.StripPathPrefix(path)));

    [Fact]
    public void A_persistent_copy_wins_over_the_package()
    {
        Assert.Equal("/package/a.txt", ClientUtil.ResolveReadPath("a.txt"));
        Assert.Equal("/package/a.txt", ClientUtil.ResolveReadUrl("a.txt"));

        File.WriteAllText(folder["a.txt"], "");

        Assert.Equal(folder["a.txt"], ClientUtil.ResolveReadPath("a.txt"));
        Assert.Equal("file://" + folder["a.txt"], ClientUtil.ResolveReadUrl("a.txt"));
        Assert.Equal("/res/a.txt", ClientUtil.ResourceUrl("a.txt"));
    }

    [Fact]
    public void The_first_to_resolve_a_path_decides_for_both_until_the_memory_is_cleared()
    {
        Assert.Equal("/package/x", ClientUtil.StreamingAssetsCachedPath("x"));
        Assert.Equal("/package/x", ClientUtil.GetPersistentUrl("x"));
        ClientUtil.ClearPathCache();
        Assert.Equal("file://" + folder["x"], ClientUtil.GetPersistentUrl("x"));
        Assert.Equal("file://" + folder["x"], ClientUtil.StreamingAssetsCachedPath("x"));
    }

    [Theory]
    [InlineData("http://main", null, false, false, "http://main/a.ab?v=7")]
    [InlineData("http://main/", null, true, false, "http://main/a.ab?v=7")]
    [InlineData("http://main/", "http://spare", true, false, "http://spare/a.ab?v=7")]
    [InlineData("http://main", "http://spare", false, true, "http://main/7/a.ab?v=7")]
    public void A_file_has_its_address_on_the_server(string main, string? spare, bool useSpare, bool versioned, string expected)
    {
        (ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.BackupDownloadUrl, ServerAnswer.Current.VersionedUrls) = (main, spare, versioned);

        Assert.Equal(expected, ClientUtil.GetHttpDownloadPath("a.ab", 7, useSpare));
    }

    [Fact]
    public void No_path_leaves_its_root()
    {
        Func<string, string>[] resolvers =
        [
            ClientUtil.PersistentPath, ClientUtil.TempCachePath, ClientUtil.ResolveReadUrl, ClientUtil.GetPersistentUrl,
            path => ClientUtil.ResolveReadPath(path), path => ClientUtil.StreamingAssetsPath(path),
        ];

        Assert.All(resolvers, resolve => Assert.Throws<InvalidDataException>(() => resolve("a/../../etc/passwd")));
    }

    [Fact]
    public void The_engine_names_the_folders()
    {
        ClientUtil.InitPaths();

        Assert.Equal(
            (Application.DataPath, Application.PersistentPath, Application.PackagePath, Application.TemporaryPath),
            (ClientUtil.DataRoot, ClientUtil.PersistentRoot, ClientUtil.StreamingAssetsRoot, ClientUtil.TempCacheRoot));
    }

    [Fact]
    public void Digests_are_the_known_ones()
    {
        File.WriteAllText(folder["abc"], "abc");
        var builder = new StringBuilder("old");
        using var stream = new MemoryStream("xabc"u8.ToArray()) { Position = 1 };

        Assert.Equal(EmptyDigest, ClientUtil.Md5OfBytes([]));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", ClientUtil.Md5OfOwnFile(folder["abc"]));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", ClientUtil.Md5OfStream(stream));
        Assert.Equal(EmptyDigest, ClientUtil.Md5OfBytesWith(builder, []));
        Assert.Equal(EmptyDigest, builder.ToString());
        Assert.Throws<IOException>(() => ClientUtil.Md5OfFile(folder["missing"]));
        Assert.Throws<IOException>(() => ClientUtil.Md5OfOwnFile("/dev/zero"));
        Assert.Throws<IOException>(() => ClientUtil.Md5OfBytes(null!));
    }
}
