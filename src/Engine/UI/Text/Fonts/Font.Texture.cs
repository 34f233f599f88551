namespace Kelmo.Engine;

// The picture of a font's characters, as materials see it.
public sealed partial class Font
{
    Material? material;
    Texture2D? texture;

    /// <summary>Takes over characters that were drawn since the last call.</summary>
    internal void UpdateTexture()
    {
        if (!IsDynamic || material == null)
            return;
        var atlas = Source.Atlas;
        if (texture == null)
        {
            texture = new Texture2D(GlyphAtlas.Width, atlas.Height, TextureFormat.Alpha8, false)
            {
                Name = Name, WrapMode = TextureWrapMode.Clamp,
            }.ForAll();
            material.MainTexture = texture;
        }
        else if (texture.Height != atlas.Height)
        {
            texture.Resize(GlyphAtlas.Width, atlas.Height);
        }
        else if (atlas.Changed.From >= atlas.Changed.To)
        {
            return;
        }

        atlas.TakeChanges();
        texture.LoadRawData(atlas.Pixels);
        texture.Apply();
    }

    private protected override void OnEnd() => texture?.End();
}
