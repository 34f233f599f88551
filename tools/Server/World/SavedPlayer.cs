/*
 * Carries a player's state from store.Find to Player.Restore when the name joins again.
 */
namespace Kelmo.Server;

internal sealed record SavedPlayer(
    string Scene, float X, float Z, int Health, bool IsRiding, SortedDictionary<string, int> Bag, int Task = 0,
    int? TaskDone = null);
