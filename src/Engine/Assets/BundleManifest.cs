namespace Kelmo.Engine;

/// <summary>Which bundles each bundle needs.</summary>
public sealed class BundleManifest : EngineObject
{
    readonly Dictionary<string, string[]> needed;

    internal BundleManifest(Dictionary<string, string[]> needed) => this.needed = needed;

    /// <summary>Every bundle of the game, in order of name.</summary>
    public string[] AllBundles() => [.. needed.Keys.Order(StringComparer.Ordinal)];

    public string[] DirectDependencies(string bundle) => needed.TryGetValue(bundle, out var found) ? [.. found] : [];

    /// <summary>Direct and indirect ones, each once, what is needed before what needs it. Always in the same
    /// order.</summary>
    public string[] AllDependencies(string bundle)
    {
        var found = new List<string>();
        var seen = new HashSet<string>(StringComparer.Ordinal) { bundle };
        Visit(bundle);
        return [.. found];

        void Visit(string parent)
        {
            foreach (var name in needed.GetValueOrDefault(parent) ?? [])
            {
                if (!seen.Add(name))
                    continue;
                Visit(name);
                found.Add(name);
            }
        }
    }
}
