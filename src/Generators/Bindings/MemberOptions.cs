/*
 * Flattens an optional declaration into plain values: without one, texts are null, flags false and
 * the order empty, though the caller can still switch Numbers on.
 */
using System.Collections.Immutable;

namespace Kelmo.Generators;

/// <summary>What the declarations say about one member.</summary>
sealed class MemberOptions(Declaration? declaration, bool numbers)
{
    public string? Name { get; } = declaration?.Text("Name");

    public string? Also { get; } = declaration?.Text("Also");

    public bool Numbers { get; } = numbers || declaration?.Flag("Numbers") == true;

    public bool Exact { get; } = declaration?.Flag("Exact") == true;

    public bool NilOnFalse { get; } = declaration?.Flag("NilOnFalse") == true;

    public bool Uncounted { get; } = declaration?.Flag("Uncounted") == true;

    public bool PassesErrors { get; } = declaration?.Flag("PassesErrors") == true;

    /// <summary>
    /// Positions count from 0 over the passed C# parameters: [1, 0] makes the script give the
    /// second one first. Form ignores an order whose length differs from its own parameter count.
    /// </summary>
    public ImmutableArray<int> Order { get; } = declaration?.List<int>("Order") ?? [];
}
