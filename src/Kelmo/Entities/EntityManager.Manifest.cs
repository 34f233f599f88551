using Kelmo.Engine;

namespace Kelmo;

/// <summary>What models need besides their own bundles.</summary>
public partial class EntityManager
{
    const string AnimationSuffix = "_anim";

    /// <summary>Shaders, materials and meshes that models share; open for the whole run.</summary>
    static readonly string[] KeptNames = ["shaders", "common", "props"];

    readonly Dictionary<string, string> animations = new(StringComparer.Ordinal);
    readonly List<Bundle> kept = [];

    /// <summary>At the start, and again when resources have changed. False when something is missing.</summary>
    internal bool LoadModelManifest()
    {
        // What is shown keeps the assets that it has.
        var former = kept.ToArray();
        kept.Clear();
        animations.Clear();
        foreach (var name in KeptNames)
        {
            if (Load(name) is { } opened)
                kept.Add(opened);
        }

        foreach (var shader in kept.SelectMany(static opened => opened.LoadAll(typeof(Shader))).Cast<Shader>())
            ShaderRegistry.Current.RegisterShader(shader);
        Array.ForEach(former, static opened => opened.Unload(false));
        return BundleNeeds.Current.AreKnown && kept.Count == KeptNames.Length;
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

    static Bundle? Load(string name) => BundleAssetHelper.LoadBundle(name + PackageLayout.BundleExtension);
}
