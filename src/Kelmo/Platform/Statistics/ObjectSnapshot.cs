/*
 * Compares the loaded objects at two moments to show what was added between them. Take stores the
 * instance numbers, the count of scene objects and the script-held counts by type; Compare logs
 * the differences and ends the snapshot. Each Compare thus needs a Take before it.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Finds what is loaded and never let go. It remembers numbers: objects themselves would live on in it.</summary>
sealed class ObjectSnapshot
{
    /// <summary>
    /// Null while no snapshot is open. Take does nothing when it is set, Compare does nothing when
    /// it is null.
    /// </summary>
    HashSet<int>? known;
    Dictionary<Type, int> held = [];
    int sceneObjects;

    /// <summary>By type, once the scripts have let go of what they do not need.</summary>
    public static Dictionary<Type, int> CountHeldByScripts()
    {
        if (ScriptHost.Current is not { } host)
            return [];
        host.CallFunction("Host.BeforeObjectDump");
        return host.State.Translator.CountTypes().ToDictionary();
    }

    public void Take()
    {
        if (known != null)
            return;
        // Scripts release first, so that the unloading and collection that follow can free what
        // they held before the numbers are taken.
        held = CountHeldByScripts();
        Resources.UnloadUnused();
        GC.Collect();
        var all = Resources.FindAll(typeof(EngineObject));
        known = [.. all.Select(static target => ((EngineObject)target).InstanceId())];
        sceneObjects = all.Count(static target => target is SceneObject);
    }

    public void Compare()
    {
        if (known == null)
            return;
        var (before, all) = (known, Resources.FindAll(typeof(EngineObject)));
        known = null;
        var news = all.Cast<EngineObject>().Where(target => !before.Contains(target.InstanceId())).ToList();
        ClientLog.StatLog("---- Scene objects: {0}, now {1}", sceneObjects, all.Count(static target => target is SceneObject));
        foreach (var target in news.OfType<SceneObject>())
            ClientLog.StatLog("  new: {0}", target.Name);
        ClientLog.StatLog("---- Objects: {0}, now {1}", before.Count, all.Length);
        foreach (var target in news)
            ClientLog.StatLog("  new: {0}, {1}", target.Name, target.GetType().Name);
        ClientLog.StatLog("---- Held by scripts:");
        // Only growth is logged: 3 before and 5 now gives 2 more. A type not held before counts
        // from zero.
        foreach (var (type, count) in CountHeldByScripts())
            if (count - held.GetValueOrDefault(type) is > 0 and var more)
                ClientLog.StatLog("  {0} more of {1}", more, type);
        ClientLog.StatLog("----");
    }
}
