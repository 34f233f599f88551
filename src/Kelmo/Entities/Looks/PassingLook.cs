using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// A look that lasts for a while. Scripts hear when it is over, but not when it is cut short: by its next start, or by the
/// end of the model.
/// </summary>
abstract class PassingLook : EntityPart
{
    LuaFunctionRef? endFunction;

    protected bool IsShown { get; private set; }

    protected EntityLooks Looks => Entity.Use<EntityLooks>();

    public void Stop()
    {
        if (!IsShown)
            return;
        Forget();
        TakeOff();
    }

    public override void OnFrame()
    {
        if (!IsShown || GoOn())
            return;

        // The function may start the same look again.
        var function = endFunction;
        (endFunction, IsShown) = (null, false);
        TakeOff();
        Entity.Call(function);
    }

    /// <summary>The materials are taken back without it.</summary>
    public override void OnModelLeaves() => Forget();

    protected void Begin(LuaFunctionRef? onEnd = null)
    {
        Forget();
        (endFunction, IsShown) = (onEnd, true);
    }

    /// <summary>Shows the next moment. False when it was the last one.</summary>
    protected abstract bool GoOn();

    /// <summary>What the look has changed does not stay.</summary>
    protected virtual void TakeOff()
    {
    }

    void Forget()
    {
        endFunction?.Dispose();
        (endFunction, IsShown) = (null, false);
    }
}
