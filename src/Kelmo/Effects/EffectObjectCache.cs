using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Inactive objects that wait for reuse, by name. What it gives up goes to its owner: the oldest third of every name
/// when it is full, and a few a frame of names that nobody has asked for in a while.
/// </summary>
public sealed class EffectObjectCache(Action<SceneObject> release, int capacity)
{
    /// <summary>Names with so few objects give them up one at a time.</summary>
    const int SmallGroup = 3;

    readonly Dictionary<string, Group> groups = new(StringComparer.Ordinal);
    readonly List<string> idle = [];
    float lastCheck = GameClock.RealTime;
    bool hasMore;

    public int TotalCount { get; private set; }

    public IReadOnlyCollection<string> Names => groups.Keys;

    public bool Contains(string name) => groups.ContainsKey(name);

    public int Count(string name) => groups.GetValueOrDefault(name)?.Objects.Count ?? 0;

    /// <summary>False for none and for an object that is there already.</summary>
    public bool Put(string name, SceneObject? target)
    {
        if (string.IsNullOrEmpty(name) || target == null)
            return false;
        if (!groups.TryGetValue(name, out var group))
            groups.Add(name, group = new Group());
        if (group.Objects.Contains(target))
            return false;
        if (TotalCount >= capacity)
            MakeRoom();
        group.Objects.Add(target);
        TotalCount++;
        return true;
    }

    /// <summary>The oldest object of a name; null when there is none.</summary>
    public SceneObject? Take(string name)
    {
        if (groups.GetValueOrDefault(name) is not { Objects.Count: > 0 } group)
            return null;
        var oldest = group.Objects[0];
        group.Objects.RemoveAt(0);
        group.LastUse = GameClock.RealTime;
        TotalCount--;
        return oldest.OrNull();
    }

    /// <summary>Decides how many objects of a name go at a time: the fewer are in use, the more.</summary>
    public void SetReleaseQuota(string name, int liveCount)
    {
        if (liveCount != 0 && groups.TryGetValue(name, out var group))
            group.Quota = Limit(group.Objects.Count / liveCount);
    }

    /// <summary>Once a frame.</summary>
    public void ExpireIdle()
    {
        var profile = GraphicsQuality.Current.CurrentProfile();
        var now = GameClock.RealTime;
        if (!hasMore && now - lastCheck < profile.cacheExpireInterval)
            return;
        (hasMore, lastCheck) = (false, now);
        foreach (var (name, group) in groups)
        {
            if (now - group.LastUse >= profile.cacheIdleTime)
                idle.Add(name);
        }

        var released = 0;
        foreach (var name in idle)
        {
            var group = groups[name];
            var count = group.Quota > 0 ? group.Quota : UsualQuota(group.Objects.Count);
            Release(group, count);
            if (group.Objects.Count == 0)
                groups.Remove(name);
            released += count;
            hasMore = released >= GameDefines.Current.EffectCacheReleaseStep;
            if (hasMore)
                break;
        }

        idle.Clear();
    }

    /// <summary>Names with one or two objects keep them.</summary>
    public void TrimAll()
    {
        foreach (var group in groups.Values)
            Release(group, group.Objects.Count / 3);
    }

    public void Remove(string name)
    {
        if (groups.Remove(name, out var group))
            Release(group, group.Objects.Count);
    }

    public void Clear()
    {
        foreach (var name in groups.Keys.ToArray())
            Remove(name);
    }

    static int UsualQuota(int count) => Limit((count - SmallGroup) / 2);

    /// <summary>Scripts set the most that may go; with 0 all stay.</summary>
    static int Limit(int count) => Math.Min(Math.Max(count, 1), Math.Max(GameDefines.Current.EffectCacheReleaseStep, 0));

    /// <summary>Where every name has few objects, the one that was unused longest gives way.</summary>
    void MakeRoom()
    {
        TrimAll();
        while (TotalCount >= capacity)
        {
            var filled = groups.Values.Where(static group => group.Objects.Count > 0);
            Release(filled.MinBy(static group => group.LastUse)!, 1);
        }
    }

    void Release(Group group, int count)
    {
        count = Math.Min(count, group.Objects.Count);
        var given = group.Objects.GetRange(0, count);
        group.Objects.RemoveRange(0, count);
        TotalCount -= count;
        given.ForEach(release);
    }

    sealed class Group
    {
        public List<SceneObject> Objects { get; } = [];

        public float LastUse { get; set; } = GameClock.RealTime;

        /// <summary>0 until it is set.</summary>
        public int Quota { get; set; }
    }
}
