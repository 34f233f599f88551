/*
 * Drives the bridges for picking pictures, loading them and asking for places from Lua, with a
 * host folder that answers as a device would. The constructor sets up a fresh runtime whose
 * storage and host answers lie in a temporary folder, then starts scripts that share two globals:
 * pictures, and heard, to which hear adds the arguments of each callback. A test runs script,
 * steps frames through RunUntil or directly until callbacks have had their chance, and then
 * asserts, largely within Lua. xUnit builds a new instance for each test, so heard starts empty.
 */
using Kelmo.Desktop;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Microsoft.AspNetCore.Http;

namespace Kelmo.Tests;

public sealed class PlayerPictureTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    readonly ScriptHost host;
    readonly HostFolder activity;

    public PlayerPictureTests()
    {
        // The runtime is static and may hold what an earlier test left, so it is reset before the
        // lines below write to Runtime.Current.
        Runtime.Reset();
        _ = new Client();
        Runtime.Current.Program.Folders = new Folders { Storage = folder["storage"] };
        Runtime.Current.Program.IsOffscreen = true;
        ClientPaths.PersistentRoot = folder["storage"];
        // The photo lies beside the storage folder, not in it. That makes it a file the host may
        // hand over but scripts may not open by themselves, which the tests on outside paths rely
        // on.
        ResourceWorld.Put(folder["photo.png"], Picture(300, 100));
        // Only PickImage1 has an answer, so PickImage2 stands for a host that knows none. One
        // coordinate is a number and the other a string, because both forms have to reach scripts
        // as numbers.
        ResourceWorld.Put(folder["host/answers.json"], ResourceWorld.Bytes($$"""
            { "PickImage1": "{{folder["photo.png"]}}", "GetCoordinateX": 13.5, "GetCoordinateY": "52.25", "GetDistance": 40 }
            """));
        activity = new HostFolder(folder["host"]);
        IHost.Current = activity.Watch(new DesktopActivity());
        host = new ScriptHost();
        host.Start();
        LuaBindingRegistrar.RegisterAll(host.State);
        new SceneObject(PlatformMsgHandler.ObjectName).AddComponent<PlatformMsgHandler>();
        host.RunScript("""
            pictures = ImagePickerBridge.Instance()
            heard = {}
            function hear(...) heard[#heard + 1] = { ... } end
            """);
    }

    public void Dispose()
    {
        // The temporary folder goes last, since the host folder, the runtime's storage and the
        // script host's paths all lie in it.
        activity.Dispose();
        host.State.Dispose();
        Runtime.Reset();
        folder.Dispose();
    }

    [Fact]
    public void A_picked_picture_comes_as_a_copy_that_can_be_shown_and_scaled()
    {
        host.RunScript("assert(pictures:PickImage1(hear))");
        RunUntil("#heard == 1");
        // The path heard is that of a copy in the cache, not the host's own path. ProcessImageFile
        // takes names relative to the cache and keeps proportions: 300 x 100 fitted into 30 x 30
        // is scaled by 0.1 to 30 x 10. Each small pixel then averages ten columns, five of them
        // red, which gives red 0.5 while blue stays 1.
        host.RunScript("""
            assert(heard[1][1] == true and heard[1][2] == pictures:GetCacheDirectory() .. '/picked/photo.png')
            local texture = pictures:LoadTextureFile(heard[1][2])
            assert(texture.Width == 300 and texture.Height == 100)

            assert(pictures:ProcessImageFile('/picked/photo.png', '/small.png', 30, 30, 0))
            local small = pictures:LoadTextureFile(pictures:GetCacheDirectory() .. '/small.png')
            assert(small.Width == 30 and small.Height == 10)
            local colour = small:GetPixel(5, 5)
            assert(math.abs(colour.r - 0.5) < 0.01 and colour.b == 1, colour.r)
            """);

        // Without a display there is no dialog: nothing is picked.
        host.RunScript("pictures:PickImage2(hear)");
        // The callback still comes when nothing was picked, with false and an empty path, so a
        // waiting script is not left hanging.
        RunUntil("#heard == 2");
        host.RunScript("assert(heard[2][1] == false and heard[2][2] == '')");
    }

    [Fact]
    public void Frames_go_on_while_scripts_pick_again_and_again()
    {
        // Each callback picks again at once. The direct call makes the first entry and the single
        // step the second; if a pick made inside a callback were answered in the same frame, the
        // count would run up to 100 within that step.
        host.RunScript("""
            local function again(...) hear(...) if #heard < 100 then pictures:PickImage1(again) end end
            again()
            """);
        Runtime.Current.Step();
        host.RunScript("assert(#heard == 2, #heard)");
    }

    [Fact]
    public void Nothing_but_pictures_of_the_game_is_taken()
    {
        // This file is inside the cache, where reading is allowed, so only its content can be the
        // reason for refusing it.
        ResourceWorld.Put(folder["storage/cache/text.png"], "no picture"u8.ToArray());
        host.State.SetGlobal("outside", folder["photo.png"]);
        // There are two kinds of refusal: a missing or unreadable file gives nil or false, while a
        // name that climbs out of the cache raises an error, hence pcall. From storage/cache,
        // '/../../photo.png' would reach the real photo, so the error cannot come from a missing
        // file.
        host.RunScript("""
            local cache = pictures:GetCacheDirectory()
            assert(pictures:LoadTextureFile(outside) == nil and pictures:LoadTextureFile(cache .. '/gone.png') == nil)
            assert(pictures:LoadTextureFile(cache .. '/text.png') == nil)
            assert(not pictures:ProcessImageFile('/text.png', '/small.png', 10, 10, 0))
            assert(not pictures:ProcessImageFile('/gone.png', '/small.png', 10, 10, 0))
            assert(not pcall(pictures.ProcessImageFile, pictures, '/../../photo.png', '/small.png', 10, 10, 0))
            assert(not pcall(pictures.ProcessImageFile, pictures, '/text.png', '/../../small.png', 10, 10, 0))
            pictures:LoadWebImage('file://' .. outside, nil, hear)
            """);
        // A refused load gives no callback to wait for, so a fixed number of frames passes before
        // the list is checked to be still empty.
        for (var i = 0; i < 20; i++)
            Runtime.Current.Step();
        host.RunScript("assert(#heard == 0)");
    }

    [Fact]
    public void A_file_that_scripts_may_read_is_opened_before_they_can_exchange_it()
    {
        // The script asks for this file as %61.png, %61 being the escape for a, and deletes it in
        // the same run, before any frame. Callback 3 can therefore come only if LoadWebImage
        // opened the file during the call.
        ResourceWorld.Put(folder["storage/a.png"], Picture(4, 4));
        host.State.SetGlobal("outside", folder["photo.png"]);

        // Unescaped, the first name leads out of the folder.
        host.RunScript("""
            local root = ClientUtil.PersistentRoot
            local name = root .. '/b%2F..%2F..%2Fphoto.png'
            io.open(name, 'w'):close()
            pictures:LoadWebImage('file://' .. name, nil, function() hear(1) end)
            os.remove(name)
            pictures:LoadWebImage('file://' .. name, nil, function() hear(2) end)
            pictures:LoadWebImage('file://' .. root .. '/%61.png', nil, function() hear(3) end)
            os.remove(root .. '/a.png')
            local info = PlatformInfo.Instance()
            assert(info:FileExists(root .. '/a.png') == false and info:FileExists(outside) == false)
            """);
        // The first entry being 3 also shows that neither use of the escaped name, with or without
        // a file of that literal name, was answered earlier.
        RunUntil("#heard == 1 and heard[1][1] == 3");
    }

    [Fact]
    public void A_picture_of_the_web_is_shown_unless_a_newer_one_is_wanted()
    {
        // Holds back the answer for late.png until the test releases it, so that the older request
        // is sure to finish after the newer one.
        using var late = new SemaphoreSlim(0);
        var server = new WebServer(async context =>
        {
            if (context.Request.Path == "/late.png")
                await late.WaitAsync();
            // The widths tell the pictures apart: 8 for the late one, 4 for the new one. The
            // answer to /text is no picture and must not lead to a callback.
            await context.Response.Body.WriteAsync(
                context.Request.Path == "/text" ? "text"u8.ToArray() : Picture(context.Request.Path == "/late.png" ? 8 : 4, 4));
        });
        host.State.SetGlobal("url", server.Url);
        host.RunScript("""
            local object = Engine.SceneObject.New('photo', Engine.UiRect.BoundType())
            image = object:AddComponent(Engine.UI.RawImage.BoundType())
            pictures:LoadWebImage(url .. '/text', image, hear)
            pictures:LoadWebImage(url .. '/late.png', image, hear)
            pictures:LoadWebImage(url .. '/new.png', image, hear)
            """);
        // This can only be new.png, as the text is never reported and the late answer is still
        // held back.
        RunUntil("#heard == 1");
        late.Release();
        // The overtaken request still calls back, but the image has to keep the picture 4 pixels
        // wide.
        RunUntil("#heard == 2");
        host.RunScript("assert(image.Texture.Width == 4)");
        server.DisposeAsync().AsTask().Wait();
    }

    [Fact]
    public void Places_are_those_of_the_host()
    {
        // The distance between a point and itself is 40 because the host's answer is passed on,
        // not calculated. RequestLocation calls back before it returns, so no frame is stepped
        // here, and once the callback is cleared a further request adds nothing.
        host.RunScript("""
            local place = LocationBridge.Instance()
            local point = place:GetCoordinates()
            assert(point.x == 13.5 and point.y == 52.25 and place:GetDistance(point, point) == 40)
            place:SetLocationCallback(hear)
            place:RequestLocation()
            assert(heard[1][1] == 13.5 and heard[1][2] == 52.25)
            place:ClearLocationCallback(nil)
            place:RequestLocationNow()
            assert(#heard == 1)
            ActivityCallBridge.New():CallActivity2(1, 2, 'a', 'b')
            assert(VoiceChatService.Instance():Initialize('', '', hear, nil) == -9003 and VoiceChatService.Callback1 == hear)
            """);
        // The log shows strings in quotes and ends with a 0 that the script did not pass.
        Assert.Contains("CallActivity2 1 2 \"a\" \"b\" 0", File.ReadAllText(folder["host/calls.log"]));
    }

    /// <summary>Blue, with every second column red as well.</summary>
    static byte[] Picture(int width, int height)
    {
        var picture = new Picture(width, height, TextureFormat.Rgba32);
        for (var x = 0; x < width; x++)
            for (var y = 0; y < height; y++)
                picture[x, y] = new Colour(x % 2, 0, 1, 1);
        return PictureFile.EncodePng(picture);
    }

    /// <summary>
    /// The condition is a Lua expression, evaluated after each frame. One that looks into heard
    /// needs a length check first, as in "#heard == 1 and heard[1][1] == 3", because indexing nil
    /// raises an error.
    /// </summary>
    void RunUntil(string condition) => Assert.True(Patience.Until(() =>
    {
        Runtime.Current.Step();
        return host.RunScript<bool>($"return {condition}");
    }));
}
