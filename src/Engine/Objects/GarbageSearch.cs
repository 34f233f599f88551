namespace Kelmo.Engine;

/// <summary>
/// Looks for garbage where memory is short. To look through all of it is long: the search pauses so many times as long,
/// once some seconds are over.
/// </summary>
public sealed class GarbageSearch(Action search)
{
    const int PauseFactor = 10;
    const int MostPause = 10_000;

    long pauseEnd;

    /// <summary>False while the search pauses.</summary>
    public bool Run()
    {
        var begin = Environment.TickCount64;
        if (pauseEnd - begin >= MostPause)
            return false;
        search();
        pauseEnd = Math.Max(pauseEnd, begin) + (Environment.TickCount64 - begin) * PauseFactor;
        return true;
    }
}
