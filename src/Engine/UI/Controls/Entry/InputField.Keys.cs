/*
 * Turns keys and typed characters into edits of the text. Handle sorts them: characters go to
 * Type, shortcuts to Edit, and the other keys move the caret, delete or end the edit. Type passes
 * each character through Taken, which applies the line type, the limit and the validation, before
 * the editor changes once for all of them. Changes by the player end in TellChanged, which shows
 * the text and then raises ValueChanged. Text set by the program takes the shorter way through
 * Fitting, which does not validate characters.
 */
namespace Kelmo.Engine;

// What keys do to the text.
public partial class InputField
{
    void Handle(GuiEvent key)
    {
        if (key.Character != 0)
        {
            Type([key.Character]);
            return;
        }

        // During composition the keys belong to the input method; moving or deleting here would
        // shift the place where the composed text will go.
        if (IsComposing)
            return;
        // Combinations that Edit does not know fall through, so Control with an arrow still moves
        // by words.
        if (key.Control && Edit(key.Key))
            return;
        switch (key.Key)
        {
            // Without Shift an arrow only drops the selection: with 2 to 5 selected, Left puts the
            // caret at 2 and Right at 5.
            case KeyCode.Left or KeyCode.Right when editor.HasSelection && !key.Shift:
                MoveCaret(key.Key == KeyCode.Left ? editor.Start : editor.End, false);
                break;
            case KeyCode.Left:
                MoveCaret(key.Control ? editor.WordBefore(editor.Focus) : editor.Before(editor.Focus), key.Shift);
                break;
            case KeyCode.Right:
                MoveCaret(key.Control ? editor.WordBehind(editor.Focus) : editor.Behind(editor.Focus), key.Shift);
                break;
            case KeyCode.Up:
                MoveCaret(MultiLine ? IndexInLine(-1) : 0, key.Shift);
                break;
            case KeyCode.Down:
                MoveCaret(MultiLine ? IndexInLine(1) : editor.Text.Length, key.Shift);
                break;
            case KeyCode.Home:
                MoveToStart(key.Shift);
                break;
            case KeyCode.End:
                MoveToEnd(key.Shift);
                break;
            case KeyCode.Backspace:
                // The position counts only when nothing is selected; otherwise the editor removes
                // the selection.
                Delete(key.Control ? editor.WordBefore(editor.Focus) : editor.Before(editor.Focus));
                break;
            case KeyCode.Delete:
                Delete(key.Control ? editor.WordBehind(editor.Focus) : editor.Behind(editor.Focus));
                break;
            case KeyCode.Return or KeyCode.KeypadEnter:
                Return();
                break;
            case KeyCode.Escape:
                // Has to be set before Leave, because Deactivate reads it to decide whether the
                // old text comes back.
                WasCancelled = true;
                Leave();
                break;
        }
    }

    /// <summary>Select all, copy, cut and paste. True when the key was one of them.</summary>
    bool Edit(KeyCode key)
    {
        switch (key)
        {
            case KeyCode.A:
                editor.SelectAll();
                ShowText();
                return true;
            case KeyCode.C or KeyCode.X:
                // A password never reaches the clipboard from here, though cutting still removes
                // the selection.
                if (InputType != EntryInput.Password && editor.HasSelection)
                    Clipboard.Text = editor.Selection;
                // The caret's own position makes this do nothing when there is no selection.
                if (key == KeyCode.X)
                    Delete(editor.Focus);
                return true;
            case KeyCode.V:
                // Taken turns a lone \r into a break too, so an unreplaced \r\n would give two.
                Type(Clipboard.Text.Replace("\r\n", "\n"));
                return true;
            default:
                return false;
        }
    }

    void Return()
    {
        if (lineType == EntryLines.SeveralReturnBreaks)
        {
            Type("\n");
            return;
        }

        // Submitted is raised while the field is still focused, and EndEdit follows from
        // Deactivate. A text changed by a listener of the first is what the second hears.
        Submitted?.Invoke(editor.Text);
        Leave();
    }

    /// <summary>Whoever hears of the end may open the field again.</summary>
    void Leave()
    {
        Deactivate();
        // IsFocused is asked again because a listener of EndEdit may have called Activate; the
        // selection must then stay.
        if (!IsFocused && EventSystem.Current?.SelectedObject is { } selected && selected == SceneObject)
            EventSystem.Current.Select(null);
    }

    void Delete(int to)
    {
        // Backspace at the start or Delete at the end gives the caret's own position, and
        // ValueChanged stays silent.
        if (ReadOnly || !editor.HasSelection && to == editor.Focus)
            return;
        editor.Delete(to);
        TellChanged();
    }

    /// <summary>Each sign is told of by itself, and never half a one.</summary>
    void TypeSigns(ReadOnlySpan<char> typed)
    {
        while (!typed.IsEmpty)
        {
            var length = typed.Length > 1 && char.IsSurrogatePair(typed[0], typed[1]) ? 2 : 1;
            Type(typed[..length]);
            typed = typed[length..];
        }
    }

    /// <summary>A long text that is pasted goes in, is shown and is told of once, not for each of its characters.</summary>
    void Type(ReadOnlySpan<char> typed)
    {
        if (ReadOnly)
            return;
        // The selection counts as already gone: before holds what precedes it and grows with each
        // character taken, behind is what follows it. With a limit of 5, "bc" selected in "abcd"
        // and "xyzw" pasted, there is room for three, and without validation the text becomes
        // "axyzd".
        var start = editor.Start;
        var behind = editor.Text.AsSpan(editor.End);
        var before = new char[start + typed.Length];
        editor.Text.CopyTo(0, before, 0, start);
        var length = start;
        foreach (var character in typed)
            if (Taken(before.AsSpan(0, length), behind, character) is not '\0' and var taken)
                before[length++] = taken;
        // When nothing was taken, the selection stays as it is.
        if (length == start)
            return;
        editor.Insert(new string(before, start, length - start));
        TellChanged();
    }

    /// <summary>What goes in between two parts of the text; 0 for nothing.</summary>
    char Taken(ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char typed)
    {
        typed = typed is '\r' or '\u0003' ? '\n' : typed;
        // Of the characters below the space, a line break alone may pass, and only with several
        // lines; a typed tab is refused.
        if (typed < ' ' && !(typed == '\n' && MultiLine) || typed == '\u007f')
            return '\0';
        var room = characterLimit > 0 ? characterLimit - before.Length - behind.Length : int.MaxValue;
        // With one unit of room left, the first half of a pair is refused, and the second half
        // then fails for want of a first one before it.
        return room <= 0 || IsHalfAlone(before, typed, room) ? '\0' : Validated(before, behind, typed);
    }

    /// <summary>Signs of two UTF-16 units go in whole or not at all.</summary>
    static bool IsHalfAlone(ReadOnlySpan<char> before, char typed, int room) => char.IsHighSurrogate(typed)
        ? room < 2
        : char.IsLowSurrogate(typed) && (before.IsEmpty || !char.IsHighSurrogate(before[^1]));

    /// <summary>A script that fails keeps the character out, and the player can go on.</summary>
    char Validated(ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char typed)
    {
        if (ValidateInput == null)
            return EntryRules.Check(CharacterValidation, before, behind, typed);
        try
        {
            // The script gets the text without the selection and the index where the character
            // would go. What it returns is written in place of the typed one, 0 meaning nothing.
            return ValidateInput(string.Concat(before, behind), before.Length, typed);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, this);
            return '\0';
        }
    }

    void TellChanged()
    {
        // Shown first, so that listeners find the label up to date.
        ShowText();
        ValueChanged?.Invoke(editor.Text);
    }

    void MoveCaret(int position, bool extends)
    {
        editor.MoveTo(position, extends);
        ShowText();
    }

    /// <summary>What of a text set by the program goes in.</summary>
    string Fitting(string wanted)
    {
        wanted = wanted.Replace("\0", "");
        if (!MultiLine)
            wanted = wanted.Replace("\r", "").Replace("\n", "").Replace("\t", "");
        if (characterLimit <= 0 || wanted.Length <= characterLimit)
            return wanted;
        // With a limit of 3, two letters and a surrogate pair are cut to 2 units, since the third
        // would be half a pair.
        return wanted[..(char.IsHighSurrogate(wanted[characterLimit - 1]) ? characterLimit - 1 : characterLimit)];
    }

    void FollowContentType()
    {
        // For these values the kinds stay as they were set one by one.
        if (contentType is EntryContent.Custom || !Enum.IsDefined(contentType))
            return;
        // Writes the fields and not the properties, whose setters would make the content type
        // Custom again. Content types other than these two force a single line.
        if (contentType is not (EntryContent.Standard or EntryContent.Autocorrected))
            lineType = EntryLines.Single;
        (inputType, keyboardType, characterValidation) = EntryRules.KindsOf(contentType);
    }
}
