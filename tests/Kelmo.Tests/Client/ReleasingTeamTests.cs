using System.Collections.Concurrent;
using System.Diagnostics;

namespace Kelmo.Tests;

/// <summary>A team that releases again and again, by a packer that fails or is killed, while players come by.</summary>
[LongTests]
public sealed class ReleasingTeamTests : IDisposable
{
    const int Files = 40;

    readonly UpdateWorld world = new();
    readonly Random random = new(7);
    readonly string[] texts = [.. Enumerable.Repeat("at first", Files)];

    /// <summary>All states that the game has had.</summary>
    readonly ConcurrentDictionary<string, int> states = new();

    /// <summary>Held by a run of the packer.</summary>
    readonly Lock release = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void Players_always_have_one_release_whole()
    {
        var (runs, least) = (0, Endurance.Choose(8, 120));
        for (var i = 0; i < Files; i++)
            Write(i);
        world.Game.Release(GameWorld.FirstVersion);
        world.Game.Install();
        states[string.Join('|', texts)] = 0;

        var outcomes = new int[3];
        var team = Task.Run(() =>
        {
            // On a quick machine a run may be over before it is killed.
            while (runs < least || (outcomes.Contains(0) && runs < 10 * least))
                outcomes[(int)Release(++runs)]++;
        });
        var visits = 0;
        for (; !team.IsCompleted; visits++)
            Visit();
        team.GetAwaiter().GetResult();
        Assert.All(outcomes, count => Assert.True(count > 0, string.Join(' ', outcomes)));

        world.Game.Write("ui/view/a/broken.json", "{}");
        world.Game.Release(GameWorld.FirstVersion + runs + 1);
        Assert.Equal(runs, states[Visit()]);
        var fresh = world.Game.Output + ".fresh";
        world.Game.Pack(fresh);
        Assert.Equal(ReleaseContents.Of(fresh), ReleaseContents.Of(world.Game.Output));
    }

    enum Outcome { Good, Failed, Killed }

    /// <summary>The game changes a little or much, and comes out or does not.</summary>
    Outcome Release(int run)
    {
        lock (release)
        {
            var (from, count) = (random.Next(Files), random.Next(1, Files));
            for (var i = from; i < Math.Min(Files, from + count); i++)
            {
                texts[i] = $"since {run:000}";
                Write(i);
            }

            states[string.Join('|', texts)] = run;
            var hasMistake = run % 4 == 1;
            world.Game.Write("ui/view/a/broken.json", hasMistake ? "{ broken" : "{}");
            using var packer = world.Game.StartRelease(GameWorld.FirstVersion + run);
            if (run % 4 > 1)
            {
                // Half of them while the new files come into their places.
                if (run % 2 == 0)
                    Patience.Until(() => packer.HasExited || Directory.Exists(world.Game.Output + "/server/res.new"));
                packer.WaitForExit(random.Next(run % 2 == 0 ? 60 : 1500));
                packer.Kill();
            }

            packer.WaitForExit();
            return packer.ExitCode switch { 0 => Outcome.Good, 1 => Outcome.Failed, _ => Outcome.Killed };
        }
    }

    void Write(int file) => world.Game.Write($"image/{file}.txt", texts[file]);

    /// <summary>A player starts the client; one who comes in between two releases may have to start it twice.</summary>
    string Visit()
    {
        world.Begin();
        world.RunToEnd();
        if (world.Flow.mHalted)
            return Read();
        lock (release)
        {
            world.Begin();
            var status = world.RunToEnd();
            Assert.True(world.Flow.mHalted, status);
            return Read();
        }
    }

    string Read()
    {
        var played = string.Join('|', Enumerable.Range(0, Files).Select(static i =>
            ResourceIndexManager.Current.ReadText($"res/image/{i}.txt")));
        Assert.True(states.ContainsKey(played), played);
        return played;
    }
}
