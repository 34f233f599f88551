using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Tells scripts which entities come into view and leave it. One function for each serves all components.</summary>
public class MonoVisible : ScriptComponent
{
    static LuaFunctionRef? visibleFunction;
    static LuaFunctionRef? invisibleFunction;

    int id = -1;
    bool isEnabled = true;
    bool isVisible;

    /// <summary>The first function stays until the scripts are loaded anew.</summary>
    public void SetVisibleFunction(LuaFunctionRef? function) => Keep(ref visibleFunction, function);

    /// <summary>The first function stays until the scripts are loaded anew.</summary>
    public void SetInvisibleFunction(LuaFunctionRef? function) => Keep(ref invisibleFunction, function);

    /// <summary>What the functions get; below 0 they are not called.</summary>
    internal void SetId(int value) => id = value;

    internal void SetEnabled(bool value) => isEnabled = value;

    internal static void ReleaseFunctions()
    {
        ScriptCalls.Release(visibleFunction, invisibleFunction);
        (visibleFunction, invisibleFunction) = (null, null);
    }

    protected override void OnVisible() => Turn(true, visibleFunction);

    protected override void OnInvisible() => Turn(false, invisibleFunction);

    static void Keep(ref LuaFunctionRef? slot, LuaFunctionRef? function)
    {
        if (!LuaReference.IsSet(slot) && LuaReference.IsSet(function))
            slot = function;
    }

    void Turn(bool visible, LuaFunctionRef? function)
    {
        if (!isEnabled || isVisible == visible)
            return;
        isVisible = visible;
        if (id >= 0)
            function.Run(id);
    }
}
