using System.Text;
using System.Text.Json;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>
/// An installed client and the server that it fetches files from. Each test begins with an empty one.
/// </summary>
sealed class ResourceWorld : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly Dictionary<string, object> shipped = [];
    readonly Dictionary<string, byte[]> served = [];

    public ResourceWorld()
    {
        Web = new Kelmo.Server.WebServer(0, request => served.GetValueOrDefault(request.Path));
        (ClientPaths.PersistentRoot, ClientPaths.StreamingAssetsRoot) = (folder["client"], folder["package"]);
        (ServerAnswer.Current.DownloadUrl, ServerAnswer.Current.BackupDownloadUrl) = (Web.Url, null);
        (ResourceIndexManager.VerifyMd5.Value, DownloadManager.Timeout.Value) = (true, 120);
        Restart();
    }

    public Kelmo.Server.WebServer Web { get; }

    public ResourceIndexManager Index => ResourceIndexManager.Current;

    public UpdateDownloadManager Updates => UpdateDownloadManager.Current;

    /// <summary>What the server lists.</summary>
    public FileList Release { get; } = new();

    public static byte[] Bytes(string text) => Encoding.UTF8.GetBytes(text);

    public void Dispose()
    {
        Index.Shutdown();
        Web.Dispose();
        folder.Dispose();
    }

    /// <summary>The client's next run, as far as resources go.</summary>
    public void Restart()
    {
        ClientParts.Find<ResourceIndexManager>()?.Shutdown();
        ResourceIndexManager.ReleaseInstance();
        DownloadManager.ReleaseInstance();
        ServerFileList.ReleaseInstance();
        UpdateDownloadManager.ReleaseInstance();
        UnzipWorker.ReleaseInstance();
        Index.Init();
    }

    /// <summary>Puts a file into the package and its manifest; the client reads that when it starts.</summary>
    public void Ship(string path, byte[] bytes, int version = 1)
    {
        Put(folder["package"] + path, bytes);
        shipped[path] = new { version, md5 = Digests.OfBytes(bytes) };
        Put(folder["package/" + PackageLayout.PackageManifest], JsonSerializer.SerializeToUtf8Bytes(shipped));
    }

    /// <summary>Puts a file on the server and its list.</summary>
    public FileListEntry Serve(string path, byte[] bytes, int version = 1, int priority = 0)
    {
        served[path] = bytes;
        Release.Remove(path);
        var md5 = Digests.OfBytes(bytes);
        var file = new FileListEntry { priority = priority, md5 = md5, version = version, size = bytes.Length };
        Release.Add(path, file);
        return file;
    }

    public FileListEntry Serve(string path, string text, int version = 1, int priority = 0) =>
        Serve(path, Bytes(text), version, priority);

    /// <summary>Puts a file of the server where the client would have downloaded it to.</summary>
    public void Fetch(string path)
    {
        Put(ClientPaths.PersistentPath(path), served[path]);
        Index.RecordDownloaded(path, Release.list[path].version, Release.list[path].md5);
    }

    /// <summary>Makes the server's list known to the client.</summary>
    public void PublishManifest()
    {
        Put(ClientPaths.PersistentPath(PackageLayout.ServerManifest), JsonSerializer.SerializeToUtf8Bytes(Release.list, Fields));
        ServerFileList.Current.LoadServerManifest();
    }

    /// <inheritdoc cref="HeldAnswers.Hold"/>
    public ManualResetEventSlim HoldAnswers(string path = "") => Web.Hold(path);

    public string? Stored(string path) =>
        File.Exists(ClientPaths.PersistentPath(path)) ? File.ReadAllText(ClientPaths.PersistentPath(path)) : null;

    /// <summary>Runs frames until something is so; the test fails when that takes too long.</summary>
    public void RunUntil(Func<bool> isSo)
    {
        var patience = new Patience();
        while (!isSo())
        {
            Assert.False(patience.IsOver, "it never came");
            Updates.Update();
            DownloadManager.Current.Update();
            UnzipWorker.Current.Update();
            Thread.Sleep(1);
        }
    }

    public static void Put(string path, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }

    static JsonSerializerOptions Fields { get; } = new() { IncludeFields = true };
}
