/*
 * Draws an underline by copying the text object, laying the copy over the source as its child and
 * filling it with as many underscores as match the source's width. The count is taken once, so a
 * text that changes later needs another call.
 */
using System.Numerics;
using Kelmo.Engine;

namespace UILib;

/// <summary>Underlines the text of its object with a second text of lines.</summary>
public class TextLink : ScriptComponent
{
    const string LineName = "Underline";
    const string Piece = "_";

    /// <summary>Of the line's text against the underlined one.</summary>
    public float verticalOffset = -2.5f;

    /// <summary>In place of the former one.</summary>
    public void CreateUnderline(Text source)
    {
        // Gone before the copy is made, or the copy would contain it.
        DestroyNow(source.Transform.Find(LineName).OrNull()?.SceneObject);
        var target = (SceneObject)Copy(source.SceneObject);
        target.Name = LineName;
        // Otherwise the copy would underline itself in its own start.
        DestroyNow(target.FindComponent<TextLink>());
        target.Transform.SetParent(source.Transform, false);
        var rect = (UiRect)target.Transform;
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        (rect.OffsetMin, rect.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        rect.AnchoredPosition = new Vector2(0, verticalOffset);

        var line = target.FindComponent<Text>()!;
        line.Text = Piece;
        // A text 100 wide and a piece 8 wide give 12.5, rounded to 12.
        var count = MathF.Round(source.PreferredWidth / line.PreferredWidth);
        // A piece without width gives no finite count; the single piece then stays.
        if (count >= 2 && float.IsFinite(count))
            line.Text = string.Concat(Enumerable.Repeat(Piece, (int)count));
    }

    protected override void OnStart()
    {
        if (SceneObject.FindComponent<Text>() is { } text)
            CreateUnderline(text);
    }
}
