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
        Picture? picture = null;
        try
        {
            picture = PictureFile.Read(bytes, GraphicsDevice.LargestTexture);
        }
        catch (AssetFormatException exception)
        {
            EngineLog.Write($"Texture {texture.Name}: {exception.Message}", LogKind.Error);
        }

        texture.Show(picture ?? DefaultTextures.Chequers(), makeUnreadable);
        return picture != null;
    }

    public static byte[] EncodePng(this Texture2D texture) => PictureFile.EncodePng(texture.Pixels);
}
