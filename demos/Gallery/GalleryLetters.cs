/*
 * Builds a page of text samples: a ladder of font sizes, a grid of alignments, one long text set
 * in three ways, two effects and some broken characters. Build works down the page from top to
 * bottom and keeps nothing afterwards. Workshop.Open has to come first, because it makes the font
 * and the sprite that labels and panels take.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryLetters : Demo
{
    const string Long = "Lines break between words, and between the signs of scripts that have no spaces: "
        + "这是一段较长的文字，它会在矩形的边缘自动换行，标点不会出现在行首。";

    const string Fox = "Quick <b>brown</b> <i>fox</i> 敏捷的<color=#ffc850>棕色</color>狐狸";

    public override string Summary => "Latin and Chinese text at all sizes, styles, alignments and effects";

    public override void Build()
    {
        var page = Workshop.Page(Workshop.Open());
        var top = 16f;
        foreach (var size in (int[])[14, 16, 18, 20, 24, 30, 40])
        {
            Workshop.Label(page, $"{size} {Fox}", 30, top, 1220, size * 1.5f, size);
            // A step of 1.55 sizes leaves a small gap under a label 1.5 sizes high. Seven steps
            // end near 267, above the grid at 300.
            top += size * 1.55f;
        }

        for (var i = 0; i < 9; i++)
            Workshop.Panel(page, "Box", 30 + i % 3 * 120, 300 + i / 3 * 90, 110, 80, Workshop.Slate);
        // The index gives column, row and anchor at once: 5 goes to column 2, row 1, so to x 274
        // and y 392.
        for (var i = 0; i < 9; i++)
            Workshop.Label(page, "at its\nplace", 34 + i % 3 * 120, 302 + i / 3 * 90, 102, 76, 16)
                .Alignment = (TextAnchor)i;

        for (var i = 0; i < 3; i++)
            Workshop.Panel(page, "Box", 410 + i * 285, 300, 275, 260, Workshop.Slate);
        Workshop.Label(page, Long, 420, 305, 255, 250, 16);
        Workshop.Label(page, Long, 705, 305, 255, 250, 16).LineSpacing = 1.3f;
        var fitted = Workshop.Label(page, Long, 990, 305, 255, 250, 16);
        (fitted.BestFit, fitted.BestFitMin, fitted.BestFitMax) = (true, 8, 60);

        var shadow = Workshop.Add<Shadow>(Workshop.Label(page, "Shadow \u9634\u5f71", 30, 590, 300, 60, 40));
        (shadow.EffectDistance, shadow.EffectColour) = (new(3, -3), Workshop.Sky);
        var outline = Workshop.Add<Outline>(Workshop.Label(page, "Outline \u63cf\u8fb9", 380, 590, 300, 60, 40));
        outline.EffectColour = new Colour(0.8f, 0.2f, 0.2f);
        // A noncharacter, then each half of a surrogate pair alone, then the whole pair, U+1F600.
        Workshop.Label(page, "missing \uffff lone \ud83d half \ude00 pair \ud83d\ude00", 760, 590, 500, 60, 24);
    }
}
