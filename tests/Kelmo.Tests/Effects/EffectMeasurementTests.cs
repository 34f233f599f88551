/*
 * Lets a script measure effects and send its report to a web server that the test starts itself,
 * then reads the JSON back. The handler runs apart from the test, so reports pass through a
 * concurrent queue, while the test steps frames until the expected number has come in.
 */
using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Http;

namespace Kelmo.Tests;

public sealed class EffectMeasurementTests(EntityGame game) : IClassFixture<EntityGame>
{
    [Fact]
    public async Task A_script_measures_every_effect_of_the_game()
    {
        var reports = new ConcurrentQueue<string>();
        await using var server = new WebServer(async context =>
        {
            var form = await context.Request.ReadFormAsync();
            using var report = new StreamReader(form.Files.Single().OpenReadStream());
            reports.Enqueue(await report.ReadToEndAsync());
        });
        using var world = new EffectWorld(game);
        // Nothing answers the first call, so the first report to arrive belongs to the second. It
        // must hold hit as well as blessing.
        world.Run($"""
            EffectManager.Instance():CollectEffectData('http://nowhere', 'h')
            EffectManager.Instance():CollectEffectData('{server.Url}', 'blessing')
            """);
        // Step returns true every time; it is there to advance one frame before each look at the
        // count.
        world.Files.RunUntil(() => Step() && reports.Count == 1);
        world.Run($"EffectManager.Instance():CollectEffectData('{server.Url}', '')");
        world.Files.RunUntil(() => Step() && reports.Count == 2);

        // The one that the server does not have is left out.
        var first = Entries(reports.First());
        Assert.Equal(10, first["hit"]);
        Assert.Equal(10, first["blessing"]);
        Assert.DoesNotContain("flame", first.Keys);
        var all = Entries(reports.Last());
        Assert.Equal(world.Effects.EffectNames.Except(["far"]).Order(), all.Keys.Order());
        // Samples add up over calls: hit was measured twice, 10 + 10, flame only in the last.
        Assert.Equal((20, 10), (all["hit"], all["flame"]));
        Assert.Equal(0, world.Effects.LiveCount);

        bool Step()
        {
            world.Frames(1);
            return true;
        }
    }

    static Dictionary<string, int> Entries(string report) => JsonNode.Parse(report)!["samples"]!["effects"]!.AsArray()
        .ToDictionary(static entry => (string)entry!["name"]!, static entry => (int)entry!["count"]!);
}
