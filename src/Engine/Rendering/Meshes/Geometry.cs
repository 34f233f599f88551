namespace Kelmo.Engine;

/// <summary>What one draw reads: vertices in graphics memory and a run of their indices.</summary>
internal readonly record struct Geometry(VertexStore Store, int FirstIndex, int IndexCount,
    Topology Topology = Topology.Triangles);
