/*
 * Checks how UIResManager brings templates, sprites and downloaded pictures into memory, shares
 * them and lets them go. Each test installs the game through PanelWorld, asks from a script or
 * from C#, and then steps frames until the callbacks have come. What is in memory already must
 * answer before the call returns, so several asserts follow a request without a frame between
 * them.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

public sealed class PanelPreloadTests : PanelWorld
{
    [Fact]
    public void Preloaded_templates_stay_with_everything_on_them()
    {
        Install("atlas/shapes");
        Run("""
            done = {}
            function preload(...)
                return UI.UIResManager.Instance:PreloadTemplateGroup({ ... }, function(id) done[id] = true end)
            end
            first, second = preload('test/box', 'test/plain'), preload('test/box')
            assert(not done[first] and second == first + 1)
            """);
        Resources.RunUntil(() => Step() && Get<bool>("done[first] and done[second]"));
        // The index is worked out by the call itself, so done[id] can be true here only if the
        // function ran before PreloadTemplateGroup returned.
        Run("assert(done[preload('test/plain', 'test/box')])");

        // From memory everything is there before the call returns.
        Manager.Expire(GameClock.RealTime + 1000);
        // No frame passes between open and Taken, so both notes must come from within OpenPanel,
        // although the clock given to Expire was 1000 seconds ahead.
        Run("panel = open('box', 4)");
        Assert.Equal("box:resources box:loaded", Taken());
        Run("close(panel)");
    }

    [Fact]
    public void A_group_waits_for_no_other_whose_function_fails_and_for_nothing_that_cannot_be_had()
    {
        Install("atlas/shapes");
        EngineEar.Expect("oops");
        Run("""
            manager = UI.UIResManager.Instance
            manager:PreloadTemplateGroup({ 'test/box' }, function() error('oops') end)
            manager:PreloadTemplateGroup({ 'test/box' }, function() note('second') end)
            """);
        // WaitFor returns everything noted so far, so equality also shows that nothing else was
        // noted.
        Assert.Equal("second", WaitFor("second"));
        Run("manager:PreloadTemplateGroup({ 'test/broken', 'test/gone', 'test/box' }, function() note('third') end)");
        Assert.Equal("third", WaitFor("third"));
    }

    [Fact]
    public void Sprites_are_given_at_once_or_when_their_atlas_has_come()
    {
        Install();
        Run("""
            manager = UI.UIResManager.Instance
            function ask()
                return manager:GetSpriteOrRequest('icons', 'coin', function(request) note(tostring(request ~= nil)) end, nil)
            end
            sprite, key = ask()
            assert(sprite == nil and key == nil and manager:FindSprite('icons', 'coin') == nil)
            """);
        Assert.Equal("true", WaitFor("true"));
        // Now the sprite is returned directly and the function given to ask stays silent. The same
        // key was handed out twice, by ask and by GetSprite, so it is released twice.
        Run("""
            sprite, key = ask()
            assert(sprite ~= nil and sprite == manager:FindSprite('icons', 'coin'))
            local again, sameKey = manager:GetSprite('icons', 'coin', nil)
            assert(again == sprite and sameKey == key)
            manager:ReleaseAsset(key)
            manager:ReleaseAsset(key)
            """);
        Assert.Equal("", Taken());
    }

    [Fact]
    public void A_picture_is_downloaded_and_decoded_once_for_all_who_show_it()
    {
        // One argument is enough to switch on-demand download on, whatever paths it matches.
        Install("nothing");
        Resources.Serve("/pic/face.png", PictureFile.EncodePng(new Picture(8, 4, TextureFormat.Rgba32)));
        Resources.Serve("/pic/broken.png", "no picture");
        // Install has published a manifest already, but these two files were served after it.
        Resources.PublishManifest();
        var shown = new List<Texture?>();
        Manager.LoadDownloadedTexture(null, "/pic/face.png", request => shown.Add(request.Texture));
        Manager.LoadDownloadedTexture(null, "/pic/face.png", request => shown.Add(request.Texture));
        Assert.Empty(shown);
        Resources.RunUntil(() => Step() && shown.Count == 2);
        Assert.Same(shown[0], shown[1]);
        Assert.Equal((8, 4), (shown[0]!.Width, shown[0]!.Height));

        // Two loads took two references. One is left after this, so the picture outlives 11
        // seconds and the third load answers at once with the same texture.
        Manager.ReleaseTextureRef("/pic/face.png");
        Manager.Expire(GameClock.RealTime + 11);
        Manager.LoadDownloadedTexture(null, "/pic/face.png", request => shown.Add(request.Texture));
        Assert.Same(shown[0], shown[2]);
        // The second and third load still hold one reference each. With both gone the texture
        // expires, and the fourth load has to make a new one.
        Manager.ReleaseTextureRef("/pic/face.png");
        Manager.ReleaseTextureRef("/pic/face.png");
        Manager.Expire(GameClock.RealTime + 11);
        Manager.LoadDownloadedTexture(null, "/pic/face.png", request => shown.Add(request.Texture));
        Assert.NotSame(shown[0], shown[3]);

        // Bytes that are no picture still lead to a callback, which gets the default texture.
        Manager.LoadDownloadedTexture(null, "/pic/broken.png", request => shown.Add(request.Texture));
        Resources.RunUntil(() => Step() && shown.Count == 5);
        Assert.Same(UILib.RawImage.DefaultTexture, shown[4]);
    }
}
