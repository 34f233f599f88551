/*
 * Checks what the registered bindings offer to scripts: their place in the module tree, their
 * classes and functions, and the listing written as JSON. The script tests each create a state,
 * register all bindings in it and let assertions inside the Lua text throw through DoString. The
 * state is new each time, but the host and the singletons are static, so the tests that change
 * them also reset them.
 */
using System.Text.Json;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class RegistrarTests
{
    /// <summary>
    /// Yields a module before its inner ones, depth first. Names are joined by dots from the second
    /// level on, so a module under the root has its bare name and the root itself has the empty
    /// path.
    /// </summary>
    static IEnumerable<(string Path, LuaModule Module)> Walk(LuaModule module, string path) => module.Modules
        .SelectMany(inner => Walk(inner, path.Length == 0 ? inner.Name : $"{path}.{inner.Name}"))
        .Prepend((path, module));

    [Fact]
    public void Every_declaration_has_its_place_in_the_tree()
    {
        var places = Walk(LuaModuleTree.Root, "").SelectMany(entry => entry.Module.Members.Select(member => (entry.Path, member))).ToHashSet();
        // Pairs of module path and name are compared, so a binding listed under the wrong module
        // counts as homeless too.
        var homeless = DeclaredBindings.All.Select(binding => (binding.Module, binding.Name)).Where(place => !places.Contains(place));
        Assert.Equal([("", nameof(Int64BitOps))], homeless);
    }

    [Fact]
    public void Scripts_find_modules_and_classes()
    {
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        LuaDelegateFactory.Init();
        // MaxX is 4 because x is 1 and the width is 3.
        state.DoString("""
            assert(EntityEffect.mSuccessCallBack(nil) ~= SceneEffect.mSuccessCallBack(nil))
            assert(Engine.UI ~= UI and Engine.UI.InputField and Tweening.Tweens.Core)
            assert(Engine.Rect.New(1, 2, 3, 4).MaxX == 4)
            assert(Engine.SceneObject.New and not Engine.Transform.New)
            """);
    }

    [Fact]
    public void A_request_without_its_last_text_reaches_the_host()
    {
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        var host = new RecordingHost();
        host.Begin();
        // With nil as its last argument the call reaches the host with an empty text, hence the
        // space at the end of the recorded line. With a function there it returns an empty string
        // and records nothing.
        state.DoString("""
            local bridge = PlatformSdkBridge.Instance()
            bridge:CallJava('first', 'text', nil)
            assert(bridge:CallJava('second', 'text', function() end) == '')
            """);
        // The current host is static and outlives this test, so it is replaced before the
        // comparison, which may throw.
        IHost.Current = new IHost.Tool();
        Assert.Equal(["CallJava first text "], host.Calls);
    }

    [Fact]
    public void Managers_are_reached_through_their_singleton_base()
    {
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        // Releasing first clears what an earlier test may have left. Instance creates the object
        // when called with nothing, but gives nil for 0.5 or 1, even while an instance exists.
        // CreateInstance keeps an existing one, and New makes an object apart from it. Both class
        // names reach the same instance, though only the base accepts an argument.
        state.DoString("""
            AoiManagerSingleton.ReleaseInstance()
            assert(AoiManagerSingleton.Instance(0.5) == nil)
            local first = AoiManagerSingleton.Instance()
            assert(first == AoiManagerSingleton.CurrentInstance and first == AoiManagerSingleton.Instance(0) and AoiManagerSingleton.Instance(1) == nil)
            AoiManagerSingleton.CreateInstance()
            assert(first == AoiManagerSingleton.Instance() and first ~= AoiManager.New())
            AoiManagerSingleton.ReleaseInstance()
            assert(first ~= AoiManagerSingleton.Instance())
            assert(not pcall(AoiManagerSingleton.Instance, 1, 2) and not pcall(AoiManagerSingleton.CreateInstance, 1))
            assert(AoiManager.Instance() == AoiManagerSingleton.Instance() and not pcall(AoiManager.Instance, 1))
            AoiManager.ReleaseInstance()
            """);
    }

    [Fact]
    public void The_surface_is_listed()
    {
        var file = Path.GetTempFileName();
        try
        {
            ScriptSurface.Write(file);
            using var json = JsonDocument.Parse(File.ReadAllText(file));
            // Single also fails when the class is listed twice.
            var rect = json.RootElement.EnumerateArray().Single(entry => entry.GetProperty("class").GetString() == "Rect");
            Assert.Equal("Engine", rect.GetProperty("module").GetString());
            Assert.True(rect.GetProperty("constructor").GetBoolean());
            var contains = rect.GetProperty("functions").EnumerateArray().Single(entry => entry.GetProperty("name").GetString() == "Contains");
            // The listing gives the argument counts a function accepts, here two or three.
            Assert.Equal([2, 3], contains.GetProperty("args").EnumerateArray().Select(count => count.GetInt32()));
        }
        finally
        {
            File.Delete(file);
        }
    }
}
