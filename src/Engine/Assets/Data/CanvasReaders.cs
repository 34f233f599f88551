/*
 * Turns stored bytes into fonts and sprites. A font is made from the whole file at once, while a
 * sprite comes as a record whose fields are matched by name, so that absent ones keep the defaults
 * set before the loop.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Makes what canvases show out of stored data.</summary>
internal static class CanvasReaders
{
    public static Font Font(AssetSource source) => Engine.Font.FromFile(source.Bytes, source.Name);

    public static Sprite Sprite(AssetSource source)
    {
        Texture2D? texture = null;
        var rect = default(Rect);
        var pivot = new Vector2(0.5f);
        var border = Vector4.Zero;
        var value = RecordData.Read(source);
        // The count falls by one a field, so each pass must use up a name and its value. Unknown
        // fields are skipped for that reason.
        for (var fields = value.Record(); fields > 0; fields--)
        {
            switch (value.Field())
            {
                case "Texture":
                    texture = value.Reference<Texture2D>();
                    break;
                case "Rect":
                    rect = value.Rect();
                    break;
                case "Pivot":
                    pivot = value.Vector2();
                    break;
                case "Border":
                    border = value.Vector4();
                    break;
                default:
                    value.Skip();
                    break;
            }
        }

        // The texture is the one field without a usable default, so its absence fails the sprite.
        return texture == null
            ? throw new AssetFormatException("the sprite's picture is missing")
            : Engine.Sprite.Create(texture, rect, pivot, Engine.Sprite.StandardPixelsPerUnit, border);
    }
}
