namespace Kelmo.Engine;

/// <summary>The players that have a film open.</summary>
internal sealed class VideoSystem
{
    public List<VideoPlayer> Players { get; } = [];

    public void Update()
    {
        for (var i = Players.Count - 1; i >= 0; i--)
            Guard.Run(Players[i], static player => player.Update());
    }
}
