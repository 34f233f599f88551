namespace Kelmo.Engine;

/// <summary>What a text of some kind may hold. 0 keeps a character out.</summary>
internal static class EntryRules
{
    const string MailSigns = "!#$%&'*+-/=?^_`{|}~";

    public static char Check(EntryValidation validation, string text, int position, char typed) => validation switch
    {
        EntryValidation.Integer => CheckNumber(text, position, typed, false),
        EntryValidation.Decimal => CheckNumber(text, position, typed, true),
        EntryValidation.Alphanumeric => char.IsAsciiLetterOrDigit(typed) ? typed : '\0',
        EntryValidation.Name => CheckName(text, position, typed),
        EntryValidation.Email => CheckMail(text, position, typed),
        _ => typed,
    };

    static char CheckNumber(string text, int position, char typed, bool hasFraction)
    {
        // Nothing goes before the sign.
        if (position == 0 && text.StartsWith('-'))
            return '\0';
        if (char.IsAsciiDigit(typed) || typed == '-' && position == 0)
            return typed;
        return hasFraction && typed == '.' && !text.Contains('.') ? typed : '\0';
    }

    /// <summary>Words start with a capital; between them stands one space or apostrophe.</summary>
    static char CheckName(string text, int position, char typed)
    {
        var before = position > 0 ? text[position - 1] : ' ';
        var behind = position < text.Length ? text[position] : 'x';
        if (char.IsLetter(typed))
            return before == ' ' ? char.ToUpperInvariant(typed) : before == '\'' ? typed : char.ToLowerInvariant(typed);
        return typed switch
        {
            '\'' when !text.Contains('\'') && char.IsLetter(before) => typed,
            ' ' when char.IsLetter(before) && behind is not (' ' or '\'') => typed,
            _ => '\0',
        };
    }

    static char CheckMail(string text, int position, char typed)
    {
        if (char.IsAsciiLetterOrDigit(typed) || MailSigns.Contains(typed))
            return typed;
        if (typed == '@')
            return text.Contains('@') ? '\0' : typed;
        var isBesideDot = position > 0 && text[position - 1] == '.' || position < text.Length && text[position] == '.';
        return typed == '.' && !isBesideDot ? typed : '\0';
    }
}
