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

    /// <summary>By how much the clock moved on when it was last asked in a new frame.</summary>
    public float Step { get; private set; }

    public void Restart() => (elapsed, Step, lastFrame) = (0, 0, GameClock.FrameCount);

    /// <summary>To be asked in every frame, for it is then that the clock moves on.</summary>
    public float Read()
    {
        if (lastFrame == GameClock.FrameCount)
            return (float)elapsed;
        lastFrame = GameClock.FrameCount;
        var step = IsPaused ? 0 : (double)GameClock.FrameTime * Speed;
        (elapsed, Step) = (elapsed + step, (float)step);
        return (float)elapsed;
    }
}
