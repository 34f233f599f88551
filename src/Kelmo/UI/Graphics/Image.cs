using System.Numerics;
using Kelmo;
using Kelmo.Engine;

namespace UILib;

/// <summary>
/// A picture that draws nothing until its sprite has come. Its sprite may be one of several that take turns.
/// </summary>
public class Image : Kelmo.Engine.Image
{
    static readonly ClientValue<Sprite?> whiteSprite = new(default(Sprite?));

    /// <summary>A sprite that a helper assigns also sets the size.</summary>
    public bool autoNativeSize;

    /// <summary>Where the sprites of the list come from.</summary>
    public string? atlas;

    public string[]? spriteList;

    /// <summary>The first list position to be shown is 1, the last one 0.</summary>
    public int curSpriteIndex = 1;

    /// <summary>None unless the list holds several names.</summary>
    public string? CurrentSpriteName()
    {
        if (spriteList is not { Length: > 1 } names)
            return null;
        return names[curSpriteIndex < names.Length ? curSpriteIndex : 0];
    }

    public void NextSprite()
    {
        var next = curSpriteIndex + 1;
        curSpriteIndex = next <= spriteList!.Length ? next : 1;
    }

    public void UseWhiteSprite() => Sprite = WhiteSprite;

    public static Sprite WhiteSprite
    {
        get
        {
            if (whiteSprite.Value == null || whiteSprite.Value.Texture != Texture2D.White)
                whiteSprite.Value = Sprite.Create(
                    Texture2D.White, new Rect(0, 0, Texture2D.White.Width, Texture2D.White.Height), Vector2.Zero);
            return whiteSprite.Value;
        }
    }

    public override Texture? MainTexture =>
        OverrideSprite == null && Material.OrNull()?.MainTexture == null ? Texture2D.Black : base.MainTexture;
}
