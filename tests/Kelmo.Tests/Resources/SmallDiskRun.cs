using System.Diagnostics;

namespace Kelmo.Tests;

/// <summary>Downloads in a process whose temporary files lie on a disk of 10 MB, which nobody else sees.</summary>
static class SmallDiskRun
{
    /// <summary>Stands before a program and its arguments.</summary>
    public static readonly string[] Disk =
        ["unshare", "--map-root-user", "--mount", "sh", "-c", "mount -t tmpfs -o size=10m none /mnt && TMPDIR=/mnt exec \"$@\"", "sh"];

    /// <summary>Some systems let nobody but their owner have one.</summary>
    public static bool IsPossible()
    {
        using var trial = Process.Start(Disk[0], [.. Disk[1..], "true"]);
        trial.WaitForExit();
        return trial.ExitCode == 0;
    }

    public static void Run()
    {
        using var world = new ResourceWorld();
        var file = world.Serve("/file", new byte[3 << 20]);
        world.PublishManifest();
        var filling = Path.Combine(Path.GetTempPath(), "filling");
        File.WriteAllBytes(filling, new byte[8 << 20]);
        DownloadManager.Current.StartWorkers();
        Assert.Equal(DownloadResult.FAILED, Fetch(file.size));
        Assert.Empty(world.Web.Requests);

        // Some lists name no size: then there is room for a part of it.
        Assert.Equal(DownloadResult.FAILED, Fetch(0));
        Assert.Equal(4, world.Web.Requests.Length);
        Assert.False(File.Exists(ClientPaths.PersistentPath("/file.part")));
        Assert.Equal((null, true), (world.Stored("/file"), world.Index.NeedsDownload("/file")));

        // Lists may say too much; what a file does not need is there for others.
        File.Delete(filling);
        Assert.Equal(DownloadResult.SUCCESS, Fetch(2 * file.size));
        File.WriteAllBytes(filling, new byte[6 << 20]);

        DownloadResult Fetch(int size)
        {
            DownloadTask? end = null;
            var task = new DownloadTask { Path = "/file", md5 = file.md5, version = file.version, size = size };
            DownloadManager.Current.EnqueueDownload(task, done => end = done);
            world.RunUntil(() => end != null);
            return end!.Result;
        }
    }
}
