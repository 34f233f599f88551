/*
 * Reads markup tag by tag and turns each into a call on a rich text: a line break, a picture or a
 * piece of text with its style. The page is built once, after the last tag.
 */
using System.Globalization;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Demos;

/// <summary>Hands a page of markup to a rich text, part by part.</summary>
sealed class ChatPage(UIRichText page, Func<string, LuaFunctionRef> clickOn)
{
    public void Show(string markup)
    {
        RichTextMarkup.ReadTags(markup, Add);
        page.Build();
    }

    void Add(string name, IReadOnlyDictionary<string, string> with)
    {
        if (name == "newline")
            page.AddNewline();
        else if (name == "image")
            page.AddImage(TextPictures.Atlas, with["sprite"].Split(','), width: 36, height: 36);
        else
            AddText(with);
    }

    void AddText(IReadOnlyDictionary<string, string> with)
    {
        // The usual "," splits into two parts, so both colours can be read even without the tag. A
        // given gColor must hold a comma too.
        var gradient = with.GetValueOrDefault("gColor", ",").Split(',');
        // Bold, italic and the other switches go by whether the key is there, not by its value.
        // Only "txt" must be present, or the lookup throws.
        page.AddText(
            Colour("color"), with["txt"], (int)Number("size", 26), with.ContainsKey("b"), with.ContainsKey("i"),
            with.ContainsKey("underline"), with.ContainsKey("oColor"), with.ContainsKey("sColor"),
            with.ContainsKey("gColor"), Colour("oColor"), (int)Number("oWidth", 1), Colour("sColor"), Number("sX", 0),
            Number("sY", 0), UIColorUtil.ParseHtmlColor(gradient[0]), UIColorUtil.ParseHtmlColor(gradient[1]),
            onClick: with.TryGetValue("click", out var target) ? clickOn(target) : null);

        Colour Colour(string key) => UIColorUtil.ParseHtmlColor(with.GetValueOrDefault(key));

        // The invariant culture reads "1.5" alike on every machine; text that is no number throws.
        float Number(string key, float usual) =>
            with.TryGetValue(key, out var text) ? float.Parse(text, CultureInfo.InvariantCulture) : usual;
    }
}
