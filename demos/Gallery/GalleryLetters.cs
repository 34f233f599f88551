using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class GalleryLetters : Demo
{
    const string Long = "Lines break between words, and between the signs of scripts that have no spaces: "
        + "\u8fd9\u662f\u4e00\u6bb5\u8f83\u957f\u7684\u6587\u5b57\uff0c\u5b83\u4f1a\u5728\u77e9\u5f62\u7684\u8fb9\u7f18\u81ea\u52a8\u6362\u884c\uff0c\u6807\u70b9\u4e0d\u4f1a\u51fa\u73b0\u5728\u884c\u9996\u3002";

    public override string Summary => "Latin and Chinese text at all sizes, styles, alignments and effects";

    public override void Build()
    {
        var page = Workshop.Page(Workshop.Open());
        var top = 16f;
        foreach (var size in (int[])[14, 16, 18, 20, 24, 30, 40])
        {
            Workshop.Label(page, $"{size} Quick <b>brown</b> <i>fox</i> \u654f\u6377\u7684<color=#ffc850>\u68d5\u8272</color>\u72d0\u72f8", 30, top, 1220, size * 1.5f, size);
            top += size * 1.55f;
        }

        for (var i = 0; i < 9; i++)
            Workshop.Panel(page, "Box", 30 + i % 3 * 120, 300 + i / 3 * 90, 110, 80, Workshop.Slate);
        for (var i = 0; i < 9; i++)
            Workshop.Label(page, "at its\nplace", 34 + i % 3 * 120, 302 + i / 3 * 90, 102, 76, 16).Alignment = (TextAnchor)i;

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
        Workshop.Label(page, "missing \uffff lone \ud83d half \ude00 pair \ud83d\ude00", 760, 590, 500, 60, 24);
    }
}
