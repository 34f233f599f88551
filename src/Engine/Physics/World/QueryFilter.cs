/*
 * Checks a collider's layer, trigger flag and holder against one query's choices; the default for
 * triggers is read once, when the filter is made, not for each collider.
 */
namespace Kelmo.Engine;

/// <summary>Which colliders a query looks at.</summary>
internal readonly struct QueryFilter(
    int mask, QueryTriggers triggers = QueryTriggers.Default, Rigidbody? exceptFor = null)
{
    readonly bool hitsTriggers = triggers switch
    {
        QueryTriggers.Ignore => false,
        QueryTriggers.Hit => true,
        _ => Physics.QueriesHitTriggers,
    };

    public bool Accepts(Collider collider) =>
        (mask & (1 << collider.SceneObject.Layer)) != 0
        && (hitsTriggers || !collider.IsTrigger)
        && (exceptFor is null || !ReferenceEquals(collider.Holder, exceptFor));
}
