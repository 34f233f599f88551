using Kelmo.Engine;

namespace Kelmo.Packer;

/// <summary>What becomes of a source file.</summary>
internal static class AssetKinds
{
    /// <summary>Null when it is no asset. A part is one that the file has beside its main asset.</summary>
    public static AssetKind? Of(string path, string part = "") => Path.GetExtension(path) switch
    {
        ".json" when MaterialFile.IsMaterial(path) => AssetKind.Material,
        ".json" when MotionFile.IsClip(path) => AssetKind.Clip,
        ".json" when MotionFile.IsController(path) => AssetKind.Controller,
        ".json" when path.StartsWith("ui/font/", StringComparison.Ordinal) => AssetKind.Font,
        ".json" => path.StartsWith("scene/", StringComparison.Ordinal) ? AssetKind.Scene : AssetKind.Template,
        ".glb" or ".gltf" => part.Length == 0 && path.StartsWith("model/", StringComparison.Ordinal)
            ? AssetKind.Template : AssetKind.Mesh,
        ".png" or ".jpg" => path.StartsWith("ui/atlas/", StringComparison.Ordinal) ? AssetKind.Sprite : AssetKind.Texture,
        ".ogg" or ".wav" => AssetKind.Sound,
        ".ttf" or ".ttc" or ".otf" => AssetKind.Font,
        ".txt" or ".bytes" => AssetKind.Text,
        ".shader" => AssetKind.Shader,
        _ => null,
    };

    /// <summary>Whether a field of a type takes the asset.</summary>
    public static bool Fits(AssetKind? kind, Type wanted) => kind is { } known && AssetTypes.Of(known)!.MayBe(
        typeof(Component).IsAssignableFrom(wanted) ? typeof(SceneObject) : wanted);
}
