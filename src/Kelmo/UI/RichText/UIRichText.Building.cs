/*
 * Show prepares the object and calls Fill, which turns the first elements into one RenderElement
 * for each character, picture or break, lets RichTextLines.Break number their lines and hands them
 * to ShowLines. Rows, labels and pictures come from pools, between Begin and End, so their objects
 * serve again in later builds. When pictures arrive late, CountPicture calls Show again for the
 * same elements, which is why Show keeps them while any is missing.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Kelmo.Engine;

namespace Kelmo;

// How a text is built: its parts are measured, broken into lines, and shown.
public partial class UIRichText
{
    /// <summary>Letters and pictures. The rest of a longer text is not shown: each line has objects of its own.</summary>
    const int MostShown = 20_000;

    static readonly RichTextElement lineBreak = new() { type = RichTextElementType.Newline };

    readonly RichTextPool<RichTextRow> rows;
    readonly RichTextPool<RichTextLabel> labels = new(static () => new RichTextLabel());
    readonly RichTextPool<RichTextPicture> pictures = new(static () => new RichTextPicture());

    /// <summary>A copy of a text shows what that one has shown, until it is built itself.</summary>
    readonly List<SceneObject> copiedLines = [];

    bool isPrepared;
    /// <summary>
    /// While set, CountPicture starts no build; Show looks at missingPictures itself after Fill.
    /// </summary>
    bool isBuilding;
    bool wasTooLong;

    public UIRichText() => rows = new(() => new RichTextRow(Rect, Alignment));

    UiRect Rect => (UiRect)Transform;

    TextAnchor Alignment => AlignmentToAnchor((int)m_hAlignType, (int)m_vAlignType);

    void Prepare()
    {
        if (!isPrepared)
            MakeParts();
        // Taken only while it is 0: once set, a later change of the rectangle does not move the
        // breaks.
        if (rectWidth == 0)
            rectWidth = Rect.Rect.Width;
    }

    void MakeParts()
    {
        isPrepared = true;
        SceneObject.FindOrAdd<UiRect>();
        SceneObject.FindOrAdd<UILib.VerticalLayoutGroup>();
        for (var i = 0; i < Rect.ChildCount; i++)
            if (Rect.GetChild(i) is UiRect { Name: RichTextRow.Name } line)
                copiedLines.Add(line.SceneObject);
        KeepPictures(copiedLines);
        // Called to fill defaultFont; the result is not needed.
        FindFont(null);
        // Max throws on an empty sequence, so WidthOfCopy needs at least one active line.
        if (copiedLines.Exists(static line => line.OwnActive))
            (ContentWidth, ContentHeight) = (WidthOfCopy(), (int)Rect.Rect.Height);
    }

    int WidthOfCopy() => copiedLines.Where(static line => line.OwnActive)
        .Max(static line => (int)Enumerable.Range(0, line.Transform.ChildCount).Select(line.Transform.GetChild)
            .OfType<UiRect>().Where(static part => part.SceneObject.OwnActive).Sum(static part => part.Rect.Width));

    void AlignRows()
    {
        // Hidden rows are aligned as well, since a row reads the alignment by itself only when it
        // is made.
        foreach (var row in rows.Entries)
            if (row.SceneObject != null)
                row.Align(Alignment);
    }

    /// <summary>Builds the first elements, which are then done with unless pictures are missing.</summary>
    void Show(int count)
    {
        Prepare();
        // Must precede Fill: requests remember the raised buildNumber, and answers to older builds
        // are no longer counted.
        ForgetBuild();
        Rect.Pivot = alignType switch
        {
            RichTextAlignType.LeftTop => new Vector2(0, 1),
            RichTextAlignType.CenterTop => new Vector2(0.5f, 1),
            RichTextAlignType.RightTop => new Vector2(1, 1),
            RichTextAlignType.Center => new Vector2(0.5f, 0.5f),
            _ => Rect.Pivot,
        };
        Fill(count);

        // Some may have come while others were asked for.
        if (showsStandIns && missingPictures == 0)
            Fill(count);
        // CountPicture shows the same elements again, so they stay. With 3 built and 2 added
        // since, it shows the first 3 again; a Build before that removes those 3 and shows the
        // other 2.
        if (missingPictures > 0)
            builtCount = count;
        else
            elements.RemoveRange(0, count);
        onRenderEnd.Run();
    }

    /// <summary>What is not part of the new text is gone, also when an element cannot be shown.</summary>
    void Fill(int count)
    {
        foreach (var line in copiedLines)
            DestroyNow(line);
        copiedLines.Clear();
        rows.Begin();
        labels.Begin();
        pictures.Begin();
        // May also hold images of the copied lines that were just destroyed.
        moving.Clear();
        isBuilding = true;
        showsStandIns = false;
        var parts = UIListPool<RenderElement>.Get();
        try
        {
            foreach (var element in CollectionsMarshal.AsSpan(elements)[..count])
            {
                if (parts.Count < MostShown)
                    Measure(element, parts);
            }

            if (parts.Count == MostShown && !wasTooLong)
            {
                wasTooLong = true;
                ClientLog.TellAuthor(
                    "The rich text {0} shows no more than {1} letters: a UIVirtualList has room for long ones.", Name, MostShown);
            }

            // The span is the list's own storage: Break writes line numbers into it, so nothing
            // may be added to the list from here on.
            var all = CollectionsMarshal.AsSpan(parts);
            RichTextLines.Break(all, rectWidth);
            ShowLines(all);
        }
        finally
        {
            isBuilding = false;
            UIListPool<RenderElement>.Release(parts);
            rows.End();
            labels.End();
            pictures.End();
        }
    }

    void Measure(RichTextElement element, List<RenderElement> into)
    {
        switch (element)
        {
            case RichTextRun run:
                Measure(run, into);
                break;
            case RichSpriteElement picture:
                into.Add(Measure(picture));
                break;
            default:
                into.Add(new RenderElement { Source = element });
                break;
        }
    }

    void Measure(RichTextRun run, List<RenderElement> into)
    {
        var text = run.Text ?? throw new InvalidOperationException("A part of the rich text has no text");
        // The measured size and the equality of styles both depend on the font, so it is set
        // before either is asked for.
        run.Style = run.Style with { Font = FindFont(run.FontName) };
        var sizes = ClientParts.Of<CharacterSizes>();
        for (int i = 0, length; i < text.Length && into.Count < MostShown; i += length)
        {
            // A surrogate pair stays one element: 'a' and then a pair give Start 0, Length 1 and
            // Start 1, Length 2.
            length = i + 1 < text.Length && char.IsSurrogatePair(text[i], text[i + 1]) ? 2 : 1;
            if (text[i] == '\n')
            {
                into.Add(new RenderElement { Source = lineBreak });
                continue;
            }

            var (width, height) = sizes.Of(run.Style, text.AsSpan(i, length));
            into.Add(new RenderElement { Source = run, Start = i, Length = length, Width = width, Height = height });
        }
    }

    Font? FindFont(string? name)
    {
        var manager = UIResManager.Current;
        if (name != null && manager.GetFont(name) is { } font)
            return font;
        // A font already set in defaultFont comes before the manager's own.
        if (defaultFont == null)
            defaultFont = manager.FindDefaultFont();
        return defaultFont;
    }
}
