using System.Diagnostics;
using System.Text.RegularExpressions;
using Kelmo.Engine;
using Kelmo.Packer;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>What the documents tell people who make a game.</summary>
[LongTests]
public sealed partial class AuthorPageTests : IDisposable
{
    static readonly string Documents = Path.Combine(SampleGame.SourceFolder(), "../../../docs");

    /// <summary>What the game looked like stays here; the page shows it.</summary>
    static readonly string Picture = Path.Combine(AppContext.BaseDirectory, "first-game.png");

    readonly TemporaryFolder folder = new();
    readonly SampleServer server;

    public AuthorPageTests()
    {
        Directory.CreateDirectory(folder["out/server"]);
        server = new SampleServer(folder["out"]);
    }

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    /// <summary>The game is made of the page's own files and commands.</summary>
    [Fact]
    public void Whoever_follows_the_first_page_has_a_game()
    {
        var page = File.ReadAllText(Path.Combine(Documents, "first-game.md"));
        foreach (Match file in Files().Matches(page))
            ResourceWorld.Put(
                folder["game/" + file.Groups["path"].Value], ResourceWorld.Bytes(file.Groups["text"].Value));
        Run("bash", "-ec", Commands().Match(page).Groups["text"].Value);
        Assert.Empty(Pack().Warnings);

        ResourceWorld.Put(folder["play.txt"], ResourceWorld.Bytes($"""
            wait log A new round
            frames 20
            click 320 180
            wait log 1 caught
            wait object sparkle
            frames 5
            picture {Picture}
            click 580 30
            wait log A new round
            quit
            """));
        using var client = ChildProcess.Start("client", "--offscreen", "--size", "640x360", "--fixed-fps", "30",
            "--package", folder["out/package"], "--storage", folder["player"], "--input", folder["play.txt"]);
        Assert.True(client.WaitForExit(Patience.WithPrograms));
        var log = File.ReadAllLines(folder["player/client.log"]);
        Assert.True(client.ExitCode == 0, string.Join('\n', log));
        Assert.DoesNotContain(log, static line => line.Contains(" ERROR ")
            || line.Contains(" WARNING ") && !line.Contains("Scripts have no function"));
    }

    [Fact]
    public void Components_have_the_fields_that_the_page_lists()
    {
        var rows = Components().Matches(File.ReadAllText(Path.Combine(Documents, "content.md")));
        Assert.NotEmpty(rows);
        foreach (Match row in rows)
            foreach (Capture name in row.Groups["type"].Captures)
            {
                var type = ComponentType.Find(name.Value);
                Assert.True(type != null, name.Value);
                Assert.Empty(row.Groups["fields"].Value.Split(' ').Except(type.FieldNames));
            }
    }

    [GeneratedRegex(@"^\*\*`(?<path>[^`]+)`\*\*\n\n```\w+\n(?<text>.*?)^```$", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Files();

    [GeneratedRegex(@"^```sh\n(?<text>.*?)^```$", RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex Commands();

    [GeneratedRegex(@"^\|( `(?<type>(UILib\.)?[A-Z]\w+)`,?)+ \| `(?<fields>[A-Z][\w ]+)` \|", RegexOptions.Multiline)]
    private static partial Regex Components();

    PackReport Pack()
    {
        var defaults = Path.Combine(AppContext.BaseDirectory, "Defaults");
        var settings = File.ReadAllText(Path.Combine(defaults, "settings.lua"));
        ResourceWorld.Put(
            folder["game/settings.lua"], ResourceWorld.Bytes(settings.Replace("http://127.0.0.1:8680", server.Web.Url)));
        return new GamePacker(new SourceFolder(defaults, folder["game"]), folder["out"], new PackOptions()).Pack();
    }

    void Run(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments)
        {
            WorkingDirectory = folder["game"],
            RedirectStandardInput = true,
        };
        using var process = Process.Start(start)!;
        process.WaitForExit();
        Assert.Equal(0, process.ExitCode);
    }
}
