using System.Diagnostics;
using Xunit.Runner.InProc.SystemConsole;

namespace Kelmo.Tests;

/// <summary>Runs of the client in processes of their own, for tests that kill them. Any other run is one of the tests.</summary>
static class ChildProcess
{
    const string Child = "child";

    public static Process Start(params string[] arguments) => Process.Start(Describe(arguments))!;

    /// <summary>What it prints can be read.</summary>
    public static Process StartHeard(params string[] arguments)
    {
        var start = Describe(arguments);
        start.RedirectStandardOutput = start.RedirectStandardError = true;
        return Process.Start(start)!;
    }

    /// <summary>Through other programs, each of which starts the next.</summary>
    public static Process StartThrough(string[] programs, params string[] arguments)
    {
        var start = Describe(arguments);
        return Process.Start(programs[0], [.. programs[1..], start.FileName, .. start.ArgumentList]);
    }

    static ProcessStartInfo Describe(string[] arguments) => new(
        "dotnet", [typeof(ChildProcess).Assembly.Location, Child, $"{Environment.ProcessId}", .. arguments]);

    static int Main(string[] all)
    {
        if (all is not [Child, var parent, .. var arguments])
            return ConsoleRunner.Run(all).GetAwaiter().GetResult();
        EndWith(int.Parse(parent));
        Run(arguments);
        return Environment.ExitCode;
    }

    static void Run(string[] arguments)
    {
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
        if (arguments is ["full memory"])
            FullMemoryRun.Run();
        if (arguments is ["small disk"])
            SmallDiskRun.Run();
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
