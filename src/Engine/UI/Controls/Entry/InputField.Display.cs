/*
 * Fits the field's text into its label and places the caret or the selection with it. ShowText
 * takes the text from the editor, puts in what is being composed, masks passwords, and lets
 * Visible cut out the part that has room; firstShown remembers where that part begins. Rebuild
 * later calls ShowCaret, which works on the label's cut text. Positions in the whole text
 * therefore lose firstShown on the way to the label and gain it on the way back from the pointer,
 * so ShowText has to run after a change before the caret is placed.
 */
using System.Numerics;

namespace Kelmo.Engine;

// The part of the text that is seen, the caret and the selection.
public partial class InputField
{
    readonly TextGenerator measure = new();

    /// <summary>Apart, for the arrows follow the lines that <see cref="measure"/> has laid out last.</summary>
    readonly TextGenerator preferred = new();

    /// <summary>
    /// Exists while the field is focused: Activate makes it and Deactivate removes it.
    /// </summary>
    EntryCaret? caret;
    string composed = "";
    /// <summary>
    /// Index of the label's first character in the whole text, composition included. Kept between
    /// calls, so the view stays put while the caret remains inside it.
    /// </summary>
    int firstShown;
    bool isRoomOld;
    double blinksSince;

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        ShowText();
    }

    protected internal override void OnDisabled()
    {
        // Deactivate ends in ShowText, which may queue the field for drawing again, so the removal
        // has to follow it.
        Deactivate();
        Runtime.Current.Canvases.Graphics.Remove(this);
        base.OnDisabled();
    }

    /// <summary>The label follows only after this.</summary>
    protected internal override void OnRectChanged()
    {
        isRoomOld = true;
        if (IsActive())
            Runtime.Current.Canvases.Graphics.Add(this);
    }

    protected internal override void OnLate()
    {
        if (!IsFocused)
            return;
        // Or-ed in, so that a read-only field does not undo what something else has set.
        Runtime.Current.Input.IsWriting |= !ReadOnly;
        if (composed != Runtime.Current.Input.CompositionText)
            ShowText();
        // Queued again while focused, so that Rebuild reaches ShowCaret and the caret can blink.
        Runtime.Current.Canvases.Graphics.Add(this);
    }

    /// <summary>
    /// Hands the label as much of the text as has room, around the caret or from the start. Tags that players write are
    /// text like any other.
    /// </summary>
    void ShowText()
    {
        isRoomOld = false;
        // The blink starts over, which keeps the caret lit right after typing or moving.
        blinksSince = Runtime.Current.Clock.UnscaledTime;
        if (textComponent.OrNull() is not { } label)
            return;
        composed = IsFocused ? Runtime.Current.Input.CompositionText : "";
        var text = composed.Length == 0 ? editor.Text : editor.WithInserted(composed);
        // One sign for each UTF-16 unit keeps the length, so caret positions hold for the masked
        // text too.
        if (InputType == EntryInput.Password)
            text = new string(asteriskChar, text.Length);
        if (placeholder.OrNull() is { } standIn)
            standIn.Enabled = text.Length == 0;
        (label.RichText, label.HorizontalOverflow) = (false, Overflow);
        if (!IsFocused)
            firstShown = 0;
        label.Text = Visible(label, text, IsFocused ? CaretIndex : 0);
        if (IsActive())
            Runtime.Current.Canvases.Graphics.Add(this);
    }

    /// <summary>What is composed stands where it will be written: in place of the selection.</summary>
    int CaretIndex => composed.Length == 0 ? editor.Focus : editor.Start + composed.Length;

    HorizontalOverflow Overflow => MultiLine ? HorizontalOverflow.Wrap : HorizontalOverflow.Overflow;

    string Visible(TextLabel label, string text, int caretIndex)
    {
        var size = label.UiRect.Size;
        if (label.Font == null || size is not { X: > 0, Y: > 0 })
            return text;
        // Best fit or another anchor would shift the measured positions. Vertical overflow has the
        // lines beyond the rectangle measured as well, which scrolling needs.
        var settings = label.GenerationSettings(size) with
        {
            BestFit = false, Anchor = TextAnchor.UpperLeft, AlignByGeometry = false,
            VerticalOverflow = VerticalOverflow.Overflow,
        };
        measure.Generate(text, settings);
        firstShown = Math.Clamp(firstShown, 0, text.Length);
        return MultiLine ? VisibleLines(text, caretIndex, size.Y) : VisibleRun(text, caretIndex, size.X);
    }

    string VisibleRun(string text, int caretIndex, float width)
    {
        firstShown = Math.Min(firstShown, caretIndex);
        // With signs 10 wide, a width of 50 and the caret at 8 of 10, this stops at 3, and the
        // label gets text[3..8].
        while (firstShown < caretIndex && X(caretIndex) - X(firstShown) > width)
            firstShown++;

        // Room at the end is filled from the left.
        while (firstShown > 0 && X(text.Length) - X(firstShown - 1) <= width)
            firstShown--;
        // The cut must not begin in the middle of a surrogate pair.
        if (TextGenerator.IsSecondHalf(text, firstShown))
            firstShown++;
        var end = firstShown;
        while (end < text.Length && X(end + 1) - X(firstShown) <= width)
            end++;
        return text[firstShown..end];

        float X(int index) => measure.CursorAt(index).X;
    }

    string VisibleLines(string text, int caretIndex, float height)
    {
        var lines = measure.Lines;
        var caretLine = measure.LineOf(caretIndex);
        var first = Math.Min(measure.LineOf(firstShown), caretLine);
        while (first < caretLine && !Fits(lines[caretLine]))
            first++;
        var last = first;
        while (last + 1 < lines.Count && Fits(lines[last + 1]))
            last++;
        firstShown = lines[first].Start;
        var end = lines[last].End;

        // The break at the end of the last line would begin another one.
        if (last + 1 < lines.Count && end > firstShown && text[end - 1] == '\n')
            end--;
        return text[firstShown..end];

        bool Fits(in TextLine line) => lines[first].Top - line.Top + line.Height <= height + 0.5f;
    }

    int IndexInLine(int step)
    {
        // Relies on the layout that ShowText made last and keeps the caret's horizontal place.
        // Above the first line it gives the start of the text, below the last one the end.
        var line = measure.LineOf(editor.Focus) + step;
        if (line < 0)
            return 0;
        if (line >= measure.Lines.Count)
            return editor.Text.Length;
        return Math.Min(measure.IndexAt(measure.CursorAt(editor.Focus).X, line), editor.Text.Length);
    }

    int? IndexAt(PointerEvent pointer)
    {
        if (textComponent.OrNull() is not { } label
            || !UiRectUtility.ScreenToLocal(label.UiRect, pointer.Position, pointer.PressCamera, out var point))
            return null;
        var generator = Generated(label);
        return Math.Min(firstShown + generator.IndexAt(point), editor.Text.Length);
    }

    static TextGenerator Generated(TextLabel label)
    {
        label.CachedGenerator.Generate(label.Text, label.GenerationSettings(label.UiRect.Size));
        return label.CachedGenerator;
    }

    void MakeCaret()
    {
        if (textComponent.OrNull() is not { } label || caret != null)
            return;
        var target = new SceneObject("Caret", typeof(UiRect), typeof(EntryCaret), typeof(LayoutElement))
        {
            Layer = SceneObject.Layer,
        };
        target.Transform.SetParent(label.Transform.Parent, false);
        // Takes the label's place among its siblings; IgnoreLayout keeps a layout on the parent
        // from arranging the caret as a child of its own.
        target.Transform.SetSiblingIndex(label.Transform.GetSiblingIndex());
        ((LayoutElement)target.FindComponent(typeof(LayoutElement))!).IgnoreLayout = true;
        caret = (EntryCaret)target.FindComponent(typeof(EntryCaret))!;
    }

    void RemoveCaret()
    {
        if (caret != null)
            EngineObject.Destroy(caret.SceneObject);
        caret = null;
    }

    void ShowCaret()
    {
        if (caret == null || textComponent.OrNull() is not { } label)
            return;
        // With the same rectangle as the label, places from the label's layout hold for the caret
        // unchanged.
        var (from, to) = (label.UiRect, caret.UiRect);
        (to.AnchorMin, to.AnchorMax, to.Pivot) = (from.AnchorMin, from.AnchorMax, from.Pivot);
        (to.SizeDelta, to.AnchoredPosition) = (from.SizeDelta, from.AnchoredPosition);
        var text = Generated(label);
        // A selection is shown in place of the caret, but not during composition, when the
        // composed text already stands where the selection was.
        if (editor.HasSelection && !IsComposing)
        {
            caret.Show(text.Areas(editor.Start - firstShown, editor.End - firstShown), selectionColour);
            return;
        }

        var cursor = text.CursorAt(CaretIndex - firstShown);
        var height = text.Lines.Count > 0 ? text.Lines[0].Height : 0;
        // The cursor gives the upper edge and a rectangle starts at its lower corner, hence the
        // height taken off.
        var place = new Rect(cursor.X, cursor.Y - height, caretWidth, height);
        var world = from.PointToWorld(new Vector3(place.MinCorner, 0));
        Runtime.Current.Input.CompositionCursor = UiRectUtility.WorldToScreen(
            from.Canvas is { IsOverScreen: false } canvas ? canvas.Camera : null, world);
        caret.Show(IsCaretLit ? [place] : [], CaretColour);
    }

    /// <summary>
    /// At a rate of 0.85 one blink lasts about 1.18 seconds and is lit for its first half. A rate
    /// of 0 keeps the caret lit.
    /// </summary>
    bool IsCaretLit => caretBlinkRate <= 0
        || (Runtime.Current.Clock.UnscaledTime - blinksSince) * caretBlinkRate % 1 < 0.5;
}
