using System.Text;

namespace Kelmo.Engine;

/// <summary>Prints to a terminal that may be closed while the program goes on: nobody reads the rest.</summary>
public sealed class TerminalWriter(TextWriter terminal) : TextWriter
{
    public override Encoding Encoding => terminal.Encoding;

    /// <summary>For all that the program prints from now on.</summary>
    public static void Install()
    {
        Console.SetOut(new TerminalWriter(Console.Out));
        Console.SetError(new TerminalWriter(Console.Error));
    }

    public override void Write(char value) => Write(value.ToString());

    /// <summary>In one piece: other programs print there too.</summary>
    public override void WriteLine(string? value) => Write(value + NewLine);

    public override void Write(string? value)
    {
        try
        {
            terminal.Write(value);
        }
        catch (IOException)
        {
            // It is gone.
        }
    }
}
