/*
 * Turns measured elements into visible rows and works out the content size. ShowLines cuts the
 * span wherever the line number changes, so Break must have run before. ShowLine fills one pooled
 * row, with a single label for neighbouring characters that continue each other, whose string
 * TextOf puts together.
 */
using System.Text;
using Kelmo.Engine;

namespace Kelmo;

// The objects that show the lines.
public partial class UIRichText
{
    void ShowLines(Span<RenderElement> parts)
    {
        int height = 0, sum = 0;
        ContentWidth = 0;
        for (int start = 0, end; start < parts.Length; start = end)
        {
            var line = parts[start].Line;
            for (end = start + 1; end < parts.Length && parts[end].Line == line;)
                end++;
            var tallest = ShowLine(parts[start..end]) + lineSpace;
            height += tallest;
            sum += tallest;

            // Unless lines are aligned at the top, their numbers count as well. Panels are laid out for that.
            var above = m_vAlignType switch
            {
                RichTextVAlign.Top => sum - tallest,
                RichTextVAlign.Center => sum - tallest * 0.5f,
                _ => sum,
            };
            height = Math.Max(height, (int)Math.Abs(line + above));
        }

        ContentHeight = height;
        // The rectangle gets the width at which lines break, not ContentWidth, which is that of
        // the widest line.
        Rect.SetSize(UiAxis.Horizontal, rectWidth);
        Rect.SetSize(UiAxis.Vertical, height);
    }

    /// <returns>Its height.</returns>
    int ShowLine(ReadOnlySpan<RenderElement> line)
    {
        var row = rows.Take();
        // A line that holds only a break still gets a row, as high as lineHeight.
        int width = 0, height = lineHeight, place = 0;
        for (int i = 0, end; i < line.Length; i = end)
        {
            ref readonly var first = ref line[i];
            end = i + 1;
            if (first.Source is RichTextRun run)
            {
                var (runWidth, runHeight) = (first.Width, first.Height);
                for (; end < line.Length && line[end].Continues(line[end - 1]); end++)
                    (runWidth, runHeight) = (runWidth + line[end].Width, Math.Max(runHeight, line[end].Height));
                var label = labels.Take();
                // A reused label may come from another row, so it needs both parent and place.
                label.Join(row.Rect, place++);
                label.Show(TextOf(line[i..end]), run, runWidth, runHeight, globalRaycastTarget);
                width += runWidth;
                height = Math.Max(height, runHeight);
            }
            else if (first.Source is RichSpriteElement)
            {
                var picture = pictures.Take();
                picture.Join(row.Rect, place++);
                picture.Show(first, globalRaycastTarget);
                width += first.Width;
                height = Math.Max(height, first.Height);
                if (picture.Image.CurrentSpriteName() != null)
                    moving.Add(picture.Image);
            }
        }

        row.SetSize(width, height);
        ContentWidth = Math.Max(ContentWidth, width);
        return height;
    }

    static string TextOf(ReadOnlySpan<RenderElement> run)
    {
        // Within a line the parts of one run have no gaps, since a '\n' starts a new line. From
        // Start 3 to a last part with Start 5 and Length 1 the slice is 3..6.
        if (ReferenceEquals(run[0].Source, run[^1].Source))
        {
            var text = ((RichTextRun)run[0].Source).Text!;
            return text[run[0].Start..(run[^1].Start + run[^1].Length)];
        }

        var joined = new StringBuilder();
        foreach (ref readonly var element in run)
            joined.Append(element.Text);
        return joined.ToString();
    }
}
