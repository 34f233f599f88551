using System.Diagnostics.CodeAnalysis;

namespace Kelmo.Engine;

/// <summary>Leads from the objects of a copied tree to their copies while fields are taken over.</summary>
public sealed class CopyMap
{
    readonly Dictionary<SceneObject, SceneObject> copies = [];

    [return: NotNullIfNotNull(nameof(curve))]
    public static AnimationCurve? Curve(AnimationCurve? curve) =>
        curve == null ? null : new AnimationCurve(curve.Keys) { PreWrap = curve.PreWrap, PostWrap = curve.PostWrap };

    [return: NotNullIfNotNull(nameof(gradient))]
    public static Gradient? Gradient(Gradient? gradient) => gradient == null ? null : new Gradient
    {
        ColourKeys = [.. gradient.ColourKeys],
        AlphaKeys = [.. gradient.AlphaKeys],
        IsStepped = gradient.IsStepped,
    };

    [return: NotNullIfNotNull(nameof(offset))]
    public static RectOffset? Offset(RectOffset? offset) =>
        offset == null ? null : new RectOffset(offset.Left, offset.Right, offset.Top, offset.Bottom);

    /// <summary>The copy of something inside the tree; anything else, assets included, is shared. None when destroyed.</summary>
    public T? Follow<T>(T? target) where T : EngineObject
    {
        if (target == null)
            return null;
        var owner = target as SceneObject ?? (target as Component)?.Owner;
        if (owner is null || !copies.TryGetValue(owner, out var copy))
            return target;
        return target switch
        {
            Transform => copy.Transform as T,
            Component component => copy.Parts[owner.Parts.IndexOf(component)] as T,
            _ => copy as T,
        };
    }

    internal void Add(SceneObject original, SceneObject copy) => copies.Add(original, copy);
}
