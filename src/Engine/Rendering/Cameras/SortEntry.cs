/*
 * Pairs a 64-bit sort key with an item's number.
 */
namespace Kelmo.Engine;

internal readonly record struct SortEntry(ulong Key, int Item);
