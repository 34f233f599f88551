using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>A part of a rich text as scripts add it. By itself it is a line break or nothing.</summary>
public class RichTextElement
{
    public RichTextElementType type { get; internal init; }

    public Colour Color { get; internal init; }

    public LuaFunctionRef? onClick { get; internal init; }
}
