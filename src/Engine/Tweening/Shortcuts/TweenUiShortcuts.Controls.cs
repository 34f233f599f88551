/*
 * Tweens colours, alpha, layout sizes, scroll positions, slider values and text of canvas
 * components. Colours and single numbers go to the helpers of TweenShortcuts, while sizes and
 * positions go through this class's own Move, which also sets snapping. GradientColour stands
 * apart: it drives no property but runs a function over time, so it must set its target itself.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <content>Graphics, effects and controls. Texts and images are graphics.</content>
public static partial class TweenUiShortcuts
{
    public static Tweener Fade(this Outline outline, float alpha, float duration) =>
        TweenShortcuts.Fade(DrivenValues.OutlineColour, outline, alpha, duration);

    /// <summary>
    /// A group's alpha is a number of its own and not part of a colour, so it is driven directly.
    /// The other fades work on a colour property.
    /// </summary>
    public static Tweener Fade(this UiGroup group, float alpha, float duration) =>
        TweenShortcuts.Drive(DrivenValues.GroupAlpha, group, new Vector4(alpha), duration);

    public static Tweener Fade(this Graphic graphic, float alpha, float duration) =>
        TweenShortcuts.Fade(DrivenValues.GraphicColour, graphic, alpha, duration);

    public static Tweener Colour(this Outline outline, Colour end, float duration) =>
        TweenShortcuts.Drive(DrivenValues.OutlineColour, outline, end, duration);

    public static Tweener Colour(this Graphic graphic, Colour end, float duration) =>
        TweenShortcuts.Drive(DrivenValues.GraphicColour, graphic, end, duration);

    public static Tweener FillAmount(this Image image, float end, float duration) =>
        TweenShortcuts.Drive(DrivenValues.FillAmount, image, new Vector4(end), duration);

    /// <summary>Takes the image through all colours of the gradient.</summary>
    public static Sequence GradientColour(this Image image, Gradient gradient, float duration)
    {
        // Both checks run at the call. Without them a null would only surface once the function
        // below is run by the tween.
        ArgumentNullException.ThrowIfNull(image);
        ArgumentNullException.ThrowIfNull(gradient);
        // Runs a number from 0 to 1 and looks up the colour for it, so halfway through the
        // duration the image has the gradient's colour at 0.5. This holds only while the ease is
        // linear, which the next step sets.
        var way = TweenManager.To(time => image.Colour = gradient.Evaluate(time), 0, 1, duration);
        // To is given a function and no owner, so the image is named as target by hand, on the
        // inner tween and on the sequence around it.
        return TweenManager.Sequence().Append(way.SetEase(Ease.Linear).SetTarget(image)).SetTarget(image);
    }

    public static Tweener FlexibleSize(this LayoutElement element, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.FlexibleSize, element, end, duration, snap);

    public static Tweener MinSize(this LayoutElement element, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.MinSize, element, end, duration, snap);

    public static Tweener PreferredSize(this LayoutElement element, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.PreferredSize, element, end, duration, snap);

    /// <summary>How far the outline is drawn from its graphic.</summary>
    public static Tweener ScaleTo(this Outline outline, Vector2 end, float duration) =>
        Move(DrivenValues.OutlineDistance, outline, end, duration, false);

    /// <summary>Positions of scroll views run from 0 to 1.</summary>
    public static Tweener ScrollTo(this ScrollRect view, Vector2 end, float duration, bool snap = false) =>
        Move(DrivenValues.ScrollPosition, view, end, duration, snap);

    /// <summary>
    /// HorizontalScroll is already a single number, so no parts are chosen, unlike in
    /// MoveAnchoredX. An end of 0.5 travels as (0.5, 0.5). Snapping leaves only 0 and 1 within the
    /// range of a scroll position.
    /// </summary>
    public static Tweener ScrollToHorizontal(this ScrollRect view, float end, float duration, bool snap = false) =>
        Move(DrivenValues.HorizontalScroll, view, new Vector2(end), duration, snap);

    public static Tweener ScrollToVertical(this ScrollRect view, float end, float duration, bool snap = false) =>
        Move(DrivenValues.VerticalScroll, view, new Vector2(end), duration, snap);

    public static Tweener SliderValue(this Slider slider, float end, float duration, bool snap = false) =>
        Move(DrivenValues.SliderValue, slider, new Vector2(end), duration, snap);

    /// <summary>Types a text in the place of the present one.</summary>
    /// <param name="chars">What fills the place of characters to come when the scramble mode asks for them.</param>
    public static Tweener TypeText(
        this TextLabel label,
        string? end,
        float duration,
        bool richText = true,
        TextScramble scramble = TextScramble.None,
        string? chars = null)
    {
        // A null end becomes an empty text, so the call clears the label over the duration and
        // does not throw. Type arguments are spelled out because this tween runs over strings, not
        // vectors.
        var tween = TweenShortcuts.Drive<TextTweener, string>(DrivenValues.Text, label, end ?? "", duration);
        tween.HasMarkup = richText;
        tween.Scramble(scramble, chars);
        return tween;
    }

    /// <summary>
    /// Takes the colour to reach, whereas the blends of a transform take the change to add. Hence
    /// BlendTo.
    /// </summary>
    public static Tweener BlendColour(this Graphic graphic, Colour end, float duration) =>
        TweenShortcuts.BlendTo(DrivenValues.GraphicColour, graphic, end, duration);
}
