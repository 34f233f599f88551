using Kelmo.Engine;

namespace Kelmo;

/// <summary>Seconds of one part of an effect. They stand still with the game and while the effect is paused.</summary>
struct EffectTimerTool
{
    double elapsed;
    int lastFrame;

    /// <summary>2 lets everything take half its time.</summary>
    public float Speed { get; set; }

    public bool IsPaused { get; set; }

    public void Restart() => (elapsed, lastFrame) = (0, GameClock.FrameCount);

    /// <summary>To be asked in every frame, for it is then that the clock moves on.</summary>
    public float Read()
    {
        if (lastFrame == GameClock.FrameCount)
            return (float)elapsed;
        lastFrame = GameClock.FrameCount;
        if (!IsPaused)
            elapsed += (double)GameClock.FrameTime * Speed;
        return (float)elapsed;
    }
}
