/*
 * Picks whether an object is browsed as pairs, elements or members.
 */
namespace Kelmo;

public enum InspectorNodeKind
{
    KeyValue = 0,
    List = 1,
    None = 2,
}
