namespace Kelmo.Engine;

public abstract partial class EngineObject
{
    /// <summary>Ends the object with this frame, or after some game seconds.</summary>
    public static void Destroy(EngineObject? target, float delay = 0)
    {
        if (target != null)
            Runtime.Current.Destroys.Add(target, Math.Max(delay, 0));
    }

    /// <summary>Ends the object at once.</summary>
    public static void DestroyNow(EngineObject? target, bool assets = false)
    {
        if (target is SceneObject or Component || assets)
            target?.End();
    }
}
