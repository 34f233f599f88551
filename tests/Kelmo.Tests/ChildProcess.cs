using System.Diagnostics;

namespace Kelmo.Tests;

/// <summary>Runs of the client in processes of their own, for tests that kill them.</summary>
static class ChildProcess
{
    public static Process Start(params string[] arguments) => Process.Start(Describe(arguments))!;

    /// <summary>What it prints can be read.</summary>
    public static Process StartHeard(params string[] arguments)
    {
        var start = Describe(arguments);
        start.RedirectStandardOutput = start.RedirectStandardError = true;
        return Process.Start(start)!;
    }

    static ProcessStartInfo Describe(string[] arguments) => new(
        Environment.ProcessPath!, [typeof(ChildProcess).Assembly.Location, $"{Environment.ProcessId}", .. arguments]);

    static void Main(string[] all)
    {
        EndWith(int.Parse(all[0]));
        var arguments = all[1..];
        // Without frames to draw, a player who does not keep to real time outruns every server that does.
        if (arguments is ["client", .. var options])
            ClientProcess.Run(options, showsEveryFrame: options.Contains("--fixed-fps"));
        if (arguments is ["hurried client", var clock, .. var hurriedOptions])
        {
            PlayersClock.Report(clock);
            ClientProcess.Run(hurriedOptions, showsEveryFrame: false);
        }

        if (arguments is ["update", var folder, var url])
            UpdateRun.Run(folder, url);
        if (arguments is ["cookies", var cookieFolder])
            CookieRun.Run(cookieFolder);
        if (arguments is ["random", var file, var seed, var seconds])
            RandomRun.Run(file, int.Parse(seed), int.Parse(seconds));
    }

    /// <summary>Tests that are killed leave nobody behind.</summary>
    static void EndWith(int parent) => new Thread(() =>
    {
        while (Directory.Exists($"/proc/{parent}"))
            Thread.Sleep(1000);
        Process.GetCurrentProcess().Kill();
    }) { IsBackground = true }.Start();
}
