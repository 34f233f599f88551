/*
 * Checks UIRichText from its elements to what stands on the screen. Scripts add texts and pictures
 * with say and AddImage, Build turns them into lines of children, and Shown writes those children
 * as a short string to compare. Build uses up the elements, so each build starts from nothing.
 * Further tests cover heights, underlines, clicks, changing pictures, copies, late or missing
 * atlases, and the reader of markup tags.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

/// <summary>A text of 300 units in the middle of the screen. Pictures of the test game are 16 x 16.</summary>
public sealed class RichTextTests : PanelWorld
{
    /// <summary>
    /// The arguments of say that are left out become white, size 20 and no style. The global page
    /// is the text under test and object its owner, which Dispose releases; a test that replaces
    /// one must set both.
    /// </summary>
    const string Objects = """
        object = Engine.SceneObject.New('page')
        UI.UISceneObjectUtil.SetParent(object, UI.UIRoot.Instance:GetLayerObject(3))
        UI.UIUtil.SetLayerRecursive(object, GameDefines.LayerUI3)
        page = object:AddComponent(UI.UIRichText.BoundType())
        page.rectWidth = 300
        page.onRenderEnd = function() note('built') end
        white, red, blue = Colour.New(1, 1, 1, 1), Colour.New(1, 0, 0, 1), Colour.New(0, 0, 1, 1)

        -- styles: letters of bold, italic, underline, outline, shadow, gradient
        function say(text, styles, colour, click, size, font)
            local function has(letter) return (styles or ''):find(letter) ~= nil end
            page:AddText(colour or white, text, size or 20, has 'b', has 'i', has 'u', has 'o', has 's', has 'g',
                red, 1, blue, 2, -2, red, blue, font, click)
        end
        """;

    public RichTextTests()
    {
        Install();
        Run(Objects);
    }

    /// <summary>
    /// Read anew each time, because a test may give the script another page.
    /// </summary>
    UIRichText Page => Get<UIRichText>("page");

    /// <summary>
    /// Runs its script before the base class ends the Lua state. The switch for loading sprites
    /// later is static, so it would otherwise reach the next test.
    /// </summary>
    public override void Dispose()
    {
        Run("if object then UI.UISceneObjectUtil.Release(object) end UI.UIRichText.USE_ASYNC_LOAD_SPRITE = false");
        GC.SuppressFinalize(this);
        base.Dispose();
    }

    [Fact]
    public void Neighbours_of_one_style_are_one_text_and_nothing_of_the_last_build_is_left()
    {
        // The first two texts share a style and become one. The numbers are the UTF-8 bytes of the
        // two Chinese signs. Shown writes effects in the order of their components, so 'bogs'
        // comes back as 'gbos'.
        Run("""
            say('Hello ') say('world ') say('red', 'bogs', red) page:AddImage('shapes', { 'red' })
            page:AddNewline() say('\228\184\173\230\150\135', 'iu') page:Build()
            """);
        Assert.Equal("[Hello world ][red:gbos]* / [中文:iu]", Shown());
        Run("say('plain') page:AddImage('shapes', { 'green' }, nil, 40) page:Build(true)");
        Assert.Equal("[plain]*", Shown());
        // Just the width was given, so the height stays that of the picture, 16.
        Assert.Equal(new Vector2(40, 16), Page.FindComponentBelow<UILib.Image>()!.UiRect.Rect.Size);
        // Nothing was added since the last build, so the page becomes empty and its size 0, and
        // yet onRenderEnd is called a third time.
        Run("page:Build()");
        Assert.Equal(("", 0, 0), (Shown(), Page.ContentHeight, Page.ContentWidth));
        Assert.Equal("built built built", Taken());
        // Each \n ends a line, also inside a text, while \r stays in it. Two in a row give an
        // empty line, and the one at the end leaves an empty last line. The texts around the call
        // boundary still become one.
        Run("say('Dear all,\\r\\n\\nthe inn ') say('is open.\\n') page:Build()");
        Assert.Equal("[Dear all,\r] /  / [the inn is open.] / ", Shown());

        // A copy of it shows the same, until it is built itself.
        Run("say('again') page:AddNewline() say('and again') page:Build()");
        var copy = ((SceneObject)EngineObject.Copy(Page.SceneObject)).FindComponent<UIRichText>()!;
        Assert.Equal("[again] / [and again]", Shown(copy));
        Assert.Equal((Page.ContentWidth, Page.ContentHeight), (copy.ContentWidth, copy.ContentHeight));
        // The children were copied but no elements wait in the copy, so its first build clears it.
        copy.Build();
        Assert.Equal("", Shown(copy));
        // Dispose releases the global object, not this copy.
        EngineObject.Destroy(copy.SceneObject);
    }

    [Fact]
    public void A_text_without_end_is_shown_as_far_as_anybody_reads()
    {
        // Each build gets a million letters. The page cuts them to some ten thousand, and says so
        // once for both builds.
        for (var i = 0; i < 2; i++)
            Run("say(('word '):rep(200000)) page:AddNewline() say('more') page:Build()");
        var shown = Page.ComponentsBelow<UILib.Text>().Sum(static label => label.Text.Length);
        Assert.InRange(shown, 10_000, 30_000);
        Assert.Single(EngineEar.Lines, static line => line.Text.Contains("rich text page shows no more than"));
    }

    /// <summary>
    /// Two pictures of 40 fit into 100, so five make three lines, 80 wide. Their pictures add up to
    /// 3 x 30 = 90, and the heights expected here are 6 and 9 more, depending on the alignment.
    /// </summary>
    [Theory]
    [InlineData(0, 96)]
    [InlineData(2, 99)]
    public void The_height_is_the_one_that_panels_count_on(int alignment, int height)
    {
        Page.m_vAlignType = (RichTextVAlign)alignment;
        Run("""
            page.rectWidth = 100
            for i = 1, 5 do page:AddImage('shapes', { 'red' }, nil, 40, 30) end
            page:Build()
            """);
        Assert.Equal((height, 80), (Page.ContentHeight, Page.ContentWidth));
    }

    [Fact]
    public void Lines_lie_below_each_other_with_the_room_that_they_need()
    {
        // The tops follow from 30 + 4 = 34, 34 + 34 = 68 for the empty line, and 68 + 60 + 4 = 132
        // for the line that its picture makes higher. The last line adds 30 + 4, so the space
        // below it counts too: 166.
        Run("""
            page.lineHeight, page.lineSpace = 30, 4
            say('one') page:AddNewline() page:AddNewline() say('three') page:AddImage('shapes', { 'red' }, nil, 40, 60)
            page:AddNewline() say('four') page:Build()
            """);
        Step();
        // Y grows upwards, so the sign is turned to get the distance from the top of the page.
        var tops = Enumerable.Range(0, 4).Select(i => (UiRect)Page.Transform.GetChild(i))
            .Select(static line => -line.LocalPosition.Y - line.Rect.MaxY);
        Assert.Equal([0f, 34, 68, 132], tops);
        Assert.Equal(166, Page.ContentHeight);
    }

    [Fact]
    public void A_line_under_a_word_is_a_pixel_high_also_when_the_window_becomes_small()
    {
        Run("say('text', 'u') page:Build()");
        // The layout is 1280 units wide. At 320 pixels one pixel is 4 units, so the line must be 4
        // high to be seen. At 2560 a pixel would be half a unit, but the line stays at 1.
        foreach (var (width, units) in new[] { (1280, 1), (320, 4), (2560, 1) })
        {
            Runtime.Current.Rendering.ScreenSize = (width, width * 9 / 16);
            Step(2);
            var corners = Page.FindComponentBelow<RichTextUnderline>()!.CanvasRenderer.Mesh.Vertices;
            // The first two corners of the mesh share a side, so their difference in height is the
            // thickness.
            Assert.Equal(units, corners[1].Position.Y - corners[0].Position.Y, 0.01f);
        }
    }

    [Fact]
    public void Words_answer_clicks_and_the_rest_passes_them_on()
    {
        Run("""
            page.globalRaycastTarget = true
            page.onClick = function(name) note(name) end
            say('first', '', white, function() note('first') end, 60) say('second', '', white, nil, 60) page:Build()
            """);
        Step();
        // The first word has its own function, which answers instead of the page. The second click
        // meets no such word, so page.onClick gets it.
        Click(670, 330);
        Click(890, 330);
        Assert.Equal("built first page", Taken());
        Run("say('plain', '', white, nil, 60) page:Build()");
        Step();
        // The same point as before: the function of the old first word must be gone with the old
        // build.
        Click(670, 330);
        Assert.Equal("built page", Taken());
    }

    [Fact]
    public void Pictures_take_turns()
    {
        Run("page.frameInterval = 0.02 page:AddImage('shapes', { 'red', 'green' }) page:Build()");
        var image = Page.FindComponentBelow<UILib.Image>()!;
        Assert.Equal("red", image.Sprite!.Name);
        var names = new HashSet<string>();
        // The pictures change by real time, not by frames: 20 sleeps of 5 ms are at least 100 ms,
        // or five intervals of 20 ms, enough to see both.
        for (var i = 0; i < 20; i++)
        {
            Thread.Sleep(5);
            Step();
            names.Add(image.Sprite!.Name);
        }

        Assert.Equal(["green", "red"], names.Order());
    }

    [Fact]
    public void A_copy_keeps_its_pictures_when_the_text_that_it_was_made_of_ends()
    {
        Run("font = page.defaultFont page:AddImage('shapes', { 'red' }) page:Build()");
        Assert.Same(Manager.FindDefaultFont(), Get<Font>("font"));
        // The copy takes the place of object, so that Dispose releases it.
        Run("copy = Engine.EngineObject.Copy(object) UI.UISceneObjectUtil.Release(object) object = copy");
        Step();
        // Far enough ahead to drop an atlas that nobody holds. The sprite survives only if the
        // copy has a hold of its own, as the original has given up its share.
        Manager.Expire(GameClock.RealTime + 1000);
        var image = Get<SceneObject>("copy").FindComponentBelow<UILib.Image>()!;
        Assert.True(image.Sprite != null && image.Sprite.Texture != null);
    }

    [Fact]
    public void A_text_waits_for_its_pictures_unless_it_is_gone_or_says_something_else()
    {
        // The text 'b' is added after Build, so it belongs to the next one and must not appear
        // when the pictures come.
        Run("""
            UI.UIRichText.USE_ASYNC_LOAD_SPRITE, UI.UIRichText.DEFAULT_IMAGE_ATLAS = true, 'nowhere'
            say('a') page:AddImage('shapes', { 'red' }) page:AddImage('shapes', { 'none' })
            page:AddImage('gone', { 'red' }) page:Build() say('b')
            """);
        Assert.Equal(("[a]***", 0), (Shown(), PictureWidth()));
        Assert.Equal("built", Taken());

        // No game needs an atlas for stand-ins.
        Assert.Same(UILib.Image.WhiteSprite, Page.FindComponentBelow<UILib.Image>()!.Sprite);
        // The arrival of the pictures lays the page out again and calls onRenderEnd a second time.
        Assert.Equal("built", WaitFor("built"));

        // Nobody can be told any more that one is missing, and the rest stays.
        Assert.Equal(("[a]***", 16), (Shown(), PictureWidth()));
        Run("page:Build()");
        Assert.Equal("[b]", Shown());

        // Two requests for one atlas are left behind: the first page is released while it waits,
        // and the second is built anew with another text.
        Run("""
            page:AddImage('icons', { 'coin' }) page:Build() UI.UISceneObjectUtil.Release(object)
            object = Engine.SceneObject.New('other')
            page = object:AddComponent(UI.UIRichText.BoundType())
            page:AddImage('icons', { 'coin' }) page:Build() say('new') page:Build()
            """);
        Assert.Equal("[new]", Shown());
        // FindSprite gives the coin once the atlas is in memory. Only then can a late answer do
        // harm, so the page is looked at again afterwards.
        Resources.RunUntil(static () => Step() && Manager.FindSprite("icons", "coin") != null);
        Assert.Equal("[new]", Shown());

        int PictureWidth() => (int)Page.FindComponentBelow<UILib.Image>()!.UiRect.Rect.Width;
    }

    [Fact]
    public void An_atlas_that_is_missing_is_looked_for_once()
    {
        // The pictures have a size, so a missing atlas does not make Build fail. Five builds ask
        // for it, and one line in the log shows that the later ones did not search again.
        Run("for i = 1, 5 do page:AddImage('void', { 'red' }, nil, 5, 5) page:Build() end");
        Assert.Single(EngineEar.Lines, static line => line.Text.Contains("no bundle ui/atlas/void"));
    }

    [Fact]
    public void Markup_may_end_anywhere()
    {
        // Holds the odd cases together: a line break between names, spaces inside quotes, a name
        // without a value, an escaped quote, a tag without a name, a second = and a name given
        // twice.
        const string markup = "a<text\ntxt=\"one two\" size=20  b c=\\\"x/>b</><image\nsprite=a=b size=1 size=2/>";
        var all = Tags(markup);
        // The name without a value is dropped, sprite ends at its second =, and of the two sizes
        // the last one counts.
        Assert.Equal(["text txt:one two size:20 c:\\\"x", "", "image sprite:a size:2"], all);
        // Cut at each possible place, the markup must give exactly the tags that were complete by
        // then, and no half one.
        for (var length = 0; length < markup.Length; length++)
            Assert.Equal(all[..Tags(markup[..length]).Count], Tags(markup[..length]));

        static List<string> Tags(string text)
        {
            var tags = new List<string>();
            RichTextMarkup.ReadTags(
                text,
                (name, with) => tags.Add(name + string.Concat(with.Select(pair => $" {pair.Key}:{pair.Value}"))));
            return tags;
        }
    }

    [Fact]
    public void What_cannot_be_shown_is_an_error_and_hides_the_old_text()
    {
        // An empty text value, a picture without sprites, a sprite that the atlas lacks, and an
        // atlas that does not exist. The last two fail because no size is given.
        string[] parts =
        [
            "say(nil)", "page:AddImage('shapes', {})", "page:AddImage('shapes', { 'none' })",
            "page:AddImage('nowhere', { 'red' })",
        ];
        foreach (var part in parts)
        {
            // Adding the part stands outside pcall, so it must not fail itself; the error has to
            // come from Build.
            Run($"say('old') page:Build() {part} ok = pcall(function() page:Build() end)");
            Assert.Equal((false, ""), (Get<bool>("ok"), Shown()));
            // Takes away what the failed build may have left waiting, which would spoil the next
            // round.
            Run("page:ClearElements()");
        }

        // With a size the missing pictures keep their room as stars, and an unknown font does not
        // stop the text either.
        Run("""
            say('new', '', white, nil, 20, 'nofont')
            page:AddImage('shapes', { 'none' }, nil, 5, 5)
            page:AddImage('nowhere', { 'red' }, nil, 5, 5)
            page:Build()
            """);
        Assert.Equal("[new]**", Shown());
    }

    string Shown() => Shown(Page);

    /// <summary>Texts with the letters of their styles, pictures as stars.</summary>
    static string Shown(UIRichText page)
    {
        // Children of the page are lines, and children of a line are its parts. Inactive ones are
        // skipped, so what a build keeps hidden does not count as shown.
        var lines = Children(page.Transform).Select(line => string.Concat(Children(line).Select(Describe)));
        return string.Join(" / ", lines);

        static IEnumerable<Transform> Children(Transform parent) => Enumerable.Range(0, parent.ChildCount)
            .Select(parent.GetChild).Where(static child => child.SceneObject.OwnActive);

        static string Describe(Transform part)
        {
            if (part.FindComponent<UILib.Text>() is not { } text)
                return "*";
            // The arms are tried in order, and an effect other than bold, outline and shadow
            // counts as a gradient.
            var styles = string.Concat(part.Components<UiMeshEffect>().Where(static effect => effect.Enabled)
                .Select(static effect => effect switch
                {
                    UILib.TextBoldEffect => "b",
                    UILib.Outline => "o",
                    UILib.Shadow => "s",
                    _ => "g",
                }));
            styles += text.FontStyle == FontStyle.Italic ? "i" : "";
            // An active child below a text is taken for its underline.
            styles += Children(part).Any() ? "u" : "";
            return styles == "" ? $"[{text.Text}]" : $"[{text.Text}:{styles}]";
        }
    }
}
