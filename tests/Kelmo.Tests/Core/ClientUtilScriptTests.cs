/*
 * Calls the client's utility functions from Lua, so that the bindings, the conversion of arguments
 * and the functions themselves are tested together. The constructor registers the bindings in a
 * fresh script state and gives ClientUtil the short name Util, which the scripts use. Most checks
 * are asserts inside the scripts, where a failed one raises an error out of RunScript. Effects
 * that need frames, such as quitting or unloading a bundle, are driven by Step and then checked
 * from C#.
 */
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Packer;

namespace Kelmo.Tests;

/// <summary>The client's utilities as scripts use them.</summary>
public sealed class ClientUtilScriptTests : IDisposable
{
    readonly ResourceWorld world = new();
    readonly ScriptHost host = new();

    /// <summary>
    /// The alias copies what ClientUtil holds at that moment, so the bindings must be registered
    /// before that script runs.
    /// </summary>
    public ClientUtilScriptTests()
    {
        LuaDelegateFactory.Init();
        LuaBindingRegistrar.RegisterAll(host.State);
        host.RunScript("Util = ClientUtil");
    }

    /// <summary>
    /// The script state goes first, while the world its objects came from still exists.
    /// </summary>
    public void Dispose()
    {
        host.State.Dispose();
        world.Dispose();
    }

    /// <summary>
    /// The child's place is the parent's plus its own offset: (1,2,3) and (1,1,1) give (2,3,4).
    /// Results come back through placeholder arguments, which may be nil but not left out. A nil
    /// object reads as zeros, and placing it does nothing. FindChild also sees inactive children,
    /// minds upper and lower case, and here finds the parent itself when the last argument is true.
    /// Angles are 90 straight down, 180 to the left, and 90 for two equal points. One ManualUpdate
    /// must bring the path to its last point, x = 5, and call back exactly once.
    /// </summary>
    [Fact]
    public void Objects_are_placed_turned_and_found() => host.RunScript("""
        local parent, child = Engine.SceneObject.New('parent'), Engine.SceneObject.New('child')
        child.Transform:SetParent(parent.Transform)
        Util.SetPosition(parent, 1, 2, 3)
        Util.SetLocalPosition(child, 1, 1, 1)
        local x, y, z = Util.GetPosition(child, nil, nil, nil)
        assert(x == 2 and y == 3 and z == 4)
        x, y, z = Util.GetLocalPosition(child, 0, 0, 0)
        assert(x == 1 and y == 1 and z == 1)
        assert(select(4, Util.GetRotation(child, 0, 0, 0, 0)) == 1 and select(4, Util.GetRotation(nil, 0, 0, 0, 0)) == 0)
        assert(not pcall(Util.GetPosition, child))
        assert(Util.GetEntityPosition(nil, 0, 0, 0) == 0)
        Util.SetPosition(nil, 1, 2, 3)

        child:SetActive(false)
        assert(Util.FindChild(parent, 'child') == child and Util.FindChild(parent, 'parent', true) == parent)
        assert(Util.FindChild(parent, 'Child') == nil and Util.FindChild(nil, 'child') == nil)
        assert(Util.FindChild(parent, nil) == nil)
        Util.SetLayerAll(parent, 7)
        assert(child.Layer == 7)

        local at = Vector2.New
        assert(math.abs(Util.GetDirectionAngle(at(0, 0), at(0, -1)) - 90) < 0.001)
        assert(math.abs(Util.GetDirectionAngle(at(0, 0), at(-3, 0)) - 180) < 0.001)
        assert(Util.GetDirectionAngle(at(1, 1), at(1, 1)) == 90)
        assert(Util.GetUIReferenceResolution().x == 1280 and Util.GetScreenDiagonalInches() > 1)

        local Manager = Tweening.Tweens.TweenManager
        Manager.DefaultUpdate = 3
        local done = 0
        local points = { Vector3.New(1, 2, 3), Vector3.New(5, 2, 3) }
        Util.MoveAlongPath(parent.Transform, points, 1, 0, 1, function() done = done + 1 end)
        Manager.ManualUpdate(2, 2)
        assert(parent.Transform.Position.x == 5 and done == 1)
        """);

    /// <summary>
    /// One picture of 8 by 4 is loaded as a plain file, as Base64 text and out of a bundle, so its
    /// size tells whether each way works. Missing files, empty or unreadable text and a file that
    /// is no bundle give nil; only unloading a nil bundle raises an error.
    /// </summary>
    [Fact]
    public void Textures_come_from_files_texts_and_bundles()
    {
        using var game = new PackedGame();
        var picture = new Texture2D(8, 4).EncodePng();
        // The packed picture is later asked for as bundle "effect/leaf.tex.ab" and, within it, as
        // asset "leaf.tex".
        game.Write("effect/leaf.tex.png", picture);
        game.Install(world);
        ResourceWorld.Put(ClientPaths.StreamingAssetsPath("icon.png"), picture);
        host.State.SetGlobal("picture", Convert.ToBase64String(picture));
        host.RunScript("""
            icon = Util.LoadTextureFromFile('icon.png')
            assert(icon.Width == 8 and icon.Height == 4)
            assert(Util.LoadTextureFromBase64(picture).Width == 8)
            assert(Util.LoadTextureFromFile('missing.png') == nil)
            assert(Util.LoadTextureFromBase64('') == nil and Util.LoadTextureFromBase64(nil) == nil)
            assert(Util.LoadTextureFromBase64('no picture!') == nil)

            local flag
            leaf, flag = Util.LoadTextureFromBundle('effect/leaf.tex.ab', 'leaf.tex', true)
            assert(leaf.Width == 8 and flag)
            other = Util.LoadTextureFromBundleFile('res/effect/leaf.tex.ab', 'leaf.tex')
            assert(other.Height == 4)
            assert(Util.LoadTextureFromBundleFile('icon.png', 'leaf') == nil)
            assert(Util.LoadTextureFromBundle('missing.ab', 'leaf', false) == nil)
            assert(not pcall(Util.UnloadBundleDeferred, nil))
            """);
        // A deferred unload takes two frames, as seen below, so after three the texture would be
        // gone if it had been unloaded along with its bundle.
        Step(3);
        Assert.Equal(8, host.RunScript<double>("return leaf.Width"));

        var bundle = BundleAssetHelper.LoadBundle("effect/leaf.tex.ab")!;
        var asset = bundle.Load<Texture2D>("leaf.tex");
        // The bundle outlives the first frame and closes in the second. The variable still holds
        // its reference then, but a destroyed engine object compares equal to null.
        ClientUtil.UnloadBundleDeferred(bundle, withAssets: true);
        Step();
        Assert.True(bundle.IsOpen);
        Step();
        Assert.Equal((false, true), (bundle.IsOpen, asset == null));
    }

    /// <summary>
    /// Handlers add up rather than replace each other, and nil is accepted without effect. Both are
    /// asked, hence 2, and the single false is enough to cancel quitting.
    /// </summary>
    [Fact]
    public void One_script_that_refuses_keeps_the_client_running()
    {
        host.RunScript("""
            asked = 0
            Util.SetQuitHandler(nil)
            Util.SetQuitHandler(function() asked = asked + 1 return true end)
            Util.SetQuitHandler(function() asked = asked + 1 return false end)
            """);
        // Quit only files the request; the handlers are asked and the outcome is settled in the
        // next frame.
        Application.Quit();
        Step();
        Assert.Equal(2, host.RunScript<double>("return asked"));
        Assert.False(Runtime.Current.Program.HasEnded);
    }

    [Fact]
    public void Scripts_that_are_gone_or_have_no_answer_let_the_client_quit()
    {
        // Both messages are announced before they occur: the first comes from the handler that
        // returns nothing, the second from the one that raises an error.
        EngineEar.Expect("boolean expected, got nil");
        EngineEar.Expect("source:1: x");
        host.RunScript("Util.SetQuitHandler(function() return false end)");
        // Unloading drops the handler that would have refused; without this its false would keep
        // the client running.
        host.UnloadAllScripts();
        host.RunScript("Util.SetQuitHandler(function() end) Util.SetQuitHandler(function() error('x') end)");
        Application.Quit();
        Step();
        Assert.True(Runtime.Current.Program.HasEnded);
        // The program has ended in this process, so the engine and its layers are set up again for
        // the tests that follow.
        Runtime.Reset();
        ProjectLayers.Fill();
    }

    /// <summary>
    /// RunLuaScript works in the caller's own state, so the global "made" is visible at once, and
    /// text that doesn't compile raises an error. LogIf ignores even a format short of an argument
    /// while its condition is false, but raises an error when it is true. OpenLuaSocket has to come
    /// before require, which then finds socket.core.
    /// </summary>
    [Fact]
    public void Scripts_reach_their_own_host() => host.RunScript("""
        Util.RunLuaScript('made = 1')
        assert(made == 1 and not pcall(Util.RunLuaScript, 'no Lua'))
        local count = Util.GetLuaObjectCount()
        local object = Engine.SceneObject.New('x')
        assert(Util.GetLuaObjectCount() > count and Util.SnapshotLuaObjects() == 0)
        assert(Util.CheckObject(nil) and Util.CheckObject(object))
        assert(Util.IsListedName('SetQuitHandler') and not Util.IsListedName('setquithandler') and not Util.IsListedName(nil))
        assert(Util.GetFixedCode() == 51457 and #Util.GetStackTrace() > 0 and #Util.GetCommandLine() > 0)
        assert(Util.SharedText == '' and Util.SharedFlag1 == false)
        Util.SharedText = 'kept'
        assert(Util.SharedText == 'kept')
        Util.SharedText = ''
        Util.LogIf(false, '{0} {1}', 1)
        assert(not pcall(Util.LogIf, true, '{0} {1}', 1) and not pcall(Util.NoOpInt2, 1))
        assert(Util.GetDownloadAllProgress():Get(0) == 0)
        Util.CallHostHook()
        Util.OpenLuaSocket()
        assert(require('socket.core').tcp)
        """);

    static void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
            Runtime.Current.Step();
    }
}
