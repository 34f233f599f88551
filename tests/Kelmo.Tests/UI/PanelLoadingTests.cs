/*
 * Checks how panels get their sprites, pictures, fonts and templates, and that nothing remains
 * once they are closed. Lua scripts open and close the panels and note events such as shop:loaded,
 * which WaitFor and Taken hand to the test. Arguments of Install name what the package lacks and
 * the server must deliver; HoldAnswers keeps the server silent until the test calls Set. Step runs
 * frames, and Manager.Expire with a time in the future drops cached assets that nobody uses, so
 * that tests need not wait.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class PanelLoadingTests : PanelWorld
{
    /// <summary>
    /// Gives one digit each for the sprites one and two and the photo: "110" means that only the
    /// photo is still missing.
    /// </summary>
    const string Pictures = "function pictures(panel) "
        + "local view = panel.viewTable "
        + "return (view.one.Sprite and 1 or 0) .. (view.two.Sprite and 1 or 0) .. (view.photo.Texture and 1 or 0) end";

    [Fact]
    public void A_panel_is_loaded_when_all_its_pictures_and_fonts_are_there()
    {
        Install();
        Run(Pictures + " panel = open('shop', 4)");
        // The order matters: an ordinary panel reports its resources first and only then that it
        // is loaded.
        Assert.Equal("shop:resources shop:loaded", WaitFor("shop:loaded"));
        Assert.Equal("111", Get<string>("pictures(panel)"));
        Assert.Equal("digits", Get<UILib.Text>("panel.viewTable.price").Font!.Name);
        // Two sprites, one picture and one font make four loads, all of them finished.
        Assert.Equal("4 4", Get<string>("panel.panel.expectedLoads .. ' ' .. panel.panel.finishedLoads"));
        Assert.True(Get<bool>("panel.UiRect == panel.viewTable.rect"));

        // From memory everything is there before the call returns.
        Run("close(panel) panel = open('shop', 4)");
        // No frame runs between the opening and this line, so both notes must have been made
        // within the call itself.
        Assert.Equal("shop:resources shop:loaded", Taken());
        Run("close(panel)");
    }

    [Fact]
    public void A_progressive_panel_is_there_before_its_pictures_come_from_the_server()
    {
        // Held before anything is opened, so that icons and photos cannot arrive until answer.Set.
        using var answer = Resources.HoldAnswers();
        Install("atlas/icons", "texture/photos");
        // The option is given as text in capitals with a trailing blank, and must work like the
        // plain true used for the other panel below.
        Run(Pictures + " panel = open('shop', 4, { progressive = 'TRUE ' })");
        // The handler can be set after open has returned because the resources are still held back
        // and cannot have been reported yet.
        Run("panel.OnResourcesLoaded = function() note(pictures(panel)) end");
        Assert.Equal("shop:loaded", WaitFor("shop:loaded"));

        // The first one lies in the package and may have come already.
        Assert.EndsWith("00", Get<string>("pictures(panel)"));

        // Nobody waits for ever for what a script has taken off.
        Run("other = open('shop', 5, { progressive = true })");
        Resources.RunUntil(() => Step() && Get<bool>("other.viewTable.photo ~= nil"));
        // The older notes are taken away first, so that shop:resources below can only come from
        // what happens after the photo was destroyed.
        Run("taken() Engine.EngineObject.DestroyNow(other.viewTable.photo.SceneObject)");
        answer.Set();
        var noted = "";
        // Taken returns only what is new, so the notes are gathered over the frames. The script's
        // handler makes panel note 111, while shop:resources shows that the other panel finished
        // without its photo.
        Resources.RunUntil(() => Step() && (noted = $"{noted} {Taken()}".Trim()).Contains("shop:resources") && noted.Contains("111"));
        Run("close(panel) close(other)");
    }

    /// <summary>
    /// Coin is asked for first but must be downloaded, while green comes from the atlas that the
    /// box already uses. So coin arrives last and still must not replace green. Its callback is
    /// expected only when the panel is not progressive.
    /// </summary>
    [Theory]
    [InlineData(false, "green template coin")]
    [InlineData(true, "green template")]
    public void Of_two_sprites_for_one_image_a_panel_shows_the_later_one(bool isProgressive, string heard)
    {
        Install("atlas/icons");
        Run($$"""
            panel = open('box', 4, { progressive = {{(isProgressive ? "true" : "false")}} })
            """);

        // Pictures of the package may come before the panel, or after it.
        var noted = "";
        // The two notes may come in either order, so both are awaited. Otherwise a late one would
        // be mixed up with those of the callbacks.
        Resources.RunUntil(() => Step() && (noted += Taken()).Contains("box:resources") && noted.Contains("box:loaded"));
        Run("""
            local area = panel.viewTable.area
            panel.panel:SetSpriteWithCallback(area, 'icons', 'coin', function() note('coin') end)
            local function green(image) note(image == area and 'green') end
            panel.panel:SetSpriteWithCallback(area, 'shapes', 'green', green)
            panel.panel:LoadTemplate('test/plain', function(template) note('template') end)
            """);
        noted = "";
        // The icons must have arrived before the check; until then coin had no chance to replace
        // green, and the test would prove nothing.
        Resources.RunUntil(() => Step() && Manager.CachedKeys.Contains("atlas/icons")
            && (noted = $"{noted} {Taken()}".Trim()).Contains("template"));
        // Sorting both sides leaves the order of the callbacks open but not their number: one too
        // many or too few fails.
        Assert.Equal(heard.Split(' ').Order(), noted.Split(' ').Order());
        Assert.Same(Manager.FindSprite("shapes", "green"), Get<UILib.Image>("panel.viewTable.area").Sprite);
        Run("close(panel)");
    }

    [Fact]
    public void What_comes_late_replaces_no_newer_font_but_a_picture_that_cannot_be_had()
    {
        // Two cases in one: the font digits arrives after a newer font was set and must not
        // replace it, while coin must appear although a later request named a sprite that does not
        // exist.
        using var answer = Resources.HoldAnswers();
        Install("atlas/icons", "font/digits");
        Run("panel, plain = open('box', 4), open('plain', 5)");
        Resources.RunUntil(() => Step() && Get<bool>("panel.viewTable.area ~= nil and plain.viewTable.label ~= nil"));
        Run("""
            area, label = panel.viewTable.area, plain.viewTable.label
            plain.panel:SetStaticFont(label, 'digits')
            plain.panel:SetDynamicFontWithCallback(label, label.Font.Name, function() end)
            panel.panel:SetSprite(area, 'icons', 'coin')
            panel.panel:SetSprite(area, 'nowhere', 'red')
            """);
        answer.Set();
        // Both late files must have arrived, or the checks would pass too early. An atlas is
        // cached under its folder and name, a font under its name alone.
        Resources.RunUntil(() => Step() && Manager.CachedKeys.Contains("atlas/icons") && Manager.CachedKeys.Contains("digits"));
        Assert.Equal("coin", Get<UILib.Image>("area").Sprite!.Name);
        Assert.NotEqual("digits", Get<UILib.Text>("label").Font!.Name);
        Run("close(panel) close(plain)");
    }

    /// <summary>Nor says anything about it, as when something else destroys what all share.</summary>
    [Fact]
    public void The_font_of_a_closed_panel_goes()
    {
        Install();
        Run("panel = open('shop', 4)");
        WaitFor("shop:loaded");
        var font = Get<UILib.Text>("panel.viewTable.price").Font!;
        var picture = font.Material!.MainTexture;
        Run("close(panel)");
        // What an asset refers to can become free only when that asset itself has gone, so a
        // second pass follows the first.
        Manager.Expire(GameClock.RealTime + 1000);
        Manager.Expire(GameClock.RealTime + 1000);
        // The variables still hold their references; engine objects compare equal to null once
        // they are destroyed.
        Assert.True(font == null && picture == null);
        Assert.DoesNotContain(EngineEar.Lines, static line => line.Text.Contains("not destroyed"));
    }

    [Fact]
    public void An_open_panel_remembers_no_picture_twice()
    {
        Install();
        Run("panel = open('box', 4)");
        WaitFor("box:loaded");
        // The first run of change is outside the measurement, so that what is set up only once
        // does not count as lost. With 20,000 calls in a run, even a tiny entry kept for each
        // would add up.
        Run("function change() for i = 1, 20000 do panel.panel:SetSprite(panel.viewTable.area, 'shapes', 'green') end end change()");
        LostMemory.AssertNone(100_000, () => Run("change()"));
        Run("close(panel)");
        Manager.Expire(GameClock.RealTime + 11);
        Assert.Empty(Manager.CachedKeys);
    }

    /// <summary>Whatever other panels show of the same atlas, before, meanwhile and after.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_the_components_of_a_panel_refer_to_is_there(bool isAtlasKnown)
    {
        // When isAtlasKnown is true, the box has already brought in the atlas shapes before the
        // gate asks for it; otherwise the gate comes first and the box follows.
        Install();
        if (isAtlasKnown)
        {
            Run("box = open('box', 5)");
            WaitFor("box:loaded");
            Manager.Expire(GameClock.RealTime + 1000);
            Resources.RunUntil(static () => Step() && BatchManager.Current.LoaderCount == 0);
        }

        Run("gate = open('gate', 4)");
        WaitFor("gate:loaded");
        Run("box = box or open('box', 5)");
        Resources.RunUntil(() => Step() && Get<bool>("box.panel ~= nil"));
        Assert.Equal("green coin lake creak", PartsOfGate());
        var pressed = Get<UILib.Button>("gate.viewTable.door").Sprites.Pressed;
        // Both panels must share one and the same sprite object; an equal copy would not do.
        Assert.Same(Manager.FindSprite("shapes", "green"), pressed);

        // With the box closed and its time run out, only the gate still needs the atlas, and its
        // parts must survive. They may go when it closes too.
        Run("close(box)");
        Manager.Expire(GameClock.RealTime + 1000);
        Assert.Equal("green coin lake creak", PartsOfGate());
        Run("close(gate)");
        Manager.Expire(GameClock.RealTime + 1000);
        Manager.Expire(GameClock.RealTime + 1000);
        Assert.Empty(Manager.CachedKeys);
        Assert.True(pressed == null);
    }

    [Fact]
    public void What_a_template_refers_to_does_not_outlast_it_when_a_script_has_ended_it()
    {
        Install();
        // The template is loaded, released and then destroyed together with its assets, without
        // the manager being asked. Opening the same view afterwards must still work and leave the
        // cache empty.
        var template = Manager.LoadTemplate("test/gate");
        Manager.ReleaseAsset("test/gate");
        Manager.Expire(GameClock.RealTime + 1000);
        EngineObject.DestroyNow(template, assets: true);

        Run("gate = open('gate', 4)");
        WaitFor("gate:loaded");
        Run("close(gate)");
        Manager.Expire(GameClock.RealTime + 1000);
        Manager.Expire(GameClock.RealTime + 1000);
        Assert.Empty(Manager.CachedKeys);
    }

    [Fact]
    public void Two_panels_of_one_view_open_also_when_a_picture_that_it_needs_arrives_meanwhile()
    {
        const string Atlas = "/res/ui/atlas/shapes.ab";
        Install();
        Run("one = open('gate', 4) two = open('gate', 5)");
        // The same bytes are stored as a download and recorded with the highest possible version,
        // so the atlas changes its source while both panels are still loading.
        ResourceWorld.Put(ClientPaths.PersistentPath(Atlas), Resources.Index.ReadBytes(Atlas)!);
        Resources.Index.RecordDownloaded(Atlas, int.MaxValue, "newer");
        Resources.RunUntil(() => Step() && Get<bool>("one.panel ~= nil and two.panel ~= nil"));
        Assert.Equal("gate:resources gate:loaded gate:resources gate:loaded", WaitFor("gate:loaded gate:resources gate:loaded"));
        Run("close(one) close(two)");
    }

    [Fact]
    public void What_must_still_be_downloaded_is_there_when_the_panel_opens_again()
    {
        using var answer = Resources.HoldAnswers();
        Install("atlas/icons", "texture/photos", "sound/creak");
        Run("gate = open('gate', 4)");
        // Only the last note counts, so whatever was noted before gate:loaded does not matter
        // here.
        Assert.Equal("gate:loaded", WaitFor("gate:loaded").Split(' ')[^1]);
        // Only the atlas shapes was in the package; the other three parts are still held back by
        // the server.
        Assert.Equal("green - - -", PartsOfGate());
        answer.Set();
        Resources.RunUntil(() => Step() && !Resources.Release.list.Keys.Any(Resources.Index.NeedsDownload));
        // The first panel stays open, so the second must get the new files although an older copy
        // of the view is still in use.
        Run("first, gate = gate, open('gate', 4)");
        WaitFor("gate:loaded");
        Assert.Equal("green coin lake creak", PartsOfGate());
        Run("close(first) close(gate)");
    }

    [Fact]
    public void What_is_missing_keeps_no_panel_from_opening()
    {
        Install();
        Run("panel = open('broken', 4)");
        WaitFor("broken:loaded");
        // The text asked for a font that does not exist and still has one, while the image with
        // the unknown sprite stays empty.
        Assert.True(Get<bool>("panel.viewTable.text.Font ~= nil and panel.viewTable.one.Sprite == nil"));
        Run("close(panel) panel = open('nowhere', 4)");
        WaitFor("nowhere:loaded");
        Assert.Equal(
            "The panel test/nowhere is missing.", Get<string>("panel.viewObject:FindComponent('UILib.Text').Text"));
        Run("close(panel)");

        // Nobody looks for it again until there is a file.
        Run("panel = open('nowhere', 4)");
        Assert.Equal("nowhere:resources nowhere:loaded", Taken());
        Run("close(panel)");
        // The files of the view plain are shipped under the missing name. After the restart the
        // panel must load anew, so nothing is noted at once.
        Resources.Ship("/res/ui/view/test/nowhere.ab", PanelGame.Files["/res/ui/view/test/plain.ab"]);
        Resources.Restart();
        Run("panel = open('nowhere', 4)");
        Assert.Equal("", Taken());
        WaitFor("nowhere:loaded");
        Run("close(panel)");
    }

    [Fact]
    public void Texts_keep_their_own_font_and_missing_fonts_are_found_once_they_are_there()
    {
        Install("font/digits");
        // The failed search comes first on purpose: it must not keep the font from being found
        // after it was shipped.
        Assert.Null(Manager.GetFont("digits"));
        Resources.Ship("/res/ui/font/digits.ab", PanelGame.Files["/res/ui/font/digits.ab"]);
        Resources.Restart();
        var font = Manager.GetFont("digits");
        Assert.NotNull(font);

        Run("panel = open('plain', 4)");
        WaitFor("plain:loaded");
        var text = new SceneObject("text").AddComponent<UILib.Text>();
        text.Font = font;
        // The reference names "own", which is no font of the package, so the text must keep the
        // font it has.
        var reference = text.SceneObject.AddComponent<UILib.DynamicFontReference>();
        (reference.text, reference.fontName) = (text, "own");
        Get<UIPanel>("panel.panel").LoadGroupReferences(text.SceneObject);
        Assert.Same(font, text.Font);
        EngineObject.Destroy(text.SceneObject);
        Run("close(panel)");
    }

    [Fact]
    public void A_panel_closed_while_it_loads_leaves_nothing_behind()
    {
        using var answer = Resources.HoldAnswers();
        Install("atlas/icons");
        // The client makes some of its parts when the first panel opens.
        Run("first = open('plain', 4)");
        WaitFor("plain:loaded");
        Run("close(first)");
        Manager.Expire(GameClock.RealTime + 11);
        Step(5);
        // Counted only after a first panel has come and gone and a few frames have passed, so that
        // lasting parts of the client do not look like leftovers.
        var objects = Runtime.Current.Objects.All<SceneObject>().Count;
        Run("""
            panel = open('shop', 4)
            early = open('shop', 4)
            """);
        Resources.RunUntil(() => Step() && Get<bool>("panel.panel ~= nil and early.panel ~= nil"));
        // The panels close while the icons are still held back, one of them twice. The callback
        // must never run, and the second closing must do no harm.
        Run("""
            panel.panel:LoadGroupReferences(panel.viewObject, function() note('never') end)
            close(panel) close(early) close(panel)
            """);
        answer.Set();
        Resources.RunUntil(() => Step() && Manager.CachedKeys.Contains("atlas/icons"));
        Assert.Equal("", Taken());
        Manager.Expire(GameClock.RealTime + 11);
        Assert.Empty(Manager.CachedKeys);
        Step(5);
        Assert.Equal(objects, Runtime.Current.Objects.All<SceneObject>().Count);
    }

    [Fact]
    public void A_thousand_openings_leave_everything_as_it_was()
    {
        Install();
        // Taking the notes in each round keeps them from piling up and being measured as lost
        // memory.
        Run("function once() local panel = open('shop', 5) taken() close(panel) end");
        Run("panel = open('shop', 5)");
        WaitFor("shop:loaded");
        Run("close(panel) panel = nil");
        // The first thousand openings let caches and pools grow to their lasting size; only the
        // second thousand is compared.
        OpenAndClose(1000);
        var before = Figures();
        LostMemory.AssertNone(100_000, () => OpenAndClose(1000));
        var after = Figures();
        Assert.Equal(before.Objects, after.Objects);
        Assert.Equal(before.Layers, after.Layers);
        // The memory of the scripts may shrink freely but grow by at most 100 kilobytes, since a
        // collection does not end at exactly the same figure each time.
        Assert.InRange(after.ScriptKilobytes, 0, before.ScriptKilobytes + 100);
        Assert.Equal(before.Assets, after.Assets);

        (int Assets, int Objects, int Layers, double ScriptKilobytes) Figures() => (
            Manager.CachedKeys.Count, Runtime.Current.Objects.All<SceneObject>().Count,
            UIRoot.Current.GetLayerPanels(5)!.Count,
            Get<double>("collectgarbage('count')"));
    }

    /// <summary>
    /// Each row breaks one thing and gives the word that the error must contain: a wrong type, a
    /// missing field, a path without a folder, one that climbs out of the folders, or no table at
    /// all.
    /// </summary>
    [Theory]
    [InlineData("{ isLayered = 1, isResident = false, isCached = false, viewPath = 'test/box' }", "isLayered")]
    [InlineData("{ isLayered = true, isResident = 'perhaps', isCached = false, viewPath = 'test/box' }", "isResident")]
    [InlineData("{ isLayered = true, isResident = false, viewPath = 'test/box' }", "isCached")]
    [InlineData("{ isLayered = true, isResident = false, isCached = false }", "viewPath")]
    [InlineData("{ isLayered = true, isResident = false, isCached = false, viewPath = {} }", "viewPath")]
    [InlineData("{ isLayered = true, isResident = false, isCached = false, viewPath = 'box' }", "box")]
    [InlineData("{ isLayered = true, isResident = false, isCached = false, viewPath = '../../../box' }", "box")]
    [InlineData("'test/box'", "table")]
    public void A_wrong_panel_table_is_an_error_of_the_script(string table, string named)
    {
        Install();
        var error = Assert.Throws<LuaScriptError>(() => Run($"UI.UIRoot.Instance:OpenPanel({table})"));
        Assert.Contains(named, error.Text);
    }

    /// <summary>
    /// Gives the names of the pressed door, sign, photo and sound in this order, with "-" for each
    /// that is absent or destroyed: "green - - -" when only the first is there.
    /// </summary>
    string PartsOfGate()
    {
        var view = Get<UILib.RawImage>("gate.viewTable.view");
        EngineObject?[] parts =
        [
            Get<UILib.Button>("gate.viewTable.door").Sprites.Pressed, Get<UILib.Image>("gate.viewTable.sign").Sprite,
            view.Texture, view.SceneObject.FindComponent<AudioSource>()!.Clip,
        ];
        return string.Join(' ', parts.Select(static part => part.OrNull()?.Name ?? "-"));
    }

    void OpenAndClose(int times)
    {
        for (var i = 0; i < times; i++)
        {
            Run("once()");
            // A frame after each round lets the engine finish what it puts off until then.
            Step();
        }

        Step(5);
        // Objects on the C# and Lua sides can hold each other, so one side may be able to free
        // something only after the other has collected; hence several rounds.
        for (var i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            Run("collectgarbage()");
            Scripts.Collect();
        }
    }
}
