/*
 * Moves the alpha evenly with the time gone by, frame by frame, through Looks.Thin.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Makes an entity thinner, or thicker, and leaves it so.</summary>
sealed class FadeOut : PassingLook
{
    float from;
    float to;
    float duration;
    float elapsed;

    public void Start(float firstAlpha, float lastAlpha, float seconds, LuaFunctionRef? onEnd)
    {
        (from, to, duration, elapsed) = (firstAlpha, lastAlpha, seconds, 0);
        Begin(onEnd);
    }

    protected override bool GoOn()
    {
        elapsed += GameClock.FrameTime;
        var goesOn = elapsed < duration;
        // From 1 to 0 in 2 seconds, 0.5 seconds give 0.75. The last frame sets the end value
        // itself, so zero seconds never divide.
        Looks.Thin(goesOn ? float.Lerp(from, to, elapsed / duration) : to);
        return goesOn;
    }
}
