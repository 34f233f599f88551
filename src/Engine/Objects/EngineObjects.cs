namespace Kelmo.Engine;

public static class EngineObjects
{
    /// <summary>The object itself, or null once it is destroyed: <c>?.</c> and <c>??</c> see no difference otherwise.</summary>
    public static T? OrNull<T>(this T? target) where T : EngineObject => target == null ? null : target;

    /// <summary>
    /// The object itself, or null once it is destroyed or its files have given way to others: a cache looks no further. Who
    /// shows it goes on.
    /// </summary>
    public static T? IfCurrent<T>(this T? target) where T : EngineObject =>
        target == null || target.AssetOrigin is { IsCurrent: false } ? null : target;

    /// <summary>For assets that come from no bundle.</summary>
    public static void SetOrigin(this EngineObject target, IAssetOrigin origin) => target.AssetOrigin = origin;

    /// <summary>
    /// For what all share, such as the engine's own materials. Scripts get it like any other object, and may destroy it without
    /// knowing whose it is: it stays.
    /// </summary>
    public static T ForAll<T>(this T target) where T : EngineObject
    {
        target.IsForAll = true;
        return target;
    }

    /// <summary>For whoever gives it away and never hears who holds it: whatever it belongs to is not used again.</summary>
    public static void HandOut(this EngineObject target) => target.IsHandedOut = true;
}
