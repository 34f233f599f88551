using System.Diagnostics;
using System.IO.MemoryMappedFiles;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>
/// A server's clock that goes with the games of players who do not keep to real time, the slowest of them: on a fast machine
/// nobody waits for monsters, on a slow one they do not strike while a frame is drawn. Without such players it is a usual
/// clock.
/// </summary>
sealed class PlayersClock(string folder) : TimeProvider, IDisposable
{
    /// <summary>Where a player's file says how far the game is, how far the server has followed, and how often it looked.</summary>
    const int PlayersTime = 0, ServersTime = sizeof(double), ServersLooks = 2 * sizeof(double), Length = 3 * sizeof(double);

    /// <summary>In seconds of the game.</summary>
    const double LongestLead = 0.1;

    readonly Lock gate = new();
    readonly List<Seat> seats = [];
    double now, lastRealTime = RealTime;
    long looks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    static double RealTime => System.GetElapsedTime(0).TotalSeconds;

    /// <summary>
    /// In the player's process, which waits for the server, be it that another player has yet to come so far, but not for one
    /// that is gone.
    /// </summary>
    public static void Report(string path)
    {
        var (_, view) = Open(path);
        Application.BeforeRender += () =>
        {
            var time = Runtime.Current.Clock.GameTime;
            view.Write(PlayersTime, time);
            var looks = view.ReadInt64(ServersLooks);
            for (var i = 0; i < 20 && time - view.ReadDouble(ServersTime) > LongestLead; i++)
            {
                Thread.Sleep(1);
                if (view.ReadInt64(ServersLooks) is var newLooks && newLooks != looks)
                    (looks, i) = (newLooks, 0);
            }
        };
    }

    /// <summary>Starts a player with a file to report to, and goes with the game until that process ends.</summary>
    public Process Follow(Func<string, Process> start)
    {
        lock (gate)
        {
            var path = Path.Combine(folder, $"clock{Guid.NewGuid():N}");
            var (file, view) = Open(path);
            var player = start(path);
            seats.Add(new Seat(player, file, view, now));
            return player;
        }
    }

    public override long GetTimestamp()
    {
        lock (gate)
        {
            foreach (var seat in seats.Where(static seat => seat.Player.HasExited).ToList())
            {
                seat.Dispose();
                seats.Remove(seat);
            }

            var realTime = RealTime;
            now = seats.Count == 0
                ? now + realTime - lastRealTime
                : Math.Max(now, seats.Min(static seat => seat.Start + seat.View.ReadDouble(PlayersTime)));
            lastRealTime = realTime;
            looks++;
            foreach (var seat in seats)
            {
                seat.View.Write(ServersTime, now - seat.Start);
                seat.View.Write(ServersLooks, looks);
            }

            return TimeSpan.FromSeconds(now).Ticks;
        }
    }

    public void Dispose() => seats.ForEach(static seat => seat.Dispose());

    static (MemoryMappedFile, MemoryMappedViewAccessor) Open(string path)
    {
        var file = MemoryMappedFile.CreateFromFile(path, FileMode.OpenOrCreate, null, Length);
        return (file, file.CreateViewAccessor());
    }

    /// <param name="Start">The server's time when the player's began.</param>
    sealed record Seat(Process Player, MemoryMappedFile File, MemoryMappedViewAccessor View, double Start) : IDisposable
    {
        public void Dispose()
        {
            View.Dispose();
            File.Dispose();
        }
    }
}
