namespace Kelmo.Packer;

/// <summary>game.json: versions, and which bundles players fetch only when they need them.</summary>
internal sealed class GameFile
{
    public const string FileName = "game.json";

    readonly HashSet<string> downloads = new(StringComparer.Ordinal);

    public int AppVersion { get; private set; } = 1;

    public int ResVersion { get; private set; } = 50;

    public IEnumerable<string> Downloads => downloads;

    public void Read(SourceReader sources)
    {
        if (!sources.Has(FileName))
            return;
        foreach (var (name, value) in sources.Json(FileName).Record())
        {
            switch (name)
            {
                case "appVersion":
                    AppVersion = Version(value);
                    break;
                case "resVersion":
                    ResVersion = Version(value);
                    break;
                case "downloads":
                    downloads.UnionWith(value.List().Select(static item => item.Text()));
                    break;
                default:
                    throw value.Error($"a game has no \"{name}\", only appVersion, resVersion and downloads");
            }
        }
    }

    /// <summary>
    /// What is not comes from the resource server when a player needs it. The client opens shared bundles before it can
    /// fetch any.
    /// </summary>
    public bool IsInPackage(string path) =>
        BundlePlan.NameOf(path) is not { } bundle || !downloads.Contains(bundle) || SharedBundles.Names.Contains(bundle);

    static int Version(SourceValue value) =>
        value.Plain is long number and > 0 and < int.MaxValue ? (int)number
            : throw value.Wrong("expected a whole number above 0");
}
