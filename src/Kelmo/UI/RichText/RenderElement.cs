using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>What a line holds: a character, a picture or a line break, with its size in units.</summary>
struct RenderElement
{
    public required RichTextElement Source;

    /// <summary>The character's place in the text of its source. Emojis, for one, are two units long.</summary>
    public int Start;

    public int Length;
    public int Width;
    public int Height;

    /// <summary>Counts from 1.</summary>
    public int Line;

    public Sprite? Sprite;

    public readonly ReadOnlySpan<char> Text =>
        Source is RichTextRun run ? run.Text.AsSpan(Start, Length) : default;

    /// <summary>Whether both can be parts of one text.</summary>
    public readonly bool Continues(in RenderElement before) =>
        ReferenceEquals(Source, before.Source) && Source is RichTextRun
        || Source is RichTextRun run && before.Source is RichTextRun other && run.Style == other.Style
        && LuaReference.Same(run.onClick, other.onClick);
}
