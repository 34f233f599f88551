namespace Kelmo.Engine;

public static class EngineObjects
{
    /// <summary>The object itself, or null once it is destroyed: <c>?.</c> and <c>??</c> see no difference otherwise.</summary>
    public static T? OrNull<T>(this T? target) where T : EngineObject => target == null ? null : target;

    /// <summary>For whoever gives it away and never hears who holds it: whatever it belongs to is not used again.</summary>
    public static void HandOut(this EngineObject target) => target.IsHandedOut = true;
}
