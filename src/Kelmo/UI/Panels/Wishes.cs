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

    /// <summary>What was asked for is there already.</summary>
    public void FulfilNew() => Fulfil(Add());
}
