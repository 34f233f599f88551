using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Tells scripts which entities come into view and leave it. One function for each serves all components.</summary>
public class MonoVisible : ScriptComponent
{
    static readonly ClientValue<LuaFunctionRef?> visibleFunction = new(default(LuaFunctionRef?));
    static readonly ClientValue<LuaFunctionRef?> invisibleFunction = new(default(LuaFunctionRef?));

    int id = -1;
    bool isEnabled = true;
    bool isVisible;

    /// <summary>The first function stays until the scripts are loaded anew.</summary>
    public void SetVisibleFunction(LuaFunctionRef? function) => Keep(visibleFunction, function);

    /// <summary>The first function stays until the scripts are loaded anew.</summary>
    public void SetInvisibleFunction(LuaFunctionRef? function) => Keep(invisibleFunction, function);

    /// <summary>What the functions get; below 0 they are not called.</summary>
    internal void SetId(int value) => id = value;

    internal void SetEnabled(bool value) => isEnabled = value;

    internal static void ReleaseFunctions()
    {
        ScriptCalls.Release(visibleFunction.Value, invisibleFunction.Value);
        (visibleFunction.Value, invisibleFunction.Value) = (null, null);
    }

    protected override void OnVisible() => Turn(true, visibleFunction.Value);

    protected override void OnInvisible() => Turn(false, invisibleFunction.Value);

    static void Keep(ClientValue<LuaFunctionRef?> slot, LuaFunctionRef? function)
    {
        if (!LuaReference.IsSet(slot.Value) && LuaReference.IsSet(function))
            slot.Value = function;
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
