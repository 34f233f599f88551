/*
 * Gathers generated code in one buffer; each Open needs its Close, since the two move the depth by
 * which Line indents, four spaces a step.
 */
using System.Text;

namespace Kelmo.Generators;

/// <summary>Lines of code with braces that indent.</summary>
sealed class CodeWriter
{
    readonly StringBuilder text = new();
    int depth;

    public void Line(string line) => text.Append(' ', depth * 4).Append(line).Append('\n');

    public void Open(string header)
    {
        Line(header);
        Line("{");
        depth++;
    }

    public void Close(string end = "}")
    {
        depth--;
        Line(end);
    }

    public override string ToString() => text.ToString();
}
