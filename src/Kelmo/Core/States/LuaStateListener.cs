using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// A state that scripts live in: three functions, or a table that holds them as OnEnter, OnUpdate and OnExit. Each gets
/// the state's name, OnUpdate also the frame's time.
/// </summary>
sealed class LuaStateListener : StateListener
{
    readonly LuaFunctionRef? enter;
    readonly LuaFunctionRef? update;
    readonly LuaFunctionRef? exit;
    readonly LuaTableRef? table;

    public LuaStateListener(LuaFunctionRef? enter, LuaFunctionRef? update, LuaFunctionRef? exit) =>
        (this.enter, this.update, this.exit) = (enter, update, exit);

    public LuaStateListener(LuaTableRef table) => this.table = table;

    public override void OnEnter(MachineState state) => Call(enter, nameof(OnEnter), state);

    public override void OnUpdate(MachineState state, float time) => Call(update, nameof(OnUpdate), state, time);

    public override void OnExit(MachineState state) => Call(exit, nameof(OnExit), state);

    public override void OnRelease()
    {
        enter?.Dispose();
        update?.Dispose();
        exit?.Dispose();
        table?.Dispose();
    }

    void Call(LuaFunctionRef? function, string field, MachineState state, float? time = null)
    {
        using var found = LuaReference.IsSet(table) ? table![field] as LuaFunctionRef : null;
        function ??= found;
        if (!LuaReference.IsSet(function))
            return;
        using var call = new LuaCall(function!);
        LuaStackOps.PushString(call.L, state.Name);
        if (time is { } seconds)
            LuaStackOps.PushNumber(call.L, seconds);
        call.Run();
    }
}
