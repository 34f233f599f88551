using System.Text.Json;

namespace Kelmo;

/// <summary>Which bundles each effect needs besides its own, and which textures belong to each material.</summary>
sealed class EffectConfig
{
    public const string Folder = "effect/";

    const string MaterialSuffix = ".mat";

    readonly Dictionary<string, string[]> dependencies;
    readonly Dictionary<string, Dictionary<string, string>> textures;

    EffectConfig(Dictionary<string, string[]> dependencies, Dictionary<string, Dictionary<string, string>> textures) =>
        (this.dependencies, this.textures) = (dependencies, textures);

    public static EffectConfig Empty { get; } = new([], []);

    /// <summary>The list also holds materials, which other effects need.</summary>
    public IEnumerable<string> EffectNames =>
        dependencies.Keys.Where(static name => !name.EndsWith(MaterialSuffix, StringComparison.Ordinal));

    public static EffectConfig Read() => Parse(
        ResourceIndexManager.Current.ReadText(PackageLayout.EffectDependencies),
        ResourceIndexManager.Current.ReadText(PackageLayout.EffectExtras));

    /// <summary>A text that cannot be read counts as an empty list.</summary>
    public static EffectConfig Parse(string dependencies, string textures) =>
        new(Parse<string[]>(dependencies), Parse<Dictionary<string, string>>(textures));

    /// <summary>Every bundle once, those that others need before them. False for an effect that is not listed.</summary>
    public bool FindBundles(string effect, List<string> bundles)
    {
        if (!dependencies.ContainsKey(effect))
            return false;
        AddChain(effect, bundles, [effect]);
        for (var i = 0; i < bundles.Count; i++)
            foreach (var texture in TexturesOf(bundles[i]).Values)
                if (!string.IsNullOrEmpty(texture) && !bundles.Contains(texture))
                    bundles.Insert(i++, texture);
        return true;
    }

    /// <summary>By the slots main, second and third; none for anything but a material.</summary>
    public Dictionary<string, string> TexturesOf(string bundle) => textures.GetValueOrDefault(bundle) ?? [];

    static Dictionary<string, T> Parse<T>(string text)
    {
        try
        {
            return JsonHelper.ToObject<ConfigFile<T>>(text).m_info ?? [];
        }
        catch (JsonException exception)
        {
            ClientLog.Info("A list of effects cannot be read: {0}", exception.Message);
            return [];
        }
    }

    /// <summary>The file comes from a server, so that it may well go round in circles.</summary>
    void AddChain(string name, List<string> bundles, HashSet<string> visited)
    {
        // Only another effect that is to be attached bears its folder here.
        var listed = dependencies.GetValueOrDefault(name)
            ?? dependencies.GetValueOrDefault(name.StartsWith(Folder, StringComparison.Ordinal) ? name[Folder.Length..] : "");
        var needed = Array.FindAll(listed ?? [], static bundle => !string.IsNullOrEmpty(bundle));
        foreach (var bundle in needed)
            if (visited.Add(bundle))
                AddChain(bundle, bundles, visited);
        foreach (var bundle in needed)
            if (!bundles.Contains(bundle))
                bundles.Add(bundle);
    }

    sealed class ConfigFile<T>
    {
        public Dictionary<string, T>? m_info { get; set; }
    }
}
