/*
 * Keeps a text with the two ends of its selection and does the edits on it, knowing nothing of
 * keys, limits or display. Positions set from outside go through Whole, which holds them inside
 * the text and off the middle of a surrogate pair. Insert is the core of editing: it replaces the
 * selection, and Delete is an insertion of nothing.
 */
namespace Kelmo.Engine;

/// <summary>A text with a caret and a selection. Positions count UTF-16 units, but never part a pair.</summary>
internal sealed class TextEditor
{
    int anchor;
    int focus;

    public string Text { get; private set; } = "";

    /// <summary>The fixed end of the selection.</summary>
    public int Anchor
    {
        get => anchor;
        set => anchor = Whole(value);
    }

    /// <summary>The moving end, where the caret is.</summary>
    public int Focus
    {
        get => focus;
        set => focus = Whole(value);
    }

    public int Start => Math.Min(anchor, focus);

    public int End => Math.Max(anchor, focus);

    public bool HasSelection => anchor != focus;

    public string Selection => Text[Start..End];

    public void Replace(string text)
    {
        Text = text;
        // Assigned to themselves to run through Whole again, as the new text may be shorter or
        // have a pair at that place.
        Anchor = anchor;
        Focus = focus;
    }

    public void Insert(string inserted)
    {
        var start = Start;
        Text = WithInserted(inserted);
        anchor = focus = start + inserted.Length;
    }

    /// <summary>What the text would be.</summary>
    public string WithInserted(string inserted) => string.Concat(Text.AsSpan(0, Start), inserted, Text.AsSpan(End));

    /// <summary>Removes the selection, else what lies between the caret and a position.</summary>
    public void Delete(int to)
    {
        // Moving the focus alone makes a selection of what is to go. In "abcd" with the caret at
        // 3, Delete(2) leaves "abd" and the caret at 2.
        if (!HasSelection)
            Focus = to;
        Insert("");
    }

    public void MoveTo(int position, bool extends)
    {
        Focus = position;
        // Copies the focus and not the position, which Whole may have changed.
        if (!extends)
            anchor = focus;
    }

    public void SelectAll() => (anchor, focus) = (0, Text.Length);

    public int Before(int position)
    {
        if (position <= 0)
            return 0;
        return TextGenerator.IsSecondHalf(Text, position - 1) ? position - 2 : position - 1;
    }

    public int Behind(int position)
    {
        if (position >= Text.Length)
            return Text.Length;
        return TextGenerator.IsSecondHalf(Text, position + 1) ? position + 2 : position + 1;
    }

    public int WordBefore(int position)
    {
        // Skips gaps, then the word: in "one two" 7 leads to 4, and 4 to 0.
        while (position > 0 && !IsWord(position - 1))
            position--;
        while (position > 0 && IsWord(position - 1))
            position--;
        return position;
    }

    public int WordBehind(int position)
    {
        // Skips the word, then the gap: in "one two" 0 leads to 4, the start of the next word.
        while (position < Text.Length && IsWord(position))
            position++;
        while (position < Text.Length && !IsWord(position))
            position++;
        return position;
    }

    int Whole(int position)
    {
        position = Math.Clamp(position, 0, Text.Length);
        // Inside a pair the position moves on behind it.
        return TextGenerator.IsSecondHalf(Text, position) ? position + 1 : position;
    }

    /// <summary>
    /// Both halves of a pair count as word characters, so a word step cannot stop between them.
    /// </summary>
    bool IsWord(int index) => char.IsLetterOrDigit(Text[index]) || char.IsSurrogate(Text[index]);
}
