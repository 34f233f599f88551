/*
 * Drives the loading screen by single frames inside an UpdateWorld and looks at its bar, texts,
 * pictures, dialogs and clicks, and at what scripts may do with it. No time passes by itself: each
 * call of Runtime.Current.Step is one frame, and a hurried world lets a frame count for about a
 * second. The screen can be closed and made anew, so the tests ask the world for it instead of
 * keeping it, unless they want the old one.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Slider = UILib.Slider;

namespace Kelmo.Tests;

public sealed class LoadingScreenTests : IDisposable
{
    readonly UpdateWorld world = new();

    UILoadPanel Panel => world.Panel;

    Slider Bar => Panel.SceneObject.ComponentsBelow<Slider>(true)[0];

    public LoadingScreenTests() => world.IsHurried = true;

    public void Dispose() => world.Dispose();

    [Fact]
    public void The_bar_goes_forward_in_small_steps_up_to_its_target()
    {
        Panel.SetProgress(0.2f);
        Panel.SetProgressTarget(0.335f);
        // From 0.2 the bar takes steps of 0.05 while the rest is long, then of 0.01 from 0.3 on,
        // and a last one of 0.005 that lands on the target, where it stays.
        float[] values = [0.25f, 0.3f, 0.31f, 0.32f, 0.33f, 0.335f, 0.335f];
        foreach (var value in values)
        {
            Runtime.Current.Step();
            Assert.Equal(value, Bar.Value, 0.0001f);
        }

        Assert.Equal("34 %", world.TextOf("progressTxt"));
        // A target behind the bar and one above 1 are both ignored, so the bar still stands at
        // 0.335.
        Panel.SetProgressTarget(0.1f);
        Runtime.Current.Step();
        Panel.SetProgressTarget(1.2f);
        Runtime.Current.Step();
        Assert.Equal(0.335f, Bar.Value, 0.0001f);

        // From here on this text takes the place of the percentage, even while the bar moves.
        Panel.SetDetailText("3 of 4 MB");
        Panel.SetProgressTarget(1);
        // The remaining 0.665 takes about 15 steps, so 30 are plenty.
        for (var i = 0; i < 30; i++)
            Runtime.Current.Step();
        Assert.Equal(("3 of 4 MB", true), (world.TextOf("progressTxt"), Panel.IsProgressComplete));
        Panel.ResetProgress();
        Assert.Equal((0.01f, false), (Bar.Value, Panel.IsProgressComplete));
    }

    [Fact]
    public void Clicks_go_through_a_screen_that_is_not_shown()
    {
        // Build alone makes the screen without showing it, Init shows it, and another Build hides
        // it again.
        Panel.Build();
        Assert.False(TakesClicks());
        Panel.Init();
        Assert.True(TakesClicks());
        Panel.Build();
        Assert.False(TakesClicks());

        bool TakesClicks()
        {
            Runtime.Current.Step();
            return UIUtil.RaycastAll(new Vector2(3, 3)).Exists(hit => hit.SceneObject == Panel.SceneObject);
        }
    }

    [Fact]
    public void Pictures_change_every_seven_seconds()
    {
        UILoadPanel.Backgrounds.Value = "none.png,bg0.png";
        var picture = Picture();
        for (var i = 0; i < 6; i++)
            Runtime.Current.Step();
        Assert.Same(picture, Picture());
        // The seventh second is reached here; the second step leaves room for rounding and for the
        // change itself.
        Runtime.Current.Step();
        Runtime.Current.Step();
        Assert.NotSame(picture, Picture());
        // A destroyed engine object equals null although the reference is still held, so the
        // former picture has not stayed in memory.
        Assert.True(picture == null);

        Texture? Picture() => Panel.SceneObject.ComponentsBelow<UILib.RawImage>(true)
            .First(image => image.Name == "backgroundImg").Texture;
    }

    [Fact]
    public void A_closed_screen_leaves_nothing_and_comes_back_new()
    {
        var former = Panel;
        // Counted while the first screen is open: closing it and building the next three times
        // over must end at the same number.
        var textures = Resources.FindAll(typeof(Texture2D)).Length;
        former.Close();
        Assert.True(former == null);
        // Asking for the panel after it was closed makes a new one, which is not yet built.
        Assert.NotSame(former, Panel);
        Assert.False(Panel.IsBuilt);
        for (var i = 0; i < 3; i++)
            Panel.Build();
        Assert.Equal(textures, Resources.FindAll(typeof(Texture2D)).Length);
    }

    [Fact]
    public void The_client_stands_still_while_the_player_thinks_about_repairing()
    {
        ClickListener.Get(Panel.clearCacheTxt!).onClick!(null);
        Assert.StartsWith("All downloaded files", world.TextOf("dialogTxt"));
        // The label is a child of its button, so the listener sits on the parent.
        ButtonListener.Get(Panel.cancelBtnTxt!.Transform.Parent!.SceneObject).onClick!(null);
        Assert.DoesNotContain("RestartApplication", world.Host.Calls);

        ClickListener.Get(Panel.clearCacheTxt!).onClick!(null);
        ButtonListener.Get(Panel.confirmBtnTxt!.Transform.Parent!.SceneObject).onClick!(null);
        // The order counts: the downloaded files go first, then the client restarts.
        Assert.Equal(
            [$"DeleteDirectory {ClientPaths.PersistentPath("res")}", "RestartApplication"],
            world.Host.Calls[^2..].Select(static call => call.Trim()));
        Assert.False(File.Exists(ClientPaths.PersistentPath("resources.db")));
    }

    [Fact]
    public void Scripts_cannot_close_the_screen_of_a_running_update()
    {
        world.IsHurried = false;
        var screen = Panel;
        // Has no effect as long as the update owns the screen; only after LeaveToScripts may a
        // script release it.
        screen.Release();
        Assert.True(screen != null);
        world.RunToEnd();
        UILoadPanel.LeaveToScripts();
        screen.Release();
        Assert.True(screen == null);
    }

    [Fact]
    public void During_an_update_clicks_do_not_reach_what_the_game_still_shows()
    {
        // Gives the runtime a screen of 1280 by 720 without a window. The three places clicked lie
        // near two opposite corners and in the middle.
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        Runtime.Current.Rendering.ScreenSize = (1280, 720);
        var clicks = 0;
        var panel = new SceneObject("panel", typeof(UiRect), typeof(UILib.EmptyGraphic));
        panel.Transform.SetParent(UIRoot.Current.GetLayerObject(4)!.Transform, false);
        UIUtil.Stretch((UiRect)panel.Transform);
        UIUtil.SetLayerRecursive(panel, GameDefines.Current.LayerUI4);
        ClickListener.Get(panel.FindComponent<UILib.EmptyGraphic>()!).onClick = _ => clicks++;
        Panel.Init();
        Click();
        Assert.Equal(0, clicks);
        Panel.Close();
        Click();
        // One click for each of the three places, now that nothing covers the panel.
        Assert.Equal(3, clicks);
        EngineObject.DestroyNow(panel);

        static void Click()
        {
            foreach (var place in (Vector2[])[new(2, 2), new(640, 300), new(1278, 718)])
            {
                var input = Runtime.Current.Input;
                // Each change gets its own frame, so that press and release are not seen at once.
                foreach (var change in (InputEvent[])
                    [InputEvent.OfPointer(place), InputEvent.OfButton(0, true), InputEvent.OfButton(0, false)])
                {
                    input.Add(change);
                    Runtime.Current.Step();
                }
            }
        }
    }

    [Fact]
    public void Scripts_see_the_screen_and_its_texts()
    {
        // The script below can reach UILoadPanel only after the bindings are registered.
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(ScriptHost.Current!.State);
        ScriptHost.Current.RunScript("""
            LoadingText.Greeting = 'hello'
            local panel = UILoadPanel.Instance
            assert(panel:GetText('Greeting', 'none') == 'hello' and panel:GetText('Missing', 'none') == 'none')
            panel:SetStatusText('from Lua')
            panel:HideProgressWidgets()
            panel:ShowDownloadConfirm(true, 3145728.9, function(ok) answer = ok end)
            """);
        // 3145728.9 bytes divided by 1048576 are shown as 3.0 MB; the fraction shows that Lua may
        // pass any number.
        Assert.Equal(("from Lua", "Download 3.0 MB now?"), (world.Status, world.TextOf("dialogTxt")));
        ButtonListener.Get(Panel.confirmBtnTxt!.Transform.Parent!.SceneObject).onClick!(null);
        Assert.True(ScriptHost.Current.RunScript<bool>("return answer"));
    }

    /// <summary>Translators copy it.</summary>
    [Fact]
    public void The_packers_file_of_texts_has_them_all_as_they_are_by_default()
    {
        var scripts = ScriptHost.Current!;
        // An empty table makes every text fall back to its default, which gives the list to
        // compare with.
        scripts.RunScript("LoadingText = {}");
        var texts = All();
        // Lua calls __index only for names the table lacks, so each text that the file has
        // forgotten is noted.
        scripts.RunScript(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Defaults/loading_text.lua")) + """
            missing = ''
            setmetatable(LoadingText, { __index = function(_, name) missing = missing .. name .. ' ' end })
            """);
        Assert.Equal(texts, All());
        Assert.Equal("", scripts.RunScript<string>("return missing"));

        // Reads the properties by reflection, so a new text or error code is covered without a
        // change here.
        static string[] All() =>
        [
            .. typeof(LoadingText).GetProperties().Select(static text => (string)text.GetValue(null)!),
            .. Enum.GetValues<UpdateErrorCode>().SelectMany(static code =>
                (string[])[LoadingText.OfError(code), LoadingText.AdviceFor(code)]),
        ];
    }
}
