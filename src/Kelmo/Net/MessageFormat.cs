namespace Kelmo;

/// <summary>
/// Walks a message format: C c H h I i L l for unsigned and signed numbers of 1, 2, 4 and 8 bytes, f and d for floating
/// point, s and digits for a text field of that many bytes, F for a file. Any other character ends the walk.
/// </summary>
internal ref struct MessageFormat(ReadOnlySpan<byte> text)
{
    readonly ReadOnlySpan<byte> text = text;

    /// <summary>How many characters have been used.</summary>
    public int Position { get; private set; }

    public char Letter { get; private set; }

    /// <summary>The width of a text field.</summary>
    public int Width { get; private set; }

    /// <summary>The walk ended at a text field without a width.</summary>
    public bool IsMalformed { get; private set; }

    public bool MoveNext()
    {
        if (Position >= text.Length || !"CcHhIiLlfdsF"u8.Contains(text[Position]))
            return false;
        Letter = (char)text[Position];
        if (Letter != 's')
        {
            Position++;
            return true;
        }

        var digits = Position + 1;
        long width = 0;
        for (; digits < text.Length && char.IsAsciiDigit((char)text[digits]); digits++)
            width = Math.Min(width * 10 + text[digits] - '0', int.MaxValue);
        IsMalformed = digits == Position + 1;
        if (IsMalformed)
            return false;
        Width = (int)width;
        Position = digits;
        return true;
    }
}
