namespace Kelmo.Engine;

/// <summary>The class and the reader of each asset kind.</summary>
internal static class AssetTypes
{
    static readonly Dictionary<AssetKind, AssetType> Known = new()
    {
        [AssetKind.Text] = new(typeof(TextAsset), static source => new TextAsset(source.Bytes)),
        [AssetKind.Manifest] = new(typeof(BundleManifest), ManifestReader.Read),
        [AssetKind.Template] = new(typeof(SceneObject), TemplateReader.Read),
        [AssetKind.Scene] = new(typeof(SceneObject), TemplateReader.Read),
    };

    /// <summary>Null for a kind that this program does not know.</summary>
    public static AssetType? Of(AssetKind kind) => Known.GetValueOrDefault(kind);
}
