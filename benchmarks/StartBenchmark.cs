/*
 * Starts the client through the run script as a separate process and times it by the clock on the
 * wall until it exits. Play drives one such start with an input file that waits for a named object
 * and then quits. Run times the login panel, then Update packs a small game, installs it, releases
 * a second version through SampleServer and reports the extra time. Starts that wait for the same
 * name share a storage folder, so their order matters.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Benchmarks;

/// <summary>How long a player waits: for the login panel after ./run, and for an update.</summary>
public static class StartBenchmark
{
    const int Runs = 5, SmallFiles = 500;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelmo-start-").FullName;
        // Not counted: this start finds no storage folder yet, while the five timed ones find what
        // it left behind.
        Play(folder, "login");
        var times = Enumerable.Range(0, Runs).Select(_ => Play(folder, "login")).Order().ToArray();
        Console.WriteLine($"from ./run to the login panel and out again: {times[0]:f2} s at best, {times[Runs / 2]:f2} in the middle");
        Update(folder);
        Directory.Delete(folder, recursive: true);
    }

    static void Update(string folder)
    {
        var (game, output) = (Path.Combine(folder, "game"), Path.Combine(folder, "out"));
        Directory.CreateDirectory(Path.Combine(output, "server"));
        // The server comes before the game's files because its address is written into
        // settings.lua.
        using var server = new SampleServer(output);
        Write("settings.lua", $"Settings = {{ VersionServerUrl = '{server.Web.Url}/version' }}");
        Write("scripts/main.lua", "Game = { Start = function() Engine.SceneObject.New('ready') end }");
        Release(1);
        var installed = Path.Combine(folder, "installed");
        // Takes version 1 out of the packer's output, so that the second release does not touch
        // the installed copy.
        Directory.Move(Path.Combine(output, "package"), installed);
        Play(folder, "ready", "--package", installed);
        // The start before this one met an empty storage folder; this one is the measure for a
        // start without an update, which is subtracted below.
        var start = Play(folder, "ready", "--package", installed);

        for (var i = 0; i < SmallFiles; i++)
            Write($"ui/view/p{i}/p{i}.json", $$"""{ "name": "p{{i}}" }""");
        Release(2);
        var update = Play(folder, "ready", "--package", installed) - start;
        // A client that skipped the update would otherwise be reported as a very quick one. One of
        // the new files stands for all of them.
        if (!File.Exists(Path.Combine(folder, "ready", PackageLayout.Bundle("ui/view/p0/p0"))))
            throw new InvalidOperationException("the update has not come");
        Console.WriteLine($"an update of {SmallFiles} small files: {update:f2} s more than a start without one");

        void Write(string path, string text)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(game, path))!);
            File.WriteAllText(Path.Combine(game, path), text);
        }

        void Release(int version)
        {
            // The packer reads the game folder after this, so the new version number and files
            // written since the last release go out together.
            Write("game.json", $$"""{ "appVersion": {{version}} }""");
            new GamePacker(new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), game), output, new PackOptions())
                .Pack();
        }
    }

    /// <summary>Seconds until there is an object of this name, and the program has ended.</summary>
    static double Play(string folder, string until, params string[] options)
    {
        var input = Path.Combine(folder, "input.txt");
        File.WriteAllText(input, $"wait object {until}\nquit");
        var clock = Stopwatch.StartNew();
        // The script is found from the place of this source file, so the source tree has to be
        // present where the benchmark runs.
        using var client = Process.Start(
            Path.Combine(SourceFolder(), "../run"),
            ["--offscreen", "--input", input, "--storage", Path.Combine(folder, until), .. options]);
        client.WaitForExit();
        // A failed start throws, so that its time cannot pass for a result.
        return client.ExitCode == 0 ? clock.Elapsed.TotalSeconds : throw new InvalidOperationException("the client failed");
    }

    /// <summary>
    /// The compiler fills in the path of this source file when the argument is left out.
    /// </summary>
    static string SourceFolder([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
