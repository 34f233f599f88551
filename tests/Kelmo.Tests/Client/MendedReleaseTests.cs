using Kelmo.Engine;
using Kelmo.Server;

namespace Kelmo.Tests;

/// <summary>
/// Players of releases that come, go back, are mended under their number and leave other bundles to be fetched on demand, while
/// answers are damaged or cut off and the disk is full: in the end they have a whole release and get whatever they ask for.
/// </summary>
[LongTests]
public sealed class MendedReleaseTests : IDisposable
{
    const int Texts = 14;
    const int Models = 5;

    readonly UpdateWorld world = new();
    readonly Random random = new(1);
    readonly List<string> story = [];
    int changes;

    GameWorld Game => world.Game;

    string Story => string.Join('\n', story.TakeLast(40));

    public void Dispose() => world.Dispose();

    [Fact]
    public void Whoever_starts_twice_has_a_whole_release_and_gets_what_he_asks_for()
    {
        for (var i = 0; i < Texts; i++)
            Game.Write($"image/{i}.txt", "first");
        for (var i = 0; i < Models; i++)
            WriteModel(i);
        Release(GameWorld.FirstVersion);
        Game.Install();
        for (var round = 0; round < Endurance.Choose(6, 300); round++)
        {
            for (var visits = random.Next(1, 4); visits > 0; visits--)
            {
                if (random.Next(3) > 0)
                    Release(random.Next(GameWorld.FirstVersion, GameWorld.FirstVersion + 2));
                Visit();
            }

            Game.Server.Web.Fault = null;
            Assert.True(Plays(wantsAll: true) || Plays(wantsAll: true), Story);
            AssertWhole();
        }
    }

    void Release(int number)
    {
        for (var i = random.Next(Texts); i < Texts; i += random.Next(1, 6))
            Game.Write($"image/{i}.txt", $"change {++changes}");
        for (var i = random.Next(2); i < Models; i += random.Next(1, 3))
            if (random.Next(4) == 0)
                Game.Delete($"model/m_{i}.json");
            else
                WriteModel(i);
        string[] downloads = [.. Enumerable.Range(0, Models).Where(i => random.Next(3) > 0 && Game.Has($"model/m_{i}.json"))
            .Select(static i => $"\"model/m_{i}\"")];
        Game.Write("game.json", $$"""{ "appVersion": {{number}}, "resVersion": 50, "downloads": [{{string.Join(',', downloads)}}] }""");
        Game.Pack(Game.Output);
        story.Add($"release {number} {string.Join(' ', downloads)}");
    }

    void WriteModel(int i) =>
        Game.Write($"model/m_{i}.json", $$"""{ "name": "m_{{i}}", "position": [{{++changes}}, 0, 0] }""");

    /// <summary>With damaged, cut off or missing answers, no room on the disk, a killed client, or nothing of that.</summary>
    void Visit()
    {
        var (trouble, first, count) = (random.Next(6), random.Next(1, 12), 0);
        Game.Server.Web.Fault = request => request.Path == "/version" ? null : trouble switch
        {
            0 when ++count >= first => new WebFault { Lie = static _ => [1, 2, 3] },
            1 when ++count >= first => new WebFault { CutAfter = 5 },
            2 when ++count == first => new WebFault { Status = 404 },
            _ => null,
        };
        using var disk = trouble == 3 ? new FullDisk(Game) : null;
        story.Add($"visit, trouble {trouble} from answer {first}");
        if (trouble != 4)
        {
            Plays(wantsAll: false);
            return;
        }

        Begin();
        for (var steps = random.Next(200); steps > 0; steps--)
            world.Step();
    }

    void Begin()
    {
        world.Begin();
        UpdateDownloadManager.Current.SetPerSecondLimit(0);

        // The pauses of the update pass quickly, and servers still answer in time.
        Runtime.Current.Clock.CaptureFrameRate = 20;
    }

    /// <summary>False when the update or a file on demand has failed.</summary>
    bool Plays(bool wantsAll)
    {
        Begin();
        var status = world.RunToEnd();
        story.Add($"  {status}, has {StoredVersions.Current.GetAppVersion()}, trusted {StoredVersions.Current.IsStorageTrusted}");
        if (!world.Flow.mHalted)
            return false;
        var (waits, isGood) = (0, true);
        for (var i = 0; i < Models; i++)
        {
            var path = $"/res/model/m_{i}.ab";
            if ((!wantsAll && random.Next(4) > 0) || !world.Index.LacksFile(path))
                continue;
            waits++;
            DownloadManager.Current.RequestDownload(path, DownloadPriority.DownloadPRI_Common, task =>
            {
                waits--;
                isGood &= task.Result == DownloadResult.SUCCESS;
                story.Add($"  {path}: {task.Result}");
            });
        }

        world.RunUntil(() => waits == 0);
        return isGood;
    }

    void AssertWhole()
    {
        foreach (var (path, file) in ServerFileList.Current.Files!)
            Assert.True(file.md5 == Digests.OfBytes(world.Index.ReadBytes(path) ?? []), $"{path}\n{Story}");
    }
}
