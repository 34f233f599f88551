namespace Kelmo;

/// <summary>Writes one channel's lines to a file, long ones in pieces.</summary>
internal sealed class LogAgent(LogFile output)
{
    const int PieceLength = 2048;

    public LogFile Output => output;

    public void Print(string text)
    {
        var start = 0;
        while (text.Length - start > PieceLength)
        {
            // A pair of surrogates is one character: cut before it, not through it.
            var length = char.IsHighSurrogate(text[start + PieceLength - 1]) ? PieceLength - 1 : PieceLength;
            output.WriteLine(text.Substring(start, length));
            start += length;
        }

        output.WriteLine(text[start..]);
    }
}
