/*
 * Builds a playable game in a temporary folder from the text of the first page, with a server of
 * its own. The constructor writes the page's files, runs its shell commands and points the
 * settings at the server. After that a test may Change files, must Pack for the changes to count,
 * and can then Play; Log reads what the client wrote while playing.
 */
using System.Diagnostics;
using System.Text.RegularExpressions;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>The game that the documents' first page shows, made of the page's own files and commands.</summary>
sealed partial class FirstGame : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly SampleServer server;

    public FirstGame()
    {
        Directory.CreateDirectory(folder["out/server"]);
        server = new SampleServer(folder["out"]);
        var page = File.ReadAllText(Path.Combine(Documents, "first-game.md"));
        foreach (Match file in Files().Matches(page))
            ResourceWorld.Put(Source(file.Groups["path"].Value), ResourceWorld.Bytes(file.Groups["text"].Value));
        // The commands run after the files are written, as they may work on them. With -e bash
        // stops at the first command that fails, which the exit code then shows.
        using var shell = Process.Start(new ProcessStartInfo("bash", ["-ec", Commands().Match(page).Groups["text"].Value])
        {
            WorkingDirectory = folder["game"],
            RedirectStandardInput = true,
        })!;
        shell.WaitForExit();
        Assert.Equal(0, shell.ExitCode);

        // Written last, so that it replaces settings.lua if the page or its commands made one.
        var settings = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Defaults/settings.lua"));
        ResourceWorld.Put(Source("settings.lua"), ResourceWorld.Bytes(settings.Replace("http://127.0.0.1:8680", server.Web.Url)));
    }

    public static string Documents { get; } = Path.Combine(SampleGame.SourceFolder(), "../../../docs");

    public string Log => File.ReadAllText(folder["player/client.log"]);

    /// <summary>Writes something else in one of the game's files.</summary>
    public void Change(string file, string right, string wrong)
    {
        var text = File.ReadAllText(Source(file));
        // Replace would silently do nothing if the page's wording had moved on. Where the text
        // occurs several times, each occurrence changes.
        Assert.Contains(right, text);
        File.WriteAllText(Source(file), text.Replace(right, wrong));
    }

    /// <summary>
    /// The game's folder comes after the defaults, and the result goes to the folder that the
    /// server was given.
    /// </summary>
    public PackReport Pack() => new GamePacker(
        new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), folder["game"]), folder["out"], new PackOptions()).Pack();

    /// <summary>Plays an input script to its end.</summary>
    /// <returns>What the terminal shows.</returns>
    public string Play(string input)
    {
        ResourceWorld.Put(folder["play.txt"], ResourceWorld.Bytes(input));
        using var client = ChildProcess.StartHeard("client", "--offscreen", "--size", "640x360", "--fixed-fps", "30",
            "--package", folder["out/package"], "--storage", folder["player"], "--input", folder["play.txt"]);
        // Both streams are read while the client runs; it would block on a full pipe if reading
        // began after its end.
        var errors = client.StandardError.ReadToEndAsync();
        var lines = client.StandardOutput.ReadToEndAsync();
        Assert.True(Patience.UntilEnd(client));
        Assert.True(client.ExitCode == 0, Log);
        // Errors follow the whole standard output, so the order between the two streams is lost.
        return lines.Result + errors.Result;
    }

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    string Source(string path) => folder["game/" + path];

    /// <summary>
    /// Matches a line with only a bold path in backticks, an empty line and a fenced block, which
    /// ends at the first line that is just a fence.
    /// </summary>
    [GeneratedRegex(@"^\*\*`(?<path>[^`]+)`\*\*\n\n```\w+\n(?<text>.*?)^```$", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Files();

    [GeneratedRegex(@"^```sh\n(?<text>.*?)^```$", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Commands();
}
