namespace Kelmo.Engine;

/// <summary>Whether a query finds triggers.</summary>
public enum QueryTriggers
{
    /// <summary>As <see cref="Physics.QueriesHitTriggers"/> says.</summary>
    Default = 0,
    Ignore = 1,
    Hit = 2,
}
