/*
 * Runs copies of the real tools/build and tools/stamp in a temporary folder, with a bash stub
 * named dotnet first on the PATH. The stub appends each stage it reaches to a file named log, and
 * loops for as long as a file named busy exists. The test steers the builds by writing and
 * deleting busy, and reads from log how often the compiler ran and what it found in src/A/obj.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Kelmo.Packer.Tests;

/// <summary>tools/build, with a compiler that only says when it works and what it finds.</summary>
public sealed class BuildScriptTests : IDisposable
{
    /// <summary>
    /// The begin line lists src/A/obj, so "begin " means that it was empty and "begin A.dll" that
    /// an earlier result was still there. A.dll is written before the loop, so a build killed while
    /// busy exists leaves it behind half done.
    /// </summary>
    const string Compiler = """
        #!/usr/bin/env bash
        mkdir -p src/A/obj
        echo "begin $(ls src/A/obj)" >>log
        sleep 0.1 # as slow as any compiler
        echo half >src/A/obj/A.dll
        echo half >>log
        while [ -f busy ]; do sleep 0.05; done
        for option; do
          [[ $option != -p:PublishDir=* ]] || mkdir -p "$2/${option#*=}"
        done
        echo end >>log
        """;

    readonly string root = Directory.CreateTempSubdirectory("build").FullName;

    public BuildScriptTests()
    {
        foreach (var folder in (string[])["benchmarks", "demos", "src/A", "tests", "tools"])
            Directory.CreateDirectory(Path.Combine(root, folder));
        foreach (var script in (string[])["build", "stamp"])
            File.Copy(Path.Combine(Tools(), script), Path.Combine(root, "tools", script));
        Write("A.props", "");
        Write("tools/install", "#!/bin/sh");
        Write("bin/dotnet", Compiler);
    }

    public void Dispose() => Directory.Delete(root, recursive: true);

    [Fact]
    public void One_builds_at_a_time_and_what_was_not_finished_is_not_used()
    {
        Write("busy", "");
        // Both builds run while busy exists, yet the log holds one begin, so the other one waits.
        // After both have ended there are still three lines: the second used the finished result
        // without compiling.
        var builds = new[] { Build(), Build() };
        WaitFor("begin ", "half");
        File.Delete(Path.Combine(root, "busy"));
        Array.ForEach(builds, Finish);
        WaitFor("begin ", "half", "end");

        Write("busy", "");
        Write("src/A/A.cs", "changed");
        var interrupted = Build();
        WaitFor("begin ", "half", "end", "begin A.dll", "half");
        // The whole tree has to go: a stub that outlived its script would leave the loop once busy
        // is deleted and write a stray "end".
        interrupted.Kill(entireProcessTree: true);
        File.Delete(Path.Combine(root, "busy"));
        // Nothing has changed since the kill, but the build compiles again, and from an empty obj,
        // as its bare "begin " shows.
        Finish(Build());
        WaitFor("begin ", "half", "end", "begin A.dll", "half", "begin ", "half", "end");
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so call it without an argument; tools is
    /// found two folders up.
    /// </summary>
    static string Tools([CallerFilePath] string file = "") => Path.Combine(Path.GetDirectoryName(file)!, "../../tools");

    static void Finish(Process build)
    {
        Assert.True(Patience.UntilEnd(build));
        Assert.Equal(0, build.ExitCode);
    }

    Process Build()
    {
        var start = new ProcessStartInfo(Path.Combine(root, "tools/build"), "src/A");
        start.Environment["PATH"] = $"{root}/bin:{start.Environment["PATH"]}";
        return Process.Start(start)!;
    }

    void WaitFor(params string[] lines)
    {
        var log = Path.Combine(root, "log");
        // Waits for at least this many lines, then compares them all, so a surplus line fails as
        // well.
        Patience.Until(() => File.Exists(log) && File.ReadAllLines(log).Length >= lines.Length);
        Assert.Equal(lines, File.ReadAllLines(log));
    }

    void Write(string path, string text)
    {
        var file = Path.Combine(root, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }
}
