/*
 * Maps each asset kind to its class and the function that reads it. Bundle asks Of first and
 * compares the class with the wanted type, so an asset that cannot fit is turned down before its
 * bytes are read. For a kind without an entry the bundle returns null.
 */
namespace Kelmo.Engine;

/// <summary>The class and the reader of each asset kind.</summary>
internal static class AssetTypes
{
    /// <summary>
    /// Data stands under the base class EngineObject, so MayBe lets any subclass through and Bundle
    /// tests the type again on the finished asset.
    /// </summary>
    static readonly Dictionary<AssetKind, AssetType> Known = new()
    {
        [AssetKind.Text] = new(typeof(TextAsset), static source => new TextAsset(source.Bytes)),
        [AssetKind.Manifest] = new(typeof(BundleManifest), ManifestReader.Read),
        [AssetKind.Texture] = new(typeof(Texture2D), DrawingReaders.Texture),
        [AssetKind.Mesh] = new(typeof(Mesh), DrawingReaders.Mesh),
        [AssetKind.Shader] = new(typeof(Shader), DrawingReaders.Shader),
        [AssetKind.Material] = new(typeof(Material), DrawingReaders.Material),
        [AssetKind.Sprite] = new(typeof(Sprite), CanvasReaders.Sprite),
        [AssetKind.Font] = new(typeof(Font), CanvasReaders.Font),
        [AssetKind.Sound] = new(typeof(AudioClip), static source => SoundFile.Read(source.Bytes)),
        [AssetKind.Clip] = new(typeof(AnimationClip), ClipReader.Read),
        [AssetKind.Controller] = new(typeof(Controller), ControllerReader.Read),
        [AssetKind.Template] = new(typeof(SceneObject), TemplateReader.Read),
        [AssetKind.Scene] = new(typeof(SceneObject), TemplateReader.Read),
        [AssetKind.Navigation] = new(typeof(NavigationMesh), static source => NavigationMesh.Read(source.Reader())),
        [AssetKind.Data] = new(typeof(EngineObject), DataAssets.Read),
    };

    /// <summary>Null for a kind that this program does not know.</summary>
    public static AssetType? Of(AssetKind kind) => Known.GetValueOrDefault(kind);
}
