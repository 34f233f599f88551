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
            texture = new Texture2D(atlas.Picture, mipChain: false) { Name = Name, WrapMode = TextureWrapMode.Clamp }.ForAll();
            material.MainTexture = texture;
        }
        else if (texture.Pixels != atlas.Picture)
        {
            texture.Show(atlas.Picture, makeUnreadable: false);
        }
        else if (atlas.Changed.From < atlas.Changed.To)
        {
            texture.ApplyRows(atlas.Changed.From, atlas.Changed.To);
        }

        atlas.TakeChanges();
    }

    private protected override void OnEnd() => texture?.End();
}
