using System.IO.MemoryMappedFiles;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>
/// A server's clock that goes with the game of a player who does not keep to real time: on a fast machine nobody waits for
/// monsters, on a slow one they do not strike while a frame is drawn.
/// </summary>
sealed class PlayersClock : TimeProvider, IDisposable
{
    /// <summary>Where the file says how far the player is, and how far the server has followed.</summary>
    const int PlayersTime = 0, ServersTime = sizeof(double);

    /// <summary>In seconds of the game.</summary>
    const double LongestLead = 0.1;

    readonly MemoryMappedFile file;
    readonly MemoryMappedViewAccessor view;
    readonly Lock gate = new();
    TimeSpan now;
    TimeSpan last;

    public PlayersClock(string path)
    {
        Path = path;
        (file, view) = Open(path);
    }

    public string Path { get; }

    /// <summary>Else it is a usual clock.</summary>
    public bool FollowsPlayer
    {
        get;
        set
        {
            lock (gate)
                (field, last) = (value, Time(value));
        }
    }

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    /// <summary>In the player's process, which gives the server a moment to follow but does not wait for one that is gone.</summary>
    public static void Report(string path)
    {
        var (_, view) = Open(path);
        Application.BeforeRender += () =>
        {
            var time = Runtime.Current.Clock.GameTime;
            view.Write(PlayersTime, time);
            for (var i = 0; i < 20 && time - view.ReadDouble(ServersTime) > LongestLead; i++)
                Thread.Sleep(1);
        };
    }

    /// <summary>Players come and go, each with a time that begins at 0.</summary>
    public override long GetTimestamp()
    {
        lock (gate)
        {
            var time = Time(FollowsPlayer);
            view.Write(ServersTime, time.TotalSeconds);
            if (time > last)
                now += time - last;
            last = time;
            return now.Ticks;
        }
    }

    public void Dispose()
    {
        view.Dispose();
        file.Dispose();
    }

    TimeSpan Time(bool ofPlayer) => ofPlayer ? TimeSpan.FromSeconds(view.ReadDouble(PlayersTime)) : System.GetElapsedTime(0);

    static (MemoryMappedFile, MemoryMappedViewAccessor) Open(string path)
    {
        var file = MemoryMappedFile.CreateFromFile(path, FileMode.OpenOrCreate, null, 2 * sizeof(double));
        return (file, file.CreateViewAccessor());
    }
}
