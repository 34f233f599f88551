namespace Kelmo.Engine;

public abstract partial class EngineObject
{
    /// <summary>Ends the object with this frame, or after some game seconds.</summary>
    public static void Destroy(EngineObject? target, float delay = 0)
    {
        Check(target);
        if (target != null)
            Runtime.Current.Destroys.Add(target, Math.Max(delay, 0));
    }

    /// <summary>Ends the object at once. Assets, which others may still show, only when asked for.</summary>
    public static void DestroyNow(EngineObject? target, bool assets = false)
    {
        Check(target);
        if (target is SceneObject or Component || assets)
            target?.End();
    }

    /// <summary>The object and the whole tree that it is in outlive scene loads.</summary>
    public static void Keep(SceneObject target) => target.Node.MoveTo(Runtime.Current.Scenes.Kept);

    static void Check(EngineObject? target)
    {
        if (target is Transform { IsAlive: true, Owner: not null })
            throw new ArgumentException($"{target.Name} needs its transform: destroy the scene object instead");
    }
}
