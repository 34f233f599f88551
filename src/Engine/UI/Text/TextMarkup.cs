using System.Globalization;

namespace Kelmo.Engine;

/// <summary>
/// Finds the tags b, i, size and color in a text and says how each character looks. A tag without its end is plain
/// text.
/// </summary>
internal sealed class TextMarkup
{
    /// <summary>A tag that is longer, or deeper within others, is plain text.</summary>
    const int LongestTag = 100, MostOpen = 100;

    readonly List<Tag> open = [];
    readonly List<Span> spans = [];
    readonly List<(int Start, int End)> tags = [];

    /// <summary>Ranges of characters that belong to tags and are not shown, in no order.</summary>
    public IReadOnlyList<(int Start, int End)> Tags => tags;

    /// <summary>Outer spans come after the inner ones that they hold.</summary>
    public IReadOnlyList<Span> Spans => spans;

    public void Read(string text)
    {
        open.Clear();
        spans.Clear();
        tags.Clear();
        for (var i = text.IndexOf('<'); i >= 0; i = text.IndexOf('<', i + 1))
        {
            var length = text.AsSpan(i + 1, Math.Min(LongestTag, text.Length - i - 1)).IndexOf('>');
            if (length < 0)
                continue;
            var end = i + 1 + length;
            var body = text.AsSpan(i + 1, length);
            if (body.StartsWith("/"))
                Close(body[1..], i, end + 1);
            else if (open.Count < MostOpen && TryRead(body, out var tag))
                open.Add(tag with { Start = i, End = end + 1 });
        }
    }

    static bool TryRead(ReadOnlySpan<char> body, out Tag tag)
    {
        tag = default;
        var equals = body.IndexOf('=');
        var value = equals < 0 ? default : body[(equals + 1)..].Trim('"');
        switch (equals < 0 ? body : body[..equals])
        {
            case "b" when equals < 0:
                tag = new Tag(TagKind.Bold);
                return true;
            case "i" when equals < 0:
                tag = new Tag(TagKind.Italic);
                return true;
            case "size" when int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out var size):
                tag = new Tag(TagKind.Size, size);
                return true;
            case "color" when ColourNames.TryRead(value, out var colour):
                tag = new Tag(TagKind.Colour, 0, colour);
                return true;
            default:
                return false;
        }
    }

    /// <summary>An end belongs to the innermost open tag, or is plain text.</summary>
    void Close(ReadOnlySpan<char> name, int start, int end)
    {
        if (open.Count == 0 || !name.SequenceEqual(NameOf(open[^1].Kind)))
            return;
        var tag = open[^1];
        open.RemoveAt(open.Count - 1);
        tags.Add((tag.Start, tag.End));
        tags.Add((start, end));
        spans.Add(new Span(tag.End, start, tag.Kind, tag.Size, tag.Colour));
    }

    static string NameOf(TagKind kind) => kind switch
    {
        TagKind.Bold => "b",
        TagKind.Italic => "i",
        TagKind.Size => "size",
        _ => "color",
    };

    internal enum TagKind : byte
    {
        Bold,
        Italic,
        Size,
        Colour,
    }

    internal readonly record struct Span(int Start, int End, TagKind Kind, int Size, Colour32 Colour);

    readonly record struct Tag(TagKind Kind, int Size = 0, Colour32 Colour = default)
    {
        public int Start { get; init; }
        public int End { get; init; }
    }
}
