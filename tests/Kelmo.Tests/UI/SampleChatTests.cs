/*
 * Drives the chat script of the sample game through its scrolling rules. The constructor ships the
 * packed bundles, puts a small Lua panel module in front of the script, lets 30 lines come in
 * before the panel opens and then hands over the loaded view. The test adds lines in bursts
 * through talk, scrolls with the wheel and compares the last text shown, the scroll position and
 * the number of text builds.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>The chat of the sample game, while others talk.</summary>
public sealed class SampleChatTests : PanelWorld
{
    /// <summary>
    /// Open merely stores the ready callback in begin, so the script does not set up its view until
    /// the constructor calls begin with the loaded view table.
    /// </summary>
    const string Panels = """
        local panels = { OnClick = function() end, OnEnter = function() end }
        function panels.Open(name, layer, ready)
            panel, begin = open(name, layer, { viewPath = 'main/' .. name }), ready
            return function() close(panel) end
        end
        function require() return panels end
        function talk(from, to) for i = from, to do chat.Add('Ben', 'line ' .. i) end end
        """;

    public SampleChatTests()
    {
        using var folder = new TemporaryFolder();
        PackedSample.CopyTo(folder["out"]);
        foreach (var path in (string[])["manifest", "ui/view/main/chat", "ui/atlas/common", "ui/font/default"])
            Resources.Ship($"/res/{path}.ab", File.ReadAllBytes(folder[$"out/package/res/{path}.ab"]));
        Resources.Restart();
        Resources.PublishManifest();
        var script = File.ReadAllText(Path.Combine(SampleGame.SourceFolder(), "../../../game/scripts/ui/chat.lua"));
        Run($"{Panels} chat = (function() {script} end)() talk(1, 30) chat.Toggle()");
        WaitFor("chat:loaded");
        Run("begin(panel.viewTable)");
        Step(2);
    }

    UILib.ScrollRect View => Get<UILib.ScrollRect>("panel.viewTable.view");

    public override void Dispose()
    {
        Run("chat.Toggle()");
        GC.SuppressFinalize(this);
        base.Dispose();
    }

    [Fact]
    public void Who_has_scrolled_up_reads_on_until_he_comes_back()
    {
        Assert.Equal((": line 30", true), (Last(), IsAtEnd()));
        Run("""
            builds = 0
            panel.viewTable.lines:FindComponent(UI.UIRichText.BoundType()).onRenderEnd = function() builds = builds + 1 end
            talk(31, 40)
            """);
        Step(2);
        Assert.Equal((": line 40", true, 1), (Last(), IsAtEnd(), Get<int>("builds")));

        // Beside the letters.
        MoveTo(440, 200);
        Scroll(3);
        var place = View.Content!.AnchoredPosition;
        // These 160 lines must neither show nor move the content while the reader is above the
        // end.
        Run("talk(41, 200)");
        Step(5);
        Assert.Equal((": line 40", false, place), (Last(), IsAtEnd(), View.Content.AnchoredPosition));
        Scroll(-3);
        Assert.Equal((": line 200", true, 2), (Last(), IsAtEnd(), Get<int>("builds")));
    }

    string Last() => View.ComponentsBelow<UILib.Text>()[^1].Text;

    bool IsAtEnd() => Math.Abs(View.VerticalNormalizedPosition) < 0.001f;

    static void Scroll(int notches)
    {
        Runtime.Current.Input.Add(InputEvent.OfScroll(new Vector2(0, notches)));
        Step(60);
    }
}
