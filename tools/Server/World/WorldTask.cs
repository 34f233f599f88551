namespace Kelmo.Server;

/// <summary>Something that a villager wants done. Players get the tasks of a world one after the other.</summary>
/// <param name="From">The villager's model.</param>
/// <param name="Title">What is to be done, in a few words.</param>
/// <param name="Scene">Where it is done, at X and Z.</param>
/// <param name="Beat">The model of whom to beat there, so often as Count says; without one it is enough to come there.</param>
/// <param name="Ask">How the villager asks for it.</param>
public sealed record WorldTask(
    string From, string Title, string Scene, SortedDictionary<string, ushort> Reward, float X = 0, float Z = 0,
    string? Beat = null, byte Count = 1, string? Ask = null, string? Thanks = null);
