namespace Kelmo.Engine;

public enum EntryContent
{
    Standard = 0,
    Autocorrected = 1,
    Integer = 2,
    Decimal = 3,
    Alphanumeric = 4,
    Name = 5,
    Email = 6,
    Password = 7,
    Pin = 8,
    Custom = 9,
}

public enum EntryLines
{
    Single = 0,
    SeveralReturnSubmits = 1,
    SeveralReturnBreaks = 2,
}

public enum EntryInput
{
    Standard = 0,
    Autocorrect = 1,
    Password = 2,
}

public enum EntryValidation
{
    None = 0,
    Integer = 1,
    Decimal = 2,
    Alphanumeric = 3,
    Name = 4,
    Email = 5,
}

/// <summary>Of a keyboard on the screen; only stored on a desktop.</summary>
public enum EntryKeyboard
{
    Standard = 0,
    Ascii = 1,
    NumbersAndPunctuation = 2,
    Url = 3,
    NumberPad = 4,
    PhonePad = 5,
    NamePhonePad = 6,
    Email = 7,
}

/// <summary>Gives the character that goes in instead of a typed one; 0 lets nothing in.</summary>
public delegate char ValidateInput(string text, int position, char typed);
