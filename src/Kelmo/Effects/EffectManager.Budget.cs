/*
 * Limits how many effects show at once and spreads the destruction of discarded objects over
 * frames. Spawning and finished loads test the budget, then register the effect; recycling
 * unregisters it. Each change in real instances goes on to the cache, which sets its release quota
 * by it. Discarded objects queue up until the frame update or a change of scene destroys them.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// How many effects are there at once.
public partial class EffectManager
{
    /// <summary>More than these do not wait for their end: one frame then ends several.</summary>
    const int MostDestroys = 100;

    readonly HashSet<EffectObject> live = [];
    readonly Dictionary<string, int> liveCounts = new(StringComparer.Ordinal);
    readonly Queue<SceneObject> destroys = [];

    /// <summary>Shown or about to be.</summary>
    internal int CountActive
    {
        get
        {
            var count = 0;
            foreach (var effect in live)
                if (effect.TakesPlace)
                    count++;
            return count;
        }
    }

    /// <summary>With their stand-ins, but without those that still load.</summary>
    internal int LiveCount => live.Count;

    internal int DestroyCount => destroys.Count;

    /// <summary>
    /// Effects exempt from the budget skip this test, but they still count against the others.
    /// </summary>
    bool WithinBudget => CountActive <= GraphicsQuality.Current.MaxEffectCount();

    void ShowNothing(EffectObject effect, Vector3 position)
    {
        effect.StandIn(MakePlaceholder(position));
        effect.Settle();
        Register(effect);
    }

    void Register(EffectObject effect)
    {
        live.Add(effect);
        if (!effect.IsPlaceholder)
            ChangeLiveCount(effect.InstanceKey, 1);
    }

    void Unregister(EffectObject effect)
    {
        // An effect recycled while still loading was never registered, so its key's count must not
        // drop.
        if (live.Remove(effect) && !effect.IsPlaceholder)
            ChangeLiveCount(effect.InstanceKey, -1);
    }

    void ChangeLiveCount(string key, int change)
    {
        var count = liveCounts.GetValueOrDefault(key) + change;
        liveCounts[key] = count;
        cache.SetReleaseQuota(key, count);
    }

    void QueueDestroy(SceneObject node) => destroys.Enqueue(node);

    /// <summary>
    /// With 150 waiting, one call destroys 50; with 100 or fewer, just one.
    /// </summary>
    void DestroySome()
    {
        do
        {
            if (!destroys.TryDequeue(out var node))
                return;
            EngineObject.DestroyNow(node);
        }
        while (destroys.Count > MostDestroys);
    }
}
