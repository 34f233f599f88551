/*
 * Decides for each typed character whether it goes into a text, and in what form. Check picks the
 * rule by validation and looks at the text on both sides of the caret, so a character put into the
 * middle is judged like one at the end. KindsOf translates a kind of content into input, keyboard
 * and validation.
 */
namespace Kelmo.Engine;

/// <summary>What a text of some kind may hold. 0 keeps a character out.</summary>
internal static class EntryRules
{
    const string MailSigns = "!#$%&'*+-/=?^_`{|}~";

    /// <param name="before">The text up to where the character goes in.</param>
    public static char Check(
        EntryValidation validation, ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char typed) => validation switch
    {
        EntryValidation.Integer => CheckNumber(before, behind, typed, false),
        EntryValidation.Decimal => CheckNumber(before, behind, typed, true),
        EntryValidation.Alphanumeric => char.IsAsciiLetterOrDigit(typed) ? typed : '\0',
        EntryValidation.Name => CheckName(before, behind, typed),
        EntryValidation.Email => CheckMail(before, behind, typed),
        _ => typed,
    };

    /// <summary>
    /// Standard and Custom fall to the default, whose zero values mean standard input, standard
    /// keyboard and no validation.
    /// </summary>
    public static (EntryInput Input, EntryKeyboard Keyboard, EntryValidation Validation) KindsOf(EntryContent content) =>
        content switch
        {
            EntryContent.Autocorrected => (EntryInput.Autocorrect, EntryKeyboard.Standard, EntryValidation.None),
            EntryContent.Integer => (EntryInput.Standard, EntryKeyboard.NumberPad, EntryValidation.Integer),
            EntryContent.Decimal => (EntryInput.Standard, EntryKeyboard.NumbersAndPunctuation, EntryValidation.Decimal),
            EntryContent.Alphanumeric => (EntryInput.Standard, EntryKeyboard.Ascii, EntryValidation.Alphanumeric),
            EntryContent.Name => (EntryInput.Standard, EntryKeyboard.NamePhonePad, EntryValidation.Name),
            EntryContent.Email => (EntryInput.Standard, EntryKeyboard.Email, EntryValidation.Email),
            EntryContent.Password => (EntryInput.Password, EntryKeyboard.Standard, EntryValidation.None),
            EntryContent.Pin => (EntryInput.Password, EntryKeyboard.NumberPad, EntryValidation.Integer),
            _ => default,
        };

    static char CheckNumber(ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char typed, bool hasFraction)
    {
        // Nothing goes before the sign.
        if (before.IsEmpty && behind is ['-', ..])
            return '\0';
        // A minus is accepted at the very start alone: before "12" it gives "-12", after the 1 it
        // is refused.
        if (char.IsAsciiDigit(typed) || typed == '-' && before.IsEmpty)
            return typed;
        // One point in the whole text, on whichever side of the caret it stands.
        return hasFraction && typed == '.' && !Has(before, behind, '.') ? typed : '\0';
    }

    /// <summary>Words start with a capital; between them stands one space or apostrophe.</summary>
    static char CheckName(ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char typed)
    {
        // The start of the text counts as following a space, so the first letter becomes a
        // capital. The end counts as standing before a letter, so a space may be typed there.
        var last = before is [.., var left] ? left : ' ';
        var next = behind is [var right, ..] ? right : 'x';
        // "aNNA" becomes "Anna". After an apostrophe the case stays as typed, which allows both
        // "O'Brien" and "D'or".
        if (char.IsLetter(typed))
            return last == ' ' ? char.ToUpperInvariant(typed) : last == '\'' ? typed : char.ToLowerInvariant(typed);
        return typed switch
        {
            '\'' when !Has(before, behind, '\'') && char.IsLetter(last) => typed,
            ' ' when char.IsLetter(last) && next is not (' ' or '\'') => typed,
            _ => '\0',
        };
    }

    static char CheckMail(ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char typed)
    {
        if (char.IsAsciiLetterOrDigit(typed) || MailSigns.Contains(typed))
            return typed;
        if (typed == '@')
            return Has(before, behind, '@') ? '\0' : typed;
        // A point may not touch another one: after "a." or before ".b" it is refused.
        return typed == '.' && before is not [.., '.'] && behind is not ['.', ..] ? typed : '\0';
    }

    static bool Has(ReadOnlySpan<char> before, ReadOnlySpan<char> behind, char sign) =>
        before.Contains(sign) || behind.Contains(sign);
}
