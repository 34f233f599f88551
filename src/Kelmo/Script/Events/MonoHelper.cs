using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Tells scripts of the life of a scene object. Functions are called in the order in which they were added; one that is
/// added twice is called twice. They are released with the component.
/// </summary>
public class MonoHelper : ScriptComponent
{
    readonly List<LuaFunctionRef> functions = [];
    Action? started;
    Action? framed;
    Action? destroyed;
    Action? shown;
    Action? hidden;
    Action<SceneObject>? triggerEntered;
    Action<SceneObject>? triggerStayed;
    Action<SceneObject>? triggerLeft;
    bool isVisible;

    public delegate void gameObjectDelegate(SceneObject sceneObject);

    /// <summary>Gets the own object when a camera sees it, except while the client runs too slowly.</summary>
    public gameObjectDelegate? OnBecameVisibleDelete { get; set; }

    /// <summary>Gets the own object when no camera sees it any more, and while the client runs too slowly in any case.</summary>
    public gameObjectDelegate? OnBecameInvisibleDelete { get; set; }

    public void AddStartFunction(LuaFunctionRef? function) => Add(ref started, function);

    public void AddUpdateFunction(LuaFunctionRef? function) => Add(ref framed, function);

    public void AddDestroyFunction(LuaFunctionRef? function) => Add(ref destroyed, function);

    /// <summary>Like the two below it gets the object of the other collider.</summary>
    public void AddTriggerEnterFunction(LuaFunctionRef? function) => Add(ref triggerEntered, function);

    public void AddTriggerStayFunction(LuaFunctionRef? function) => Add(ref triggerStayed, function);

    public void AddTriggerExitFunction(LuaFunctionRef? function) => Add(ref triggerLeft, function);

    public void AddBecameVisibleFunction(LuaFunctionRef? function) => Add(ref shown, function);

    public void AddBecameInvisibleFunction(LuaFunctionRef? function) => Add(ref hidden, function);

    protected override void OnStart() => started?.Invoke();

    protected override void OnFrame() => framed?.Invoke();

    protected override void OnTriggerEnter(Collider other) => triggerEntered?.Invoke(other.SceneObject);

    protected override void OnTriggerStay(Collider other) => triggerStayed?.Invoke(other.SceneObject);

    protected override void OnTriggerExit(Collider other) => triggerLeft?.Invoke(other.SceneObject);

    protected override void OnVisible()
    {
        if (isVisible)
            return;
        isVisible = true;
        shown?.Invoke();
        var isSlow = FrameRateMonitor.Current.CurrentLevel == FrameRateLevel.SLow;
        (isSlow ? OnBecameInvisibleDelete : OnBecameVisibleDelete)?.Invoke(SceneObject);
    }

    protected override void OnInvisible()
    {
        if (!isVisible)
            return;
        isVisible = false;
        hidden?.Invoke();
        OnBecameInvisibleDelete?.Invoke(SceneObject);
    }

    protected override void OnDestroyed() => destroyed?.Invoke();

    protected override void OnEnded()
    {
        functions.ForEach(static function => function.Dispose());
        functions.Clear();

        // They often hold this component, which scripts would then hold for ever.
        (OnBecameVisibleDelete, OnBecameInvisibleDelete) = (null, null);
    }

    void Add(ref Action? callbacks, LuaFunctionRef? function)
    {
        if (!LuaReference.IsSet(function))
            return;
        functions.Add(function!);
        callbacks += function!.Run;
    }

    void Add(ref Action<SceneObject>? callbacks, LuaFunctionRef? function)
    {
        if (!LuaReference.IsSet(function))
            return;
        functions.Add(function!);
        callbacks += function!.Run;
    }
}
