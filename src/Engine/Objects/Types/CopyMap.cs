using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Leads from the objects of a copied tree to their copies while fields are taken over.</summary>
public sealed class CopyMap
{
    /// <summary>Rotations lose a little when they are taken over.</summary>
    const float SameRotation = 1e-10f;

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

    public static bool IsSame<T>(T original, T copy) => EqualityComparer<T>.Default.Equals(original, copy);

    public static bool IsSame(Quaternion original, Quaternion copy) =>
        (original - copy).LengthSquared() < SameRotation || (original + copy).LengthSquared() < SameRotation;

    public static bool IsSame(AnimationCurve? original, AnimationCurve? copy) => original == null || copy == null
        ? original == copy
        : (original.PreWrap, original.PostWrap) == (copy.PreWrap, copy.PostWrap) && original.Keys.SequenceEqual(copy.Keys);

    public static bool IsSame(Gradient? original, Gradient? copy) => original == null || copy == null
        ? original == copy
        : original.IsStepped == copy.IsStepped && original.ColourKeys.SequenceEqual(copy.ColourKeys)
            && original.AlphaKeys.SequenceEqual(copy.AlphaKeys);

    public static bool IsSame(RectOffset? original, RectOffset? copy) => original == null || copy == null
        ? original == copy
        : (original.Left, original.Right, original.Top, original.Bottom) == (copy.Left, copy.Right, copy.Top, copy.Bottom);

    /// <summary>Whether the copy refers to what it was given.</summary>
    public bool Leads<T>(T? original, T? copy) where T : EngineObject =>
        ReferenceEquals(Follow(original), copy.OrNull());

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

    /// <summary>For a copy that cannot be finished: nobody else knows of its parts.</summary>
    internal void EndCopies()
    {
        foreach (var copy in copies.Values)
            copy.End();
    }

    internal void Clear() => copies.Clear();
}
