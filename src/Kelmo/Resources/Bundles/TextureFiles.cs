using Kelmo.Engine;

namespace Kelmo;

/// <summary>Picture files of the package as textures.</summary>
static class TextureFiles
{
    /// <summary>Null, after a line in the log, when there is none.</summary>
    public static Texture2D? Load(string path)
    {
        if (FileHelper.ReadPackageBytes(path) is { Length: > 0 } bytes)
            return Make(bytes, path, makeUnreadable: true);
        ClientLog.Warning("The package has no picture {0}.", path);
        return null;
    }

    public static Texture2D Make(byte[] bytes, string name, bool makeUnreadable)
    {
        var texture = new Texture2D(1, 1) { Name = name };
        texture.LoadImage(bytes, makeUnreadable);
        return texture;
    }
}
