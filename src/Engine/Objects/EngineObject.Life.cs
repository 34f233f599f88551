using System.Diagnostics.CodeAnalysis;

namespace Kelmo.Engine;

public abstract partial class EngineObject
{
    /// <summary>Ends the object with this frame, or after some game seconds.</summary>
    public static void Destroy(EngineObject? target, float delay = 0)
    {
        if (MayEnd(target))
            Runtime.Current.Destroys.Add(target, Math.Max(delay, 0));
    }

    /// <summary>Ends the object at once. Assets, which others may still show, only when asked for.</summary>
    public static void DestroyNow(EngineObject? target, bool assets = false)
    {
        if ((target is SceneObject or Component || assets) && MayEnd(target))
            target.End();
    }

    /// <summary>The object and the whole tree that it is in outlive scene loads.</summary>
    public static void Keep(SceneObject target) => target.Node.MoveTo(Runtime.Current.Scenes.Kept);

    static bool MayEnd([NotNullWhen(true)] EngineObject? target)
    {
        if (target is Transform { IsAlive: true, Owner: not null })
            throw new ArgumentException($"{target.Name} needs its transform: destroy the scene object instead");
        if (target is not { IsForAll: true })
            return target != null;
        EngineLog.Write($"{target} is not destroyed: all share it", LogKind.Warning);
        return false;
    }
}
