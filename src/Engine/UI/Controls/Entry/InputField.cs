/*
 * Runs an editable text field from focus to the end of the edit. Being selected, clicked or
 * submitted leads to Activate, which remembers the text and makes the caret. While focused,
 * OnUpdateSelected feeds the input events to Handle, which changes the shared editor; ShowText
 * then refreshes the label, and Rebuild places the caret before rendering. Deactivate ends the
 * edit, restores the text if it was cancelled, and raises EndEdit. Setters that affect what may
 * stand in the text assign Text to itself, so that it is fitted again and listeners hear of a cut.
 */
using System.Numerics;

namespace Kelmo.Engine;

/// <summary>Lets the player write. A label shows the text, another graphic stands in while it is empty.</summary>
public partial class InputField : Selectable, IUpdateSelectedHandler, IBeginDragHandler, IDragHandler, IEndDragHandler,
    IClickHandler, ISubmitHandler, ICanvasElement, ILayoutElement
{
    /// <summary>
    /// Holds the whole text, the caret and the selection; the label may hold just a part of it, or
    /// asterisks.
    /// </summary>
    readonly TextEditor editor = new();

    [Stored("TextComponent")]
    TextLabel? textComponent;

    [Stored("Placeholder")]
    Graphic? placeholder;

    /// <summary>
    /// Used when customCaretColour is set or there is no label to take a colour from.
    /// </summary>
    [Stored("CaretColour")]
    Colour caretColour = Colour.Black;

    [Stored("CustomCaretColour")]
    bool customCaretColour;

    [Stored("SelectionColour")]
    Colour selectionColour = new(0.66f, 0.81f, 1, 0.75f);

    [Stored("CaretBlinkRate")]
    float caretBlinkRate = 0.85f;

    [Stored("CaretWidth")]
    int caretWidth = 1;

    [Stored("CharacterLimit")]
    int characterLimit;

    [Stored("ContentType")]
    EntryContent contentType;

    [Stored("LineType")]
    EntryLines lineType;

    // What nobody has named follows the content type.
    [Stored("InputType")]
    EntryInput? inputType;

    [Stored("KeyboardType")]
    EntryKeyboard? keyboardType;

    [Stored("CharacterValidation")]
    EntryValidation? characterValidation;

    char asteriskChar = '*';

    /// <summary>
    /// The text when the edit began, which Deactivate puts back after Escape.
    /// </summary>
    string textBefore = "";

    public void MoveToEnd(bool extendSelection) => MoveCaret(editor.Text.Length, extendSelection);

    public void MoveToStart(bool extendSelection) => MoveCaret(0, extendSelection);

    public virtual void OnBeginDrag(PointerEvent? pointer)
    {
    }

    /// <summary>Selects from the press to the pointer.</summary>
    public virtual void OnDrag(PointerEvent? pointer)
    {
        // The anchor stays where the press put it, and only the moving end follows the pointer.
        // Without focus or without a place in the label nothing happens.
        if (pointer != null && PointerEvent.IsLeft(pointer) && IsFocused && IndexAt(pointer) is { } index)
            MoveCaret(index, true);
    }

    public virtual void OnEndDrag(PointerEvent? pointer)
    {
    }

    /// <summary>The first press starts editing with everything selected, later ones place the caret.</summary>
    public override void OnDown(PointerEvent? pointer)
    {
        // Read before the base call, so that a press during which the field gains focus still
        // counts as the first one and leaves everything selected.
        var wasFocused = IsFocused;
        base.OnDown(pointer);
        if (wasFocused && pointer != null && PointerEvent.IsLeft(pointer) && IndexAt(pointer) is { } index)
            MoveCaret(index, IsShiftHeld);
    }

    public void ProcessEvent(GuiEvent? key)
    {
        // Goes the same way as the player's keys, but without asking whether the field is focused.
        if (key != null)
            Handle(key);
    }

    public virtual void OnUpdateSelected(UiEvent? selection)
    {
        if (!IsFocused)
            return;
        foreach (var happened in Runtime.Current.Input.Events)
        {
            // Shift and Control are read as they are now, not as they were when the event arose. A
            // return key held since before matches neither branch and is dropped.
            if (happened is { Kind: InputKind.Key, IsDown: true } && !IsReturnHeldSinceBefore(happened))
                Handle(new GuiEvent { Key = (KeyCode)happened.Code, Shift = IsShiftHeld, Control = IsControlHeld });
            else if (happened is { Kind: InputKind.Text, Text: { } typed })
                TypeSigns(typed);
            // Return, Escape or a listener may have ended the edit; the remaining events are then
            // not for this field.
            if (!IsFocused)
                break;
        }

        // Keys that write must not move the selection to another control as well.
        selection?.Use();
    }

    public void ForceLabelUpdate() => ShowText();

    public virtual void Rebuild(CanvasStage stage)
    {
        // The text is cut and the caret placed in this one stage; the others are passed over.
        if (stage != CanvasStage.LatePreRender)
            return;
        // The text comes before the caret, because ShowCaret counts from the firstShown that
        // ShowText sets.
        if (isRoomOld)
            ShowText();
        ShowCaret();
    }

    public virtual void LayoutComplete()
    {
    }

    public virtual void GraphicUpdateComplete()
    {
    }

    public void Activate()
    {
        // Without a label that has a font there is nothing to measure, so the field does not take
        // focus at all.
        if (IsFocused || textComponent.OrNull()?.Font == null || !IsActive() || !IsInteractable())
            return;
        EventSystem.Current?.Select(SceneObject);
        IsFocused = true;
        WasCancelled = false;
        // Taken anew for each edit, together with the reset of WasCancelled, so that an earlier
        // Escape has no effect on this one.
        textBefore = editor.Text;
        editor.SelectAll();
        MakeCaret();
        ShowText();
    }

    public override void OnSelect(UiEvent? selection)
    {
        base.OnSelect(selection);
        Activate();
    }

    public virtual void OnPointerClick(PointerEvent? pointer)
    {
        // Does nothing when the field is already focused, so the caret stays where OnDown put it.
        if (PointerEvent.IsLeft(pointer))
            Activate();
    }

    /// <summary>A cancelled edit brings the text from before back.</summary>
    public void Deactivate()
    {
        if (!IsFocused)
            return;
        // Cleared first: a listener that calls Deactivate again returns at once, and the restored
        // text gets its caret at the end.
        IsFocused = false;
        // Goes through the property, so ValueChanged is raised if the edit had changed anything.
        if (WasCancelled)
            Text = textBefore;
        RemoveCaret();
        EndEdit?.Invoke(editor.Text);
        // Without focus the label returns to the start of the text and drops what was being
        // composed.
        ShowText();
    }

    public override void OnDeselect(UiEvent? selection)
    {
        Deactivate();
        base.OnDeselect(selection);
    }

    public virtual void OnSubmit(UiEvent? submit) => Activate();

    public virtual void CalculateInputHorizontal()
    {
    }

    public virtual void CalculateInputVertical()
    {
    }

    [Stored]
    public bool HideMobileInput { get; set; }

    /// <summary>None reads back as an empty text.</summary>
    public string? Text
    {
        get => editor.Text;
        set
        {
            // Compared after fitting: a value that differs only in what is cut away changes
            // nothing and raises nothing.
            var wanted = Fitting(value ?? "");
            if (wanted == editor.Text)
                return;
            StoredText = wanted;
            ValueChanged?.Invoke(wanted);
        }
    }

    public bool IsFocused { get; private set; }

    /// <summary>Blinks a second.</summary>
    public float CaretBlinkRate
    {
        get => caretBlinkRate;
        // 0 stops the blinking and leaves the caret lit.
        set => caretBlinkRate = Math.Clamp(value, 0, 4);
    }

    public int CaretWidth
    {
        get => caretWidth;
        set => caretWidth = Math.Clamp(value, 1, 5);
    }

    public TextLabel? TextComponent
    {
        get => textComponent;
        set
        {
            textComponent = value;
            ShowText();
        }
    }

    public Graphic? Placeholder
    {
        get => placeholder;
        set
        {
            placeholder = value;
            ShowText();
        }
    }

    public Colour CaretColour
    {
        get => customCaretColour ? caretColour : textComponent.OrNull()?.Colour ?? caretColour;
        set => caretColour = value;
    }

    public bool CustomCaretColour
    {
        get => customCaretColour;
        set => customCaretColour = value;
    }

    public Colour SelectionColour
    {
        get => selectionColour;
        set => selectionColour = value;
    }

    public ValueEvent<string>? ValueChanged { get; set; } = new();

    public ValidateInput? ValidateInput { get; set; }

    /// <summary>0 for none.</summary>
    public int CharacterLimit
    {
        get => characterLimit;
        set
        {
            characterLimit = Math.Max(value, 0);
            // With a limit of 3 set on "abcde" the text becomes "abc" and ValueChanged is raised;
            // a text that already fits is left alone.
            Text = editor.Text;
        }
    }

    /// <summary>Sets the other kinds to match.</summary>
    public EntryContent ContentType
    {
        get => contentType;
        set
        {
            // Writes the present kinds down first, so that they survive when the new value is
            // Custom. For other defined values FollowContentType replaces them.
            MakeCustom();
            contentType = value;
            FollowContentType();
            // The line type may have become single, which takes breaks and tabs out of the text.
            Text = editor.Text;
            // Needed although Text shows the text as well: its setter returns early when nothing
            // changes, yet a switch to a password must still mask the label.
            ShowText();
        }
    }

    public EntryLines LineType
    {
        get => lineType;
        set
        {
            if (lineType == value)
                return;
            lineType = value;
            // The other content types stand for a single line, so a line type of its own makes the
            // field Custom.
            if (contentType is not (EntryContent.Standard or EntryContent.Autocorrected))
                MakeCustom();
            Text = editor.Text;
            ShowText();
        }
    }

    public EntryInput InputType
    {
        // An unset kind is looked up from the content type at each read.
        get => inputType ?? EntryRules.KindsOf(contentType).Input;
        set => StoreCustom(InputType, value, ref inputType);
    }

    public TouchKeyboard? TouchKeyboard => null;

    public EntryKeyboard KeyboardType
    {
        get => keyboardType ?? EntryRules.KindsOf(contentType).Keyboard;
        set => StoreCustom(KeyboardType, value, ref keyboardType);
    }

    public EntryValidation CharacterValidation
    {
        get => characterValidation ?? EntryRules.KindsOf(contentType).Validation;
        set => StoreCustom(CharacterValidation, value, ref characterValidation);
    }

    [Stored]
    public bool ReadOnly { get; set; }

    public bool MultiLine => lineType is EntryLines.SeveralReturnSubmits or EntryLines.SeveralReturnBreaks;

    /// <summary>Shown for each character of a password.</summary>
    public char AsteriskChar
    {
        get => asteriskChar;
        set
        {
            asteriskChar = value;
            ShowText();
        }
    }

    /// <summary>The last edit was given up.</summary>
    public bool WasCancelled { get; private set; }

    public int CaretPosition
    {
        get => editor.Focus;
        set
        {
            // Both ends go to the same place, which drops the selection.
            SelectionAnchor = value;
            SelectionFocus = value;
        }
    }

    public int SelectionAnchor
    {
        get => editor.Anchor;
        set
        {
            // Ignored during composition, as moving either end would move the place where the
            // composed text is shown.
            if (IsComposing)
                return;
            editor.Anchor = value;
            ShowText();
        }
    }

    public int SelectionFocus
    {
        get => editor.Focus;
        set
        {
            if (IsComposing)
                return;
            editor.Focus = value;
            ShowText();
        }
    }

    public virtual float MinWidth => 0;

    /// <summary>
    /// Measures the whole text and not the cut in the label, so scrolling does not change the
    /// wanted size.
    /// </summary>
    public virtual float PreferredWidth => textComponent.OrNull() is { } label
        ? preferred.PreferredWidth(editor.Text, label.GenerationSettings(Vector2.Zero))
        : 0;

    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;

    /// <summary>
    /// Uses the label's present width, since that decides where lines wrap; the height depends on
    /// the width being set before.
    /// </summary>
    public virtual float PreferredHeight => textComponent.OrNull() is { } label
        ? preferred.PreferredHeight(editor.Text, label.GenerationSettings(new Vector2(label.UiRect.Size.X, 0)))
        : 0;

    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 1;

    /// <summary>A view may say only afterwards what fits: it keeps its text whole, and its copies take what does.</summary>
    [Stored("Text")]
    internal string? StoredText
    {
        // Fitted on reading only. The setter takes the value whole and raises no ValueChanged,
        // which is left to Text.
        get => Fitting(editor.Text);
        set
        {
            editor.Replace(value ?? "");
            // While focused the caret keeps its position, as far as the new text reaches.
            if (!IsFocused)
                editor.MoveTo(editor.Text.Length, false);
            ShowText();
        }
    }

    [Stored("AsteriskChar")]
    internal string AsteriskText
    {
        get => asteriskChar.ToString();
        // "#x" gives '#'; null and an empty text give the asterisk.
        set => asteriskChar = value is [var first, ..] ? first : '*';
    }

    internal ValueEvent<string>? EndEdit { get; set; } = new();

    internal ValueEvent<string>? Submitted { get; set; } = new();

    /// <summary>
    /// Asks the input itself, not the composed field, which holds what ShowText saw last.
    /// </summary>
    static bool IsComposing => Runtime.Current.Input.CompositionText.Length > 0;

    static bool IsShiftHeld => Input.IsKeyHeld(KeyCode.LeftShift) || Input.IsKeyHeld(KeyCode.RightShift);

    static bool IsControlHeld => Input.IsKeyHeld(KeyCode.LeftControl) || Input.IsKeyHeld(KeyCode.RightControl);

    /// <summary>Keys that are held come again and again. That one breaks lines as often, but sends off only when it is pressed.</summary>
    bool IsReturnHeldSinceBefore(in InputEvent key) => key.Code == (int)KeyCode.Return
        && lineType != EntryLines.SeveralReturnBreaks && !Input.WasKeyPressed(KeyCode.Return);

    void StoreCustom<T>(T present, T value, ref T? field)
        where T : struct
    {
        // Compared with the kind in effect, even when it only follows from the content type, so
        // setting the same value does not make the field Custom.
        if (EqualityComparer<T>.Default.Equals(present, value))
            return;
        // Has to come before the assignment, because it writes all three kinds and would overwrite
        // the new value.
        MakeCustom();
        field = value;
        ShowText();
    }

    /// <summary>The kinds stay as they are.</summary>
    void MakeCustom()
    {
        (inputType, keyboardType, characterValidation) = (InputType, KeyboardType, CharacterValidation);
        // Changed last, since the properties read above may still derive their values from the old
        // content type.
        contentType = EntryContent.Custom;
    }
}
