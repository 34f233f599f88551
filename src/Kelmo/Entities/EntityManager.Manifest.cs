namespace Kelmo;

/// <summary>What models need besides their own bundles.</summary>
public partial class EntityManager
{
    const string AnimationSuffix = "_anim";

    readonly Dictionary<string, string> animations = new(StringComparer.Ordinal);

    /// <summary>At the start, and again when resources have changed. False when something is missing.</summary>
    internal bool LoadModelManifest()
    {
        animations.Clear();
        return SharedBundles.Current.Open() && BundleNeeds.Current.AreKnown;
    }

    /// <summary>The bundle with the animations of a model; empty without one.</summary>
    internal string FindAnimations(string model)
    {
        if (!animations.TryGetValue(model, out var found))
        {
            found = Array.Find(BundleNeeds.Current.Of(model), static name => name.EndsWith(AnimationSuffix, StringComparison.Ordinal)) ?? "";
            animations.Add(model, found);
        }

        return found;
    }
}
