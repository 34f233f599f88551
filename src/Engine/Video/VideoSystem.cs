namespace Kelmo.Engine;

/// <summary>The players that have a film open.</summary>
internal sealed class VideoSystem
{
    /// <summary>Until it is over, each film takes one or two processes.</summary>
    const int Most = 8;

    public List<VideoPlayer> Players { get; } = [];

    public bool HasRoom => Players.Count(static player => !player.IsOver) < Most;

    public void Update()
    {
        for (var i = Players.Count - 1; i >= 0; i--)
            Guard.Run(Players[i], static player => player.Update());
    }
}
