/*
 * Reads the command line and does one job: print help, write the script surface, write the
 * enumerations page, list or run a demo, or play a packaged game. Start tests the options in that
 * order and the first match wins. What it returns is the exit code. The exception types named in
 * the filter end as a bare message on standard error and code 2; others escape with their stack
 * trace.
 */
using System.Text.Json;
using Kelmo;
using Kelmo.Demos;
using Kelmo.Desktop;
using Kelmo.Engine;

TerminalWriter.Install();
try
{
    return Start(CommandLine.Parse(args));
}
catch (Exception exception) when (exception is ArgumentException or PlatformException or IOException
    or UnauthorizedAccessException or JsonException)
{
    Console.Error.WriteLine(exception.Message);
    return 2;
}

static int Start(CommandLine line)
{
    if (line.WantsHelp)
    {
        Console.WriteLine(CommandLine.Help);
        return 0;
    }

    if (line.Surface != null)
    {
        ScriptSurface.Write(line.Surface);
        return 0;
    }

    if (line.Enumerations != null)
    {
        File.WriteAllText(line.Enumerations, ScriptEnumerations.Page());
        return 0;
    }

    EngineLog.PrintsLines = true;
    return line.WantsDemo ? ShowDemo(line) : Play(line);
}

static int ShowDemo(CommandLine line)
{
    if (line.Demo == null)
    {
        foreach (var known in Demo.All)
            Console.WriteLine($"{known.Name,-20} {known.Summary}");
        return 0;
    }

    var demo = Demo.Find(line.Demo)
        ?? throw new ArgumentException($"There is no demo \"{line.Demo}\"; --demo alone lists them");
    using var loop = new GameLoop(line.Engine);
    GameClock.FixedStep = SettingsScripts.FixedStep;
    demo.Build();
    return loop.Run();
}

static int Play(CommandLine line)
{
    var package = line.Engine.Folders.Data;
    // The settings file alone decides whether the folder counts as a game.
    if (!File.Exists(Path.Combine(package, PackageLayout.Settings)))
        throw new ArgumentException($"There is no game in {package}; ./pack makes one of a folder, --package names it");

    int code;
    _ = new Client();
    var activity = new DesktopActivity();
    using (new StorageLock(line.Engine.Folders.Storage))
    using (var folder = line.Host == null ? null : new HostFolder(line.Host))
    {
        IHost.Current = folder?.Watch(activity) ?? activity;
        LaunchArguments.Take(line.Pairs);
        using (var loop = new GameLoop(line.Engine))
        using (var signals = new StopSignals())
        {
            MainStart.BuildScene();
            if (line.EffectReports != null)
                EffectCheck.Begin(line.EffectReports);

            // The window is open by now: starting takes no longer for it.
            if (line.After != null && !File.ReadLines(line.After).Any())
                return 1;
            code = loop.Run();
            // A signal's code, such as 130 for SIGINT, takes precedence over what the loop
            // returned.
            code = signals.ExitCode ?? code;
        }

        if (!activity.WantsRestart)
            return code;
    }

    // Reached only after the using blocks have let go of the loop, the signal handlers and the
    // storage lock. A successful restart replaces the process, so nothing placed after this call
    // would run.
    return Restart.Now();
}
