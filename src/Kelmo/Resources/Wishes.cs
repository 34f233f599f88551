using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// What was asked for one picture or text. Wishes come true in any order, and none takes the place of a later one.
/// </summary>
sealed class Wishes
{
    static readonly ConditionalWeakTable<Graphic, Wishes> Known = [];

    int last;
    int shown;

    public static Wishes Of(Graphic graphic) => Known.GetOrCreateValue(graphic);

    /// <summary>It has what was asked for last: nothing that is still on its way takes the place of that.</summary>
    public static void End(Graphic graphic)
    {
        if (Known.TryGetValue(graphic, out var wishes))
            wishes.shown = wishes.Add();
    }

    /// <returns>The number of a new wish.</returns>
    public int Add() => ++last;

    /// <summary>False when a later one has come true before.</summary>
    public bool Fulfil(int wish)
    {
        if (wish < shown)
            return false;
        shown = wish;
        return true;
    }
}
