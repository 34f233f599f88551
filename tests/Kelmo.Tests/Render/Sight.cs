using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>For worlds that run for many frames and are looked at now and then.</summary>
static class Sight
{
    /// <summary>From here on frames leave the screen as it is, until somebody looks.</summary>
    public static void Close() => Runtime.Current.Rendering.IsLookedAt = false;

    public static Picture Of(Action nextFrame)
    {
        Runtime.Current.Rendering.IsLookedAt = true;
        nextFrame();
        Close();
        return Runtime.Current.Rendering.ReadScreen();
    }
}
