namespace Kelmo.Engine;

/// <summary>Picture files for textures, which scripts do not see.</summary>
public static class TextureHost
{
    /// <summary>
    /// Decodes a PNG or JPEG; the texture takes its size. False when the bytes are no picture or one that is too large:
    /// the texture then shows chequers that nobody can miss.
    /// </summary>
    public static bool LoadImage(this Texture2D texture, byte[] bytes, bool makeUnreadable = false)
    {
        var picture = PictureFile.Decode(bytes, GraphicsDevice.LargestTexture);
        if (picture == null)
            EngineLog.Write($"Texture {texture.Name}: {bytes.Length} bytes are no picture that can be shown", LogKind.Error);
        texture.Show(picture ?? DefaultTextures.Chequers(), makeUnreadable);
        return picture != null;
    }

    public static byte[] EncodePng(this Texture2D texture) => PictureFile.EncodePng(texture.Pixels);
}
