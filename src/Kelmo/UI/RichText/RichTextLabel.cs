/*
 * Shows one run of text on a pooled object and changes as little as it can from one use to the
 * next. Show sets the click function, returns when text and style are as before, and otherwise
 * applies size, font and colour, then the underline and the effects. These two are made when a
 * style first needs them and afterwards only switched on and off, so the style field must hold
 * what was applied last.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Neighbouring characters of one style.</summary>
sealed class RichTextLabel : RichTextPoolEntry
{
    readonly UILib.Text text;
    Effects? effects;
    UILib.Image? underline;
    RichTextStyle style;

    public RichTextLabel()
        : base(Make("text", typeof(UILib.Text), typeof(UILib.ContentSizeFitter)))
    {
        text = SceneObject!.FindComponent<UILib.Text>()!;
        (text.RichText, text.LineSpacing, text.Alignment) = (false, 0, TextAnchor.MiddleCentre);
        (text.HorizontalOverflow, text.VerticalOverflow) = (HorizontalOverflow.Overflow, VerticalOverflow.Overflow);
        SceneObject!.FindComponent<UILib.ContentSizeFitter>()!.HorizontalFit = FitMode.Preferred;
    }

    public void Show(string shown, RichTextRun run, int width, int height, bool takesHits)
    {
        // Comes before the early return, since the same text in the same style can have another
        // click function.
        SetClick(text, run.onClick, takesHits);
        if (text.Text == shown && style == run.Style)
            return;

        Rect.SizeDelta = new Vector2(width, height);
        style = run.Style;
        (text.Text, text.Font, text.FontSize) = (shown, style.Font, style.Size);
        (text.FontStyle, text.Colour) = (style.FontStyle, style.Colour);
        ShowUnderline();
        // A label that has its effects must go on even for a plain style, or the outline or shadow
        // of its last use would stay.
        if (effects == null && !style.HasEffects)
            return;
        effects ??= new Effects(SceneObject!);
        effects.Apply(style);
        text.MarkVerticesDirty();
    }

    void ShowUnderline()
    {
        if (underline == null && style.IsUnderlined)
        {
            underline = Make("underline", typeof(RichTextUnderline)).FindComponent<RichTextUnderline>()!;
            (underline.Sprite, underline.RaycastTarget) = (UILib.Image.WhiteSprite, false);
            // Lies along the bottom edge: the anchors span the label's width, to which SizeDelta
            // adds 0, and the height is 1.
            var rect = underline.UiRect;
            rect.SetParent(Rect, false);
            (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, new Vector2(1, 0));
            (rect.SizeDelta, rect.AnchoredPosition) = (new Vector2(0, 1), new Vector2(0, 0.5f));
        }

        // No style so far has asked for a line, so there is none to colour or hide.
        if (underline == null)
            return;
        underline.Colour = style.Colour;
        underline.SceneObject.SetActive(style.IsUnderlined);
    }

    /// <summary>Always all of them, since their order on the object decides what covers what.</summary>
    sealed class Effects(SceneObject target)
    {
        readonly UILib.GraphicColorGradientEffect gradient = target.AddComponent<UILib.GraphicColorGradientEffect>();
        readonly UILib.TextBoldEffect bold = target.AddComponent<UILib.TextBoldEffect>();
        readonly UILib.Outline outline = target.AddComponent<UILib.Outline>();
        readonly UILib.Shadow shadow = target.AddComponent<UILib.Shadow>();

        public void Apply(in RichTextStyle style)
        {
            bold.Enabled = style.IsBold;
            gradient.Enabled = style.Gradient != null;
            // Colours are written only when there is a gradient; a disabled effect keeps its old
            // ones unseen.
            if (style.Gradient is { } colours)
                (gradient.startColor, gradient.endColor) = (colours.Top, colours.Bottom);
            outline.Enabled = style.Outline != null;
            if (style.Outline is { } line)
                (outline.EffectColour, outline.EffectDistance) = (line.Colour, new Vector2(line.Width));
            shadow.Enabled = style.Shadow != null;
            if (style.Shadow is { } cast)
                (shadow.EffectColour, shadow.EffectDistance) = (cast.Colour, cast.Distance);
        }
    }
}
