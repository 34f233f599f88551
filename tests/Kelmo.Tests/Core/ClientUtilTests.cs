/*
 * Tests two helpers that scripts and downloads build on: ClientPaths, which turns relative names
 * into local paths and server addresses, and the MD5 digests. Roots, remembered paths and the
 * server's answer are static, so the constructor sets them up and Dispose puts them back. The
 * persistent root is a real temporary folder, because the choice between it and the package
 * depends on which files exist.
 */
using System.Text;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class ClientUtilTests : IDisposable
{
    const string EmptyDigest = "d41d8cd98f00b204e9800998ecf8427e";

    readonly TemporaryFolder folder = new();

    /// <summary>
    /// "/package" need not exist, as it only appears in expected texts. Paths remembered by an
    /// earlier test would still point to that test's roots, so they are cleared.
    /// </summary>
    public ClientUtilTests()
    {
        ClientPaths.PersistentRoot = folder.Root;
        ClientPaths.StreamingAssetsRoot = "/package";
        ClientPaths.ClearPathCache();
    }

    public void Dispose()
    {
        folder.Dispose();
        ClientPaths.ClearPathCache();
        (ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.BackupDownloadUrl, ServerAnswer.Current.VersionedUrls) = (null, null, false);
    }

    /// <summary>
    /// A path starting with a backslash still gets a slash in front, so "\a\b" becomes "//a/b", and
    /// stripping leaves one slash, "/a/b".
    /// </summary>
    [Theory]
    [InlineData("a/b", "/a/b", "a/b")]
    [InlineData("/a", "/a", "a")]
    [InlineData(@"\a\b", "//a/b", "/a/b")]
    [InlineData("", "/", "")]
    public void Separators_become_one_kind(string path, string normal, string stripped) =>
        Assert.Equal((normal, stripped), (ClientPaths.NormalizePath(path), ClientPaths.StripPathPrefix(path)));

    [Fact]
    public void A_persistent_copy_wins_over_the_package()
    {
        Assert.Equal("/package/a.txt", ClientPaths.ResolveReadPath("a.txt"));
        Assert.Equal("/package/a.txt", ClientPaths.ResolveReadUrl("a.txt"));

        File.WriteAllText(folder["a.txt"], "");

        Assert.Equal(folder["a.txt"], ClientPaths.ResolveReadPath("a.txt"));
        Assert.Equal("file://" + folder["a.txt"], ClientPaths.ResolveReadUrl("a.txt"));
        Assert.Equal("/res/a.txt", ClientPaths.ResourceUrl("a.txt"));
    }

    /// <summary>
    /// Both methods share one memory keyed by the path, so whichever is asked first for "x" also
    /// fixes the other's answer.
    /// </summary>
    [Fact]
    public void The_first_to_resolve_a_path_decides_for_both_until_the_memory_is_cleared()
    {
        Assert.Equal("/package/x", ClientPaths.StreamingAssetsCachedPath("x"));
        Assert.Equal("/package/x", ClientPaths.GetPersistentUrl("x"));
        ClientPaths.ClearPathCache();
        Assert.Equal("file://" + folder["x"], ClientPaths.GetPersistentUrl("x"));
        Assert.Equal("file://" + folder["x"], ClientPaths.StreamingAssetsCachedPath("x"));
    }

    /// <summary>
    /// A slash is added only where the address lacks one. The spare address needs both the request
    /// and a value: with null the main one serves. Versioned addresses carry the 7 as a folder as
    /// well as in the query.
    /// </summary>
    [Theory]
    [InlineData("http://main", null, false, false, "http://main/a.ab?v=7")]
    [InlineData("http://main/", null, true, false, "http://main/a.ab?v=7")]
    [InlineData("http://main/", "http://spare", true, false, "http://spare/a.ab?v=7")]
    [InlineData("http://main", "http://spare", false, true, "http://main/7/a.ab?v=7")]
    public void A_file_has_its_address_on_the_server(string main, string? spare, bool useSpare, bool versioned, string expected)
    {
        (ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.BackupDownloadUrl, ServerAnswer.Current.VersionedUrls) = (main, spare, versioned);

        Assert.Equal(expected, ClientPaths.GetHttpDownloadPath("a.ab", 7, useSpare));
    }

    /// <summary>
    /// The first ".." only cancels "a"; the second would climb above the root, and each resolver
    /// must refuse it.
    /// </summary>
    [Fact]
    public void No_path_leaves_its_root()
    {
        Func<string, string>[] resolvers =
        [
            ClientPaths.PersistentPath, ClientPaths.TempCachePath, ClientPaths.ResolveReadUrl, ClientPaths.GetPersistentUrl,
            path => ClientPaths.ResolveReadPath(path), path => ClientPaths.StreamingAssetsPath(path),
        ];

        Assert.All(resolvers, resolve => Assert.Throws<InvalidDataException>(() => resolve("a/../../etc/passwd")));
    }

    [Fact]
    public void The_engine_names_the_folders()
    {
        ClientPaths.InitPaths();

        Assert.Equal(
            (Application.DataPath, Application.PersistentPath, Application.PackagePath, Application.TemporaryPath),
            (ClientPaths.DataRoot, ClientPaths.PersistentRoot, ClientPaths.StreamingAssetsRoot, ClientPaths.TempCacheRoot));
    }

    [Fact]
    public void Digests_are_the_known_ones()
    {
        File.WriteAllText(folder["abc"], "abc");
        var builder = new StringBuilder("old");
        // The digest starts at the stream's position, so "xabc" read from 1 gives the digest of
        // "abc".
        using var stream = new MemoryStream("xabc"u8.ToArray()) { Position = 1 };

        Assert.Equal(EmptyDigest, Digests.OfBytes([]));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", ClientUtil.Md5OfFile(folder["abc"]));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", Digests.OfStream(stream));
        Assert.Equal(EmptyDigest, ClientUtil.Md5OfBytesWith(builder, []));
        // The old text in the builder must be gone, or it would stand before the digest.
        Assert.Equal(EmptyDigest, builder.ToString());
        // Assert.Throws wants exactly this type, so a FileNotFoundException would not pass. The
        // device never ends and must be refused instead of being read forever.
        Assert.Throws<IOException>(() => Digests.OfFile(folder["missing"]));
        Assert.Throws<IOException>(() => ClientUtil.Md5OfFile("/dev/zero"));
        Assert.Throws<IOException>(() => Digests.OfBytes(null!));
    }
}
