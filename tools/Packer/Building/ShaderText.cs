using System.Text;

namespace Kelmo.Packer;

/// <summary>A shader's text with the files that it includes: a line "#include NAME" takes in a file beside
/// it.</summary>
internal static class ShaderText
{
    const string Include = "#include ";

    public static byte[] Build(string path, SourceReader sources)
    {
        var text = new StringBuilder();
        var number = 0;
        foreach (var line in sources.Lines(path))
        {
            number++;
            if (!line.StartsWith(Include, StringComparison.Ordinal))
            {
                text.Append(line).Append('\n');
                continue;
            }

            var part = $"{Path.GetDirectoryName(path)}/{line[Include.Length..].Trim()}";
            if (!sources.Has(part))
                throw new SourceException(path, number, $"there is no file {part}");
            foreach (var included in sources.Lines(part))
                text.Append(included).Append('\n');
        }

        return Encoding.UTF8.GetBytes(text.ToString());
    }
}
