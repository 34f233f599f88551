using System.Diagnostics;

namespace Kelmo.Tests;

/// <summary>Runs of the client in processes of their own, for tests that kill them.</summary>
static class ChildProcess
{
    public static Process Start(params string[] arguments) => Process.Start(
        new ProcessStartInfo(Environment.ProcessPath!, [typeof(ChildProcess).Assembly.Location, .. arguments]))!;

    static void Main(string[] arguments)
    {
        if (arguments is ["client", .. var options])
            ClientProcess.Run(options);
        if (arguments is ["update", var folder, var url])
            UpdateRun.Run(folder, url);
        if (arguments is ["cookies", var cookieFolder])
            CookieRun.Run(cookieFolder);
        if (arguments is ["random", var file, var seed, var seconds])
            RandomRun.Run(file, int.Parse(seed), int.Parse(seconds));
    }
}
