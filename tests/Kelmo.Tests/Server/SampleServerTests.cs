/*
 * Checks the sample server over HTTP and by what it prints or throws when it starts. The
 * constructor lays out a small game in a temporary folder, with an app version under package, a
 * resource and a zipped manifest under server, and a text outside both, and then opens a server on
 * it. The web tests ask that server. The tests of world.json write the file later and open another
 * server on the same folder, because the world is examined while a server starts.
 */
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;
using Kelmo.Server;

namespace Kelmo.Tests.Server;

public sealed class SampleServerTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly SampleServer server;
    readonly HttpClient client = new() { Timeout = Patience.Limit };

    public SampleServerTests()
    {
        Directory.CreateDirectory(folder["package/res"]);
        Directory.CreateDirectory(folder["server/res"]);
        // The part before the underscore is the version: clients that ask with app=12 are up to
        // date, those with app=11 are behind.
        File.WriteAllText(folder["package/res/app_version.txt"], "12_0");
        // As long as the manifest says, so 5000 also serves as the mark of a complete download
        // further down.
        File.WriteAllText(folder["server/res/hero.ab"], new string('x', 5000));
        File.WriteAllText(folder["secret.txt"], "not for clients");
        // Both are closed at the end of the block, the writer first, which completes the zip
        // before the server reads it.
        using (var archive = ZipFile.Open(folder["server/res/manifest_res.zip"], ZipArchiveMode.Create))
        using (var manifest = new StreamWriter(archive.CreateEntry("manifest_res.json").Open()))
        {
            // The two entries differ in priority, 0 and 100, so that a client of level 50 is
            // offered the first and not the second.
            manifest.Write("""
                {"/res/hero.ab": {"priority": 0, "md5": "aa", "version": 2, "size": 5000},
                 "/res/far.ab": {"priority": 100, "md5": "bb", "version": 1, "size": 7}}
                """);
        }

        server = new SampleServer(folder.Root);
        client.BaseAddress = new Uri(server.Web.Url);
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public async Task Clients_learn_what_is_new()
    {
        var current = await AskVersion("app=12&level=50");
        // The older client is offered hero.ab alone, and size is the sum of what is listed, here
        // 5000. far.ab stays out with its priority of 100.
        var old = await AskVersion("app=11&level=50");

        Assert.Equal(0, (int)current["code"]!);
        Assert.Equal("""{"list":{},"size":0,"file_type":0}""", current["updateList"]!.ToJsonString());
        // The digest is that of the zip as it lies on disk, not of the JSON inside.
        Assert.Equal(Digests.OfFile(folder["server/res/manifest_res.zip"]), (string?)current["manifestMd5"]);
        Assert.Equal(
            """{"list":{"/res/hero.ab":{"priority":0,"md5":"aa","version":2,"size":5000}},"size":5000,"file_type":0}""",
            old["updateList"]!.ToJsonString());

        // Settings may change while the server runs. The answer's second section is Lua text, in
        // which the quote and the line break appear as the decimal escapes \034 and \010.
        server.Version.Settings["AppUpdateArg"] = "say \"hi\"\n";
        var answer = await client.GetStringAsync("/version?app=12");
        var settings = StringSliceUtil.ExtractSecondSection(answer);
        Assert.Contains("ServerResVersion = 12,", settings, StringComparison.Ordinal);
        Assert.Contains("""AppUpdateArg = "say \034hi\034\010",""", settings, StringComparison.Ordinal);
    }

    [Fact]
    public async Task Files_are_handed_out_and_requests_remembered()
    {
        var hero = await client.GetByteArrayAsync("/res/hero.ab?v=2");
        // A number in front of the path leads to the same file.
        Assert.Equal(hero, await client.GetByteArrayAsync("/2/res/hero.ab?v=2"));
        Assert.Equal(HttpStatusCode.OK, (await client.PostAsync("/upload", new StringContent("a log"))).StatusCode);
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync("/res/none.ab")).StatusCode);
        // The separators are percent-encoded because the client's Uri would resolve a plain ../
        // before sending it. Encoded, the path reaches the server as written, and the answer must
        // be 404.
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync("/..%2Fsecret.txt")).StatusCode);
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync("/res/..%5C..%5C..%5Csecret.txt")).StatusCode);

        var requests = server.Web.Requests;
        // Requests are kept in the order they came, with the query apart from the path. The three
        // that got 404 come later and are not looked at.
        Assert.Equal(["GET /res/hero.ab", "GET /2/res/hero.ab", "POST /upload"], requests[..3].Select(Describe));
        Assert.Equal("2", requests[0].Query["v"]);
        Assert.Equal("a log", Encoding.UTF8.GetString(requests[2].Body));

        static string Describe(SeenRequest request) => $"{request.Method} {request.Path}";
    }

    [Fact]
    public async Task Answers_go_wrong_as_told()
    {
        // Each entry gives the outcome at the same place in the list at the end. A cut at -1 or
        // 3000 breaks the connection, a stall or an endless delay never completes, the lie drops
        // the first byte and leaves 4999, and the slow drip still delivers all 5000.
        var faults = new WebFault[]
        {
            new() { Status = 500 },
            new() { CutAfter = -1 },
            new() { CutAfter = 3000 },
            new() { StallAfter = 3000 },
            new() { Delay = Timeout.InfiniteTimeSpan },
            new() { Lie = body => body[1..] },
            new() { Delay = TimeSpan.FromMilliseconds(200), Drip = TimeSpan.FromMilliseconds(50) },
        };
        var outcomes = new List<string>();
        // One round more than there are faults: the last has none and shows that the server
        // answers properly after all that went before.
        for (var i = 0; i <= faults.Length; i++)
        {
            var fault = faults.ElementAtOrDefault(i);
            server.Web.Fault = _ => fault;
            // These two kinds would hold the request for ever, so they get one second. The others
            // get the full limit, so that a slow machine does not turn them into "late".
            var neverEnds = fault != null && (fault.StallAfter != null || fault.Delay == Timeout.InfiniteTimeSpan);
            using var limit = new CancellationTokenSource(neverEnds ? TimeSpan.FromSeconds(1) : Patience.Limit);
            try
            {
                outcomes.Add((await client.GetByteArrayAsync("/res/hero.ab", limit.Token)).Length.ToString());
            }
            catch (HttpRequestException e)
            {
                // There is no status when the connection broke before a complete answer, which
                // separates a cut from the error 500.
                outcomes.Add(e.StatusCode?.ToString() ?? "cut");
            }
            catch (OperationCanceledException)
            {
                outcomes.Add("late");
            }
        }

        Assert.Equal(["InternalServerError", "cut", "cut", "late", "late", "4999", "5000", "5000"], outcomes);
    }

    [Fact]
    public void A_taken_port_takes_nothing_else()
    {
        var port = FreePorts.Find();
        // The server needs two ports, one for the web and the next for the game. Each is taken in
        // turn, and the message has to name the one that was.
        foreach (var taken in (int[])[port, port + 1])
        {
            using var other = new TcpListener(IPAddress.Loopback, taken);
            other.Start();
            Assert.Null(SampleServer.TryOpen(folder.Root, port, out var trouble));
            Assert.Equal($"Port {taken} is taken.", trouble);
        }

        // This succeeds only if the failed attempts gave back what they had opened, above all the
        // web port when just the game port was taken.
        using var second = SampleServer.TryOpen(folder.Root, port, out _);
        Assert.Equal(port + 1, second?.Game.Port);
    }

    /// <summary>
    /// The number in brackets is the line in world.json; mistakes without a line there are named by
    /// their path alone. Lengths count bytes: "the_deepest_forest" has 18 where 16 fit, and a thing
    /// and a colour are joined first, so "necklace" and "turquoise" also make 18. The value 1e39 is
    /// valid JSON but beyond the range of a float.
    /// </summary>
    [Theory]
    [InlineData("{\n  \"scenes\" 5 }", "world.json(2): ")]
    [InlineData("{ \"firstScene\": 5 }", "world.json(1): firstScene has a value of the wrong kind")]
    [InlineData("{ \"firstScene\": \"a\" }", "world.json(1): it has no 'scenes'.")]
    [InlineData("{ \"firstScene\": \"a\", \"scenes\": {} }", "\"firstScene\" names no scene")]
    [InlineData(
        "{ \"firstScene\": \"a\", \"scenes\": { \"a\": { \"start\": [0, 0], \"residents\": [], \"gates\": "
            + "[{ \"x\": 0, \"z\": 0, \"scene\": \"a\", \"sign\": \"To a place with a name that is much too long for a sign\" }] } } }",
        "is longer than 48 bytes")]
    [InlineData("{ \"firstScene\": \"b\", \"scenes\": { \"b\": null } }", "the scene b needs")]
    [InlineData(
        "{ \"firstScene\": \"the_deepest_forest\", \"scenes\": { \"the_deepest_forest\": null } }",
        "\"the_deepest_forest\" is longer than 16 bytes")]
    [InlineData(
        "{ \"firstScene\": \"a\", \"scenes\": { \"a\": { \"start\": [0, 0], \"gates\": [], \"residents\": "
            + "[{ \"model\": \"monster_with_horns\", \"name\": \"x\" }] } } }",
        "\"monster_with_horns\" is longer than 16 bytes")]
    [InlineData(
        "{ \"firstScene\": \"a\", \"scenes\": { \"a\": { \"start\": [0, 0], \"gates\": [], \"residents\": [] } }, "
            + "\"finds\": { \"things\": [\"ring\", \"necklace\"], \"colours\": [\"turquoise\"] } }",
        "\"necklace_turquoise\" is longer than 16 bytes")]
    [InlineData(
        "{ \"scenes\": { \"a\": { \"residents\": [{ \"model\": \"wolf\", \"name\": \"Wolf\" },\n{ \"model\": \"wolf\" }] } } }",
        "world.json(2): scenes.a.residents[1] has no 'name'.")]
    [InlineData(
        "{ \"scenes\": { \"a\": { \"residents\": [{ \"health\": 70000 }] } } }",
        "world.json(1): scenes.a.residents[0].health has a value of the wrong kind or size")]
    [InlineData(
        "{ \"firstScene\": \"a\", \"scenes\": { \"a\": { \"start\": [0, 1e39], \"gates\": [], \"residents\": [] } } }",
        "world.json: scenes.a.start[1] is too large")]
    [InlineData(
        "{ \"firstScene\": \"a\", \"scenes\": {}, \"finds\": { \"things\": [null], \"colours\": [] } }",
        "world.json: finds.things[0] is null")]
    [InlineData("{ \"tasks\": [{ \"title\": null }] }", "world.json(1): tasks[0].title is null")]
    public void A_mistake_in_the_world_is_named(string text, string expected)
    {
        File.WriteAllText(folder["package/res/world.json"], text);
        // The server from the constructor was opened before this file existed, so a new one has to
        // read it. It throws while being made, which leaves nothing to dispose.
        var error = Assert.Throws<InvalidDataException>(() => new SampleServer(folder.Root));
        Assert.Contains(expected, error.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void Words_of_the_world_that_the_server_does_not_read_are_named()
    {
        // Names are matched without regard to case, so Residents and HEALTH are read and not
        // reported, while healht is. The same unknown word in several residents gives one line
        // with a count, and an unknown object such as mood is named without going into it.
        File.WriteAllText(folder["package/res/world.json"], """
            { "firstScene": "a", "mood": { "deep": [1] }, "scenes": { "a": { "start": [0, 0], "gates": [], "Residents": [
              { "model": "fox", "name": "Fox", "HEALTH": 9, "shop": null }, { "model": "elk", "name": "Elk", "healht": 90, "shop": 1 } ] } },
              "tasks": [{ "from": "elk", "title": "Wait", "scene": "a", "reward": { "coin": 1 }, "shop": 2 }] }
            """);
        Assert.Equal(
            ["mood", "scenes.a.Residents[0].shop and 1 more like it", "scenes.a.Residents[1].healht", "tasks[0].shop"],
            LinesOfStart().Select(static line => line.Replace("world.json: the server does not read ", "")));
    }

    /// <summary>The gates make a ring of a, b and c. The pit has no way out, the isle none that leads there.</summary>
    [Theory]
    [InlineData("smith", "wolf", "a", null)]
    [InlineData("wolf", "wolf", "a", "no villager has the model \"wolf\"")]
    [InlineData("smith", "smith", "a", "nobody who can be beaten in a has the model \"smith\"")]
    [InlineData("smith", "elk", "a", "nobody who can be beaten in a has the model \"elk\"")]
    [InlineData("smith", "elk", "c", null)]
    [InlineData("smith", "elk", "pit", "no gate leads from pit to a")]
    [InlineData("guard", "elk", "pit", null)]
    [InlineData("guard", "elk", "c", null)]
    [InlineData("smith", "elk", "isle", "no gate leads from a to isle")]
    [InlineData("hermit", "wolf", "a", "no gate leads from a to isle")]
    public void A_task_that_ends_all_tasks_is_named(string from, string beat, string scene, string? expected)
    {
        // Players start in a. A task can be finished if they can reach someone with the model in
        // from, go on to the scene, beat the model there and get back to such a person. Residents
        // with health can be beaten, those without are villagers. The pit therefore stops the
        // smith's task, since no gate leads back to a, but not the guard's, as a guard lives in
        // the pit too.
        File.WriteAllText(folder["package/res/world.json"], $$"""
            { "firstScene": "a", "scenes": {
              "isle": { "start": [0, 0], "gates": [{ "scene": "a" }], "residents": [
                { "model": "hermit", "name": "Hermit" }, { "model": "guard", "name": "Guard" }, { "model": "elk", "name": "Elk", "health": 1 }] },
              "pit": { "start": [0, 0], "gates": [], "residents": [
                { "model": "guard", "name": "Guard" }, { "model": "elk", "name": "Elk", "health": 1 }] },
              "a": { "start": [0, 0], "gates": [{ "scene": "pit" }, { "scene": "b" }], "residents": [
                { "model": "smith", "name": "Smith" }, { "model": "guard", "name": "Guard" }, { "model": "wolf", "name": "Wolf", "health": 1 }] },
              "b": { "start": [0, 0], "gates": [{ "scene": "c" }], "residents": [] },
              "c": { "start": [0, 0], "gates": [{ "scene": "a" }], "residents": [{ "model": "elk", "name": "Elk", "health": 1 }] } },
              "tasks": [{ "from": "{{from}}", "beat": "{{beat}}", "title": "Hunt", "scene": "{{scene}}", "reward": {} }] }
            """);
        // Where no complaint is expected the server must print nothing at all, not merely leave
        // out this line.
        Assert.Equal(
            expected == null ? [] : [$"world.json: players get no further than the task \"Hunt\": {expected}"], LinesOfStart());
    }

    [Fact]
    public void A_damaged_scene_is_named_and_ends_no_server()
    {
        File.WriteAllText(folder["package/res/world.json"], """
            { "firstScene": "a", "scenes": { "a": { "start": [0, 0], "gates": [], "residents": [] } } }
            """);
        // A hundred zero bytes are no scene file. The server prints one line with its path and
        // still starts.
        ResourceWorld.Put(folder["server/res/scene/a.ab"], new byte[100]);
        Assert.Contains(folder["server/res/scene/a.ab"], Assert.Single(LinesOfStart()));
    }

    /// <summary>What the server prints when it starts.</summary>
    string[] LinesOfStart()
    {
        // Console.Error belongs to the whole process, so it is put back as soon as the server has
        // been opened and closed. Only what is printed in between is returned, without empty
        // lines.
        var (terminal, lines) = (Console.Error, new StringWriter());
        Console.SetError(lines);
        new SampleServer(folder.Root).Dispose();
        Console.SetError(terminal);
        return lines.ToString().Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    /// <summary>
    /// The answer has several sections, and the JSON is the first; the settings follow in the
    /// second.
    /// </summary>
    async Task<JsonNode> AskVersion(string query) =>
        JsonNode.Parse(StringSliceUtil.ExtractFirstSection(await client.GetStringAsync("/version?" + query)))!;
}
