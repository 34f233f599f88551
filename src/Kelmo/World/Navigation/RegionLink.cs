namespace Kelmo;

/// <summary>A way from the entry of one region to the exit of another or the same.</summary>
internal readonly record struct RegionLink(int From, int To, float Cost);
