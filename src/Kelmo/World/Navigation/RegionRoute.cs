namespace Kelmo;

/// <summary>The segments between two route nodes, and what they cost.</summary>
internal sealed record RegionRoute(float Cost, IReadOnlyList<PathSegment> Segments);
