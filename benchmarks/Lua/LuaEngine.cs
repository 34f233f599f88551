/*
 * Times script access to the engine's own transforms through LuaKelmo.Time. Run registers the
 * bindings, then puts the probe between a parent and a child, so that reading Parent and calling
 * GetChild(0) find an object.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Benchmarks;

/// <summary>What scripts ask of scene objects most.</summary>
public static class LuaEngine
{
    /// <summary>
    /// Bodies may use probe, sum and i from LuaScripts.Loop, and place, which Run declares ahead of
    /// the loop. In "call for a vector" the argument is that outer place, as a Lua local is visible
    /// only after its own statement.
    /// </summary>
    static readonly (string Name, string Body)[] Loops =
    [
        ("read a number", "sum = sum + probe.ChildCount"),
        ("read a vector", "sum = sum + probe.LocalPosition.x"),
        ("read an object", "local parent = probe.Parent"),
        ("keep a vector", "sum = probe.Position"),
        ("write a vector", "probe.LocalPosition = place"),
        ("call without result", "probe:Rotate(0, 1, 0)"),
        ("call for a vector", "local place = probe:PointToWorld(place)"),
        ("call for a flag", "local isHeld = Engine.Input.IsMouseHeld(0)"),
        ("call for an object", "local child = probe:GetChild(0)"),
    ];

    public static void Run()
    {
        LuaDelegateFactory.Init();
        using var state = new LuaVmState();
        LuaBindingRegistrar.RegisterAll(state);
        var parent = new SceneObject("parent").Transform;
        var probe = new SceneObject("probe").Transform;
        probe.SetParent(parent, false);
        new SceneObject("child").Transform.SetParent(probe, false);
        state.SetGlobal("probe", probe);
        foreach (var (name, body) in Loops)
            LuaKelmo.Time(state, name, body, "local place = Vector3.New(1, 2, 3) ");
    }
}
