namespace Kelmo.Lua;

public enum LuaEventOp
{
    None = 0,
    Add = 1,
    Sub = 2,
}

/// <summary>
/// What a script reads from an event: adding or subtracting a function marks it, and writing it back to the event
/// subscribes or unsubscribes.
/// </summary>
public sealed class LuaEventObject(Type type)
{
    public LuaEventOp Operation { get; internal set; }

    public Delegate? Handler { get; internal set; }

    public Type Type { get; } = type;
}
