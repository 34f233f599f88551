/*
 * Tells how a draw's indices form shapes; Geometry defaults to Triangles.
 */
namespace Kelmo.Engine;

internal enum Topology : byte
{
    Triangles,
    Lines,
    Points,
}
