namespace Kelmo;

/// <summary>
/// Sends a message without fields at once and then every 8 seconds, whatever the main thread does, until it is stopped
/// or its time is over.
/// </summary>
public sealed class KeepAliveSender : Singleton<KeepAliveSender>
{
    const int DefaultDuration = 1800;

    readonly Lock gate = new();
    object? run;

    static readonly ClientValue<int> durationSeconds = new(DefaultDuration);

    /// <summary>How long a sender that starts now will go on; shared by all.</summary>
    public static int DurationSeconds
    {
        get => durationSeconds.Value;
        set => durationSeconds.Value = value;
    }

    internal TimeSpan Interval { get; set; } = TimeSpan.FromSeconds(8);

    /// <summary>Changes nothing while a sender runs.</summary>
    public void Start(uint message, uint connection)
    {
        lock (gate)
        {
            if (run != null)
            {
                ClientLog.Info("Keep-alive: already running");
                return;
            }

            if (DurationSeconds < 1)
                DurationSeconds = DefaultDuration;
            ClientLog.Info("Keep-alive: message {0} to {1} for {2} s", message, connection, DurationSeconds);
            run = new object();
            var client = NetClient.Current;
            var count = (long)Math.Ceiling(DurationSeconds / Interval.TotalSeconds);
            _ = SendAsync(run, count, () => MessageCodec.Current.SendBare(client, connection, message));
        }
    }

    /// <summary>A duration above 0 stays for later starts, also when this one changes nothing else.</summary>
    public void Start(uint message, uint connection, int seconds)
    {
        if (seconds > 0)
            DurationSeconds = seconds;
        Start(message, connection);
    }

    public void Stop() => Stop(run);

    public bool IsRunning() => run != null;

    void Stop(object? ended)
    {
        lock (gate)
        {
            if (ended == null || run != ended)
                return;
            run = null;
            ClientLog.Info("Keep-alive: stopped");
        }
    }

    async Task SendAsync(object self, long count, Action send)
    {
        using var timer = new PeriodicTimer(Interval);
        for (; count > 0; count--)
        {
            lock (gate)
            {
                if (run != self)
                    return;
                send();
            }

            await timer.WaitForNextTickAsync().ConfigureAwait(false);
        }

        Stop(self);
    }
}
