namespace Kelmo.Lua;

/// <summary>
/// Keeps a Lua value alive for managed code. The same value has the same number as long as any reference to it lives.
/// Releasing is allowed on any thread: the value goes with the state's next collect step.
/// </summary>
public class LuaReference : IDisposable, IEquatable<LuaReference>
{
    LuaVmState? state;

    internal LuaReference(LuaVmState state, int number)
    {
        this.state = state;
        Number = number;
    }

    ~LuaReference() => Release();

    /// <summary>The number in the machine's registry; -1 once released.</summary>
    public int Number { get; private set; }

    public bool IsAlive => Number > 0 && state is { IsClosed: false };

    public LuaVmState? State => IsAlive ? state : null;

    internal LuaVmState Owner => State ?? throw new LuaScriptError("the Lua value was released or its state is closed");

    public static bool IsSet(LuaReference? reference) => reference is { IsAlive: true };

    public static bool Same(LuaReference? left, LuaReference? right) =>
        IsSet(left) ? IsSet(right) && left!.state == right!.state && left.Number == right.Number : !IsSet(right);

    public void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    public bool Equals(LuaReference? other) => Same(this, other);

    public sealed override bool Equals(object? other) => other is null ? !IsAlive : Equals(other as LuaReference);

    public sealed override int GetHashCode() => Number;

    void Release()
    {
        if (Number > 0)
            state?.References.QueueRelease(Number);
        Number = -1;
        state = null;
    }
}
