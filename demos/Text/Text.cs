/*
 * Builds a page that shows rich text, two virtual lists, text effects and picture effects, with
 * Lua functions behind the clicks and the list cells. Build sets up the bindings and runs the
 * script first, because AddChat and AddList then fetch functions from the Lua state by name. The
 * chat turns a clicked name into a Lua closure that writes to the answer label, and the lists let
 * Lua fill their cells. AddTexts and AddPictures need no Lua; each lays out samples with a running
 * counter that its local Add function advances.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Demos;

public sealed class Text : Demo
{
    /// <summary>
    /// Number of items given to each list, not of lines: with four columns they make 2,500 lines.
    /// </summary>
    const int Rows = 10_000;

    /// <summary>The functions that a game's scripts would have.</summary>
    const string Script = """
        function fill(cell, index)
            cell.Transform:Find('Number'):FindComponent('UILib.Text').Text = tostring(index)
        end
        function clickOn(name)
            return function() answer.Text = 'You clicked ' .. name end
        end
        function answerOn(label) answer = label end
        """;

    static readonly Colour Gold = new(1, 0.86f, 0.4f);
    static readonly Colour Ember = new(0.9f, 0.25f, 0.2f);

    /// <summary>
    /// One Lua state serves the whole demo, so the global answer set through answerOn is the one
    /// that the closures from clickOn read.
    /// </summary>
    readonly LuaVmState scripts = new();

    public override string Summary => "rich text, lists of 10,000 items, and all effects of texts and pictures";

    public override void Build()
    {
        _ = new Client();
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(scripts);
        // Defines the globals fill, clickOn and answerOn. It has to run before AddChat and
        // AddList, which look them up by name.
        scripts.DoString(Script);
        UIHost.AddShader(ShaderHost.ReadEmbedded(typeof(Text).Assembly, "ui_text_outline.shader"));
        TextPictures.AddFaces();
        var page = Workshop.Page(Workshop.Open());
        AddChat(page);
        AddList(page, 20, 1, 48);
        AddList(page, 330, 4, 68);
        AddTexts(page);
        AddPictures(page);
    }

    void AddChat(UiRect page)
    {
        Workshop.Panel(page, "Chat", 16, 16, 612, 356, Workshop.Slate);
        // The part is anchored at the top left, so the negative y in the next step moves it 24
        // units down.
        var place = Corner(Workshop.Part(page, "Page"), 588, 340);
        place.AnchoredPosition = new Vector2(28, -24);
        var chat = Workshop.Add<UIRichText>(place);
        (chat.defaultFont, chat.lineSpace, chat.m_vAlignType) = (Workshop.Font, 4, RichTextVAlign.Bottom);
        var answer = Workshop.Add<UILib.Text>(page, "Answer", 28, 320, 588, 40);
        (answer.Font, answer.FontSize, answer.Text) = (Workshop.Font, 26, "Click on something blue or golden.");
        // Hands the label to Lua before the chat is shown. The closures look up the global answer
        // when they run, so a click needs this call to have happened.
        scripts.GetFunction("answerOn")!.Call(answer);
        // The text is an embedded resource; if it is missing, the stream is null and the reader's
        // constructor throws. The reader is disposed when the method ends, after ReadToEnd has
        // taken the whole text.
        using var reader = new StreamReader(typeof(Text).Assembly.GetManifestResourceStream("chat.txt")!);
        new ChatPage(chat, name => scripts.DoString<LuaFunctionRef>($"return clickOn('{name}')")!)
            .Show(reader.ReadToEnd());
    }

    void AddList(UiRect page, float left, int columns, float height)
    {
        // Shares the list's width among its columns: four columns give cells 74.5 wide, one column
        // gives the full 298.
        var width = 298f / columns;
        var scroll = Workshop.Add<UILib.ScrollRect>(Workshop.Panel(page, "List", left, 388, 298, 316, Workshop.Slate));
        Workshop.Add<RectMask2D>(scroll);
        var content = Corner(Workshop.Part(scroll, "Content"), 298, 316);
        scroll.Content = content;
        var cell = Corner(Workshop.Part(page, "Cell"), width, height);
        // An inset of 3 on each side leaves a gap of 6 between the boxes of neighbouring cells.
        Workshop.Panel(cell, "Box", 3, 3, width - 6, height - 6, Workshop.Sky * 0.6f);
        // The name must stay "Number", since the Lua function fill finds this child by it.
        var number = Workshop.Add<UILib.Text>(cell, "Number", 3, 3, width - 6, height - 6);
        (number.Font, number.FontSize, number.Alignment) = (Workshop.Font, 24, TextAnchor.MiddleCentre);
        // This cell is only the pattern that the list receives as its item prefab, so it is hidden
        // from the page itself.
        cell.SceneObject.SetActive(false);

        var list = Workshop.Add<UIVirtualList>(scroll);
        (list.scrollRect, list.content, list.goItemPrefab) = (scroll, content, cell.SceneObject);
        (list.arrangement, list.maxPerLine, list.displayLine) = (UIVirtualListArrangement.Vertical, columns, 8);
        (list.cellWidth, list.cellHeight, list.autoDock) = (width, height, true);
        // Fetched by name from the state, so renaming fill in the script means renaming it here.
        // It is set before Init starts the list.
        list.onInitializeItem = scripts.GetFunction("fill");
        list.Init(Rows);
    }

    /// <summary>
    /// Puts both anchors and the pivot at the parent's top left corner. Since the anchors coincide,
    /// SizeDelta is the real size and not a difference from the parent's size.
    /// </summary>
    static UiRect Corner(UiRect rect, float width, float height)
    {
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new Vector2(0, 1), new Vector2(0, 1), new Vector2(0, 1));
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }

    static void AddTexts(UiRect page)
    {
        var place = 0;
        var gradient = Add<UILib.TextColorGradientEffect>("Gradient 渐变");
        (gradient.topColor, gradient.bottomColor) = (Gold, Ember);
        var across = Add<UILib.GraphicColorGradientEffect>("Across 横向");
        (across.startColor, across.endColor) = (Gold, Ember);
        across.type = UILib.GraphicColorGradientEffect.GradientDirection.Horizontal;
        Add<UILib.TextSpaceEffect>("Wide 间距").textSpace = 8;
        var both = Add<UILib.TextSpaceColorGradientEffect>("Both 两者");
        (both.textSpace, both.topColor, both.bottomColor) = (8, Gold, Ember);
        Add<UILib.TextBoldEffect>("Bold 粗体").Strength = 3;
        // Uses the same effect as "Wide" with no extra space, for comparison.
        Add<UILib.TextSpaceEffect>("Plain 普通").textSpace = 0;
        var shaded = Add<TextOutline>("Outline 描边");
        (shaded.OutlineColor, shaded.OutlineWidth) = (Ember, 2.5f);
        var copied = Add<UILib.Outline>("Copies 描边");
        (copied.EffectColour, copied.EffectDistance) = (Ember, new Vector2(2, 2));

        // Fills two columns row by row and returns the effect, not the label, so that the caller
        // can set it up. The fourth text has place 3, which gives column 1 and row 1: left 960,
        // top 72. Eight texts end at 234, above the pictures that begin at 260; two more would run
        // into them.
        T Add<T>(string text)
            where T : Component
        {
            var label = Workshop.Add<UILib.Text>(page, text, 650 + place % 2 * 310, 16 + place / 2 * 56, 300, 50);
            place++;
            (label.Font, label.FontSize, label.Text) = (Workshop.Font, 34, text);
            return Workshop.Add<T>(label);
        }
    }

    static void AddPictures(UiRect page)
    {
        // One sprite is shared by the pictures, so the differences between them come from the
        // components added to each image.
        var wing = TextPictures.Wing();
        var place = 0;
        Add("half 一半");
        Workshop.Add<UILib.GraphicFlipEffect>(Add("flip 翻转"));
        Workshop.Add<UILib.ImageMirror>(Add("mirror 镜像"));
        Workshop.Add<UILib.GraphicMirrorEffect>(Add("quarter 四分")).mirrorType =
            UILib.GraphicMirrorEffect.MirrorType.Quarter;
        var tint = Workshop.Add<UILib.GraphicColorGradientEffect>(Add("colour 渐变"));
        (tint.startColor, tint.endColor) = (Colour.White, Workshop.Night);
        var clipped = Add("clip 裁剪");
        // The window is a child of the picture it clips, 60 by 90 within 170 by 170, so only a
        // part of the wing remains.
        var window = Workshop.Part(clipped, "Window");
        window.SizeDelta = new Vector2(60, 90);
        Workshop.Add<UIClipper>(clipped).ClipTo(window);

        UILib.Image Add(string name)
        {
            // Three columns, filled row by row: the fifth picture has place 4, so it stands at
            // left 855, top 486. The image is 170 wide and moved by 15 to sit in the middle of its
            // label's 200.
            var (left, top) = (650 + place % 3 * 205, 260 + place / 3 * 226);
            place++;
            Workshop.Label(page, name, left, top + 176, 200, 36, 26).Alignment = TextAnchor.MiddleCentre;
            var image = Workshop.Add<UILib.Image>(page, name, left + 15, top, 170, 170);
            image.Sprite = wing;
            return image;
        }
    }
}
